#include "tools/gameserver/Players.h"
#include <filesystem>
#include <fstream>
#include <ranges>
#include "commands/core/JsonPatch.h"
#include "commands/core/PlayerPatchManager.h"
#include "engine/json/JsonRecord.h"
#include "foundation/CollectionUtils.h"
#include "foundation/FileUtils.h"
#include "foundation/encoding/Md5.h"
#include "player/state/PlayerSave.h"

JSON_RECORD(StoredPlayer)
JSON_RECORD(SeenEntry)
JSON_RECORD(ServerCommandDto)

static constexpr int firstUserId = 100001;
static constexpr size_t commandsAtOnce = 10; // limit for the commands in a reply, and for the executed ones in a save
static constexpr size_t weekOfPlay = 5000;   // as many journal entries as the busiest players make in a week

template<class... T> static void Print(fmt::format_string<T...> text, T&&... values) {
    fmt::print("{}\n", fmt::format(text, std::forward<T>(values)...));
    std::fflush(stdout);
}

// The part of a save that the journal covers, as a JSON tree with nulls, which the journal's operations need.
static JsonValue Comparable(PlayerDto dto) {
    dto.patchInfo.reset();
    dto.timeInGame = 0;
    dto.lastVisitActionDate = 0;
    dto.userId.clear(); // not compared: until the first login, it may be the device's id
    return WriteJsonTree(dto, JsonProfile::withNulls);
}

Players::Players(std::string dataFolder) : folder(std::move(dataFolder)) {
    std::filesystem::create_directories(folder);
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        if (file.path().extension() == ".json") {
            std::ifstream stream(file.path(), std::ios::binary);
            auto stored = JsonHelper::Deserialize<StoredPlayer>(std::string{std::istreambuf_iterator<char>(stream), {}});
            ReadHistory(stored);
            players[stored.userId] = std::move(stored);
        }
    }
}

void Players::Keep(const StoredPlayer& stored) const {
    FileUtils::WriteAllText(FileOf(stored, "json"), JsonHelper::SerializeToString(stored));
}
// Reads `steps` entries, and removes any others from the file: they are left over if this program was killed before it stored the
// new `steps`.
void Players::ReadHistory(StoredPlayer& stored) const {
    std::ifstream file(FileOf(stored, "history"), std::ios::binary);
    for (std::string line; static_cast<int>(stored.history.size()) < stored.steps && std::getline(file, line);)
        stored.history.push_back(JsonHelper::Deserialize<SeenEntry>(line));
    if (file.peek() != EOF) WriteHistory(stored);
}
void Players::WriteHistory(const StoredPlayer& stored) const {
    std::string lines;
    for (const SeenEntry& entry : stored.history) lines += JsonHelper::SerializeToString(entry) + '\n';
    FileUtils::WriteAllText(FileOf(stored, "history"), lines);
}

std::string Players::WhoIs(const AuthDto& auth) const {
    if (auth.qv && ProgressSignature::Sign(auth.qv->userId) == auth.qv->sig) // a login from our own page
        return auth.qv->userId;
    if (auth.mob && auth.playerId && ProgressSignature::Sign(auth.mob->userId) == auth.mob->signature) return auth.mob->userId;
    // The login of any other network begins with the network's id for the player. Only the network itself could check the rest,
    // so this server accepts every login.
    const JsonValue logins = WriteJsonTree(auth, JsonProfile::withNulls), *login = logins.Find(auth.sn);
    if (auth.mob || auth.qv || !login || !login->IsObject()) throw ArgumentError("auth");
    return fmt::format("{}-{:.8}", auth.sn, Md5(login->Members().front().second.ToText()));
}
PlayerDto Players::SaveOf(const std::string& userId) const {
    const auto player = players.find(userId);
    return player == players.end() || !player->second.progress ? PlayerDto() : DeserializeToDto(*player->second.progress);
}

StoredPlayer& Players::FindOrAdd(const AuthDto& auth, bool& isNew) {
    if (auto known = players.find(WhoIs(auth)); known != players.end()) return known->second;
    for (auto& [userId, stored] : players)
        if (auth.playerId && stored.deviceId == *auth.playerId) return stored;
    isNew = true;
    std::string userId = auth.mob ? std::to_string(firstUserId + players.size()) : WhoIs(auth);
    StoredPlayer& stored = players[userId];
    stored.userId = userId;
    stored.deviceId = auth.playerId.value_or("");
    return stored;
}

static SeenEntry EntryOf(const PlayerPatchDto& patch) { return {patch.id, patch.parent, patch.ts}; }

Players::Replay Players::Compare(const StoredPlayer& stored, const PlayerDto& save) const {
    Replay replay;
    PlayerPatchInfoDto journal = save.patchInfo.value_or(PlayerPatchInfoDto());
    SeenEntry last;
    for (const JsonRaw& raw : journal.patches) {
        auto patch = JsonHelper::Deserialize<PlayerPatchDto>(raw.text);
        last = EntryOf(patch);
        if (!Contains(stored.history, last)) replay.unseen.push_back(std::move(patch));
    }
    if (replay.unseen.empty() && !journal.patches.empty() && last != stored.history.back()) {
        replay.isOlder = true;
        return replay;
    }

    // If nothing is stored yet, the replay begins with the state that the game creates for a new player.
    PlayerDto first{.userId = stored.userId, .language = save.language};
    JsonValue state = Comparable(stored.progress ? DeserializeToDto(*stored.progress) : Player(platform, first).ToDto());
    size_t from = 0;
    if (journal.skippedPatchesCount) { // entries were dropped: the next snapshot replaces them
        auto snapshot = std::ranges::find_if(replay.unseen, [](const PlayerPatchDto& patch) { return patch.snapshot.has_value(); });
        if (snapshot != replay.unseen.end()) {
            state = JsonValue::Parse(*snapshot->snapshot);
            state["userId"] = "";
            from = static_cast<size_t>(snapshot - replay.unseen.begin()) + 1;
            replay.isStepByStep = false;
        }
    }
    for (size_t i = from; i < replay.unseen.size(); ++i) {
        try {
            JsonPatch::Apply(state, JsonValue::Parse(replay.unseen[i].diff.text));
        } catch (const JsonError& error) {
            replay.differences.push_back(fmt::format("{}: {}", replay.unseen[i].cmd, error.what()));
            return replay;
        }
    }
    state["userId"] = "";
    replay.differences = JsonPatch::Differences(state, Comparable(save));
    return replay;
}

void Players::Take(StoredPlayer& stored, PlayerDto save, const Replay& replay) const {
    // Only the last entry of the journal is stored. With it, a device recognises its own save.
    if (std::vector<JsonRaw>* patches = save.patchInfo ? &save.patchInfo->patches : nullptr; patches && !patches->empty()) {
        PlayerPatchDto last = JsonHelper::Deserialize<PlayerPatchDto>(patches->back().text);
        last.snapshot.reset();
        save.patchInfo = PlayerPatchInfoDto{{JsonRaw{JsonHelper::SerializeToString(last)}}};
    }
    std::ofstream file(FileOf(stored, "history"), std::ios::binary | std::ios::app);
    for (const PlayerPatchDto& patch : replay.unseen) {
        stored.history.push_back(EntryOf(patch));
        file << JsonHelper::SerializeToString(stored.history.back()) << '\n';
    }
    file.close();
    if (stored.history.size() > 2 * weekOfPlay) {
        stored.history.erase(stored.history.begin(), stored.history.end() - weekOfPlay);
        WriteHistory(stored);
    }
    stored.steps = static_cast<int>(stored.history.size());
    ++stored.revision;
    const std::vector<std::string> ran = save.serverCommands ? save.serverCommands->executed : std::vector<std::string>();
    for (PushedCommand& pushed : stored.commands) {
        const bool hasRun = Contains(ran, pushed.command.id);
        if (hasRun && pushed.ranBy == 0) pushed.ranBy = stored.revision;
        // If a save doesn't continue the stored state and doesn't list the command, it comes from a game that never executed the
        // command. So the command is sent again. But if the list is full, the command may only have been dropped from it.
        if (!hasRun && !replay.isStepByStep && ran.size() < commandsAtOnce) pushed.ranBy = 0;
    }
    save.userId = stored.userId;
    stored.progress = JsonHelper::SerializeToString(save);
}

SignedDataDto<ResponsePayloadDto> Players::PayloadFor(StoredPlayer& stored) const {
    ResponsePayloadDto payload;
    auto isWaiting = [](const PushedCommand& pushed) { return pushed.ranBy == 0; };
    for (const PushedCommand& pushed : stored.commands | std::views::filter(isWaiting) | std::views::take(commandsAtOnce))
        payload.commands.push_back(WriteJsonTree(pushed.command, JsonProfile::plain));
    return SignedDataDto<ResponsePayloadDto>(payload);
}

InitResp Players::OnInit(const InitReq& request) {
    bool isNew = false;
    StoredPlayer& stored = FindOrAdd(request.auth.value(), isNew);
    const char* said = isNew ? "new" : "known";
    if (auto local = SignedDataUtils::GetIfDefinedAndValid(request.progress)) {
        PlayerDto save = DeserializeToDto(*local);
        const Replay replay = Compare(stored, save);
        if (!stored.progress) {
            Take(stored, save, replay);
            said = "takes the local save";
        } else if (!replay.differences.empty()) {
            FileUtils::WriteAllText(FileOf(stored, "local"), *local);
            said = "keeps its own";
            Print("init {}: the local save differs, first {}", stored.userId, replay.differences.front());
        }
    }
    Keep(stored);
    Print("init {}: {}", stored.userId, said);
    return {.time = ServerTime::GetTimeUnixMillis(),
            .userId = stored.userId,
            .progress = stored.progress,
            .payload = PayloadFor(stored),
            .revision = stored.revision};
}

SaveResp Players::OnSave(const SaveReq& request) {
    if (ProgressSignature::Sign(request.progress) != request.signature) throw ArgumentError("signature");
    bool isNew = false;
    StoredPlayer& stored = FindOrAdd(request.auth.value(), isNew);
    if (request.revision.value_or(stored.revision) != stored.revision) {
        Print("save {}: refused, as there is a newer one", stored.userId);
        throw OutdatedSave("There is a newer save");
    }
    PlayerDto save = DeserializeToDto(request.progress);
    const Replay replay = Compare(stored, save);
    if (replay.isOlder) {
        Print("save {}: older than the state here", stored.userId);
    } else {
        if (replay.differences.empty()) {
            Print("save {}: {} patches, state matches", stored.userId, replay.unseen.size());
        } else {
            foundDifferences = true;
            Print("save {}: {} differences, first {}", stored.userId, replay.differences.size(), replay.differences.front());
        }
        Take(stored, std::move(save), replay);
        Keep(stored);
        onSaved(stored.userId);
    }
    return {ServerTime::GetTimeUnixMillis(), PayloadFor(stored), stored.revision};
}

void Players::Push(const std::string& userId, ServerCommandDto command) {
    StoredPlayer& stored = players.at(userId);
    stored.commands.push_back({std::move(command)});
    Keep(stored);
}
