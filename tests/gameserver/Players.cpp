#include "tests/gameserver/Players.h"
#include <filesystem>
#include <fstream>
#include <ranges>
#include "commands/core/JsonPatch.h"
#include "commands/core/PlayerPatchManager.h"
#include "foundation/FileUtils.h"
#include "foundation/JsonRecord.h"
#include "player/state/PlayerSave.h"

JSON_RECORD(StoredPlayer)
JSON_RECORD(ServerCommandDto)

static constexpr int firstUserId = 100001;
static constexpr size_t commandsAtOnce = 10;           // as many ids as a player remembers
static constexpr size_t statesKept = 20;

template<class... T> static void Print(fmt::format_string<T...> text, T&&... values) {
    fmt::print("{}\n", fmt::format(text, std::forward<T>(values)...));
    std::fflush(stdout);
}

// What the journal covers, as a tree with nulls: its operations run over that.
static JsonValue Comparable(PlayerDto dto) {
    dto.patchInfo.reset();
    dto.timeInGame = 0;
    dto.lastVisitActionDate = 0;
    dto.userId.clear();                                // a player made offline carries the device's id for a while
    return WriteJsonTree(dto, JsonProfile::mapper);
}

Players::Players(std::string dataFolder) : folder(std::move(dataFolder)) {
    std::filesystem::create_directories(folder);
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        if (file.path().extension() == ".json") {
            std::ifstream stream(file.path(), std::ios::binary);
            auto stored = JsonHelper::Deserialize<StoredPlayer>(std::string{std::istreambuf_iterator<char>(stream), {}});
            players[stored.userId] = stored;
        }
    }
}

void Players::Keep(const StoredPlayer& stored) const {
    FileUtils::WriteAllText(fmt::format("{}/{}.json", folder, stored.userId), JsonHelper::SerializeToString(stored));
}

std::string Players::WhoIs(const AuthDto& auth) const {
    if (!auth.mob || !auth.playerId || ProgressSignature::Sign(auth.mob->userId) != auth.mob->signature) {
        throw ArgumentError("auth");
    }
    return auth.mob->userId;
}
PlayerDto Players::SaveOf(const std::string& userId) const {
    const auto player = players.find(userId);
    return player == players.end() || !player->second.progress ? PlayerDto() : DeserializeToDto(*player->second.progress);
}

StoredPlayer& Players::FindOrAdd(const AuthDto& auth, bool& isNew) {
    if (auto known = players.find(WhoIs(auth)); known != players.end()) {
        return known->second;
    }
    for (auto& [userId, stored] : players) {
        if (stored.deviceId == *auth.playerId) {
            return stored;
        }
    }
    isNew = true;
    std::string userId = std::to_string(firstUserId + players.size());
    StoredPlayer& stored = players[userId];
    stored.userId = userId;
    stored.deviceId = *auth.playerId;
    return stored;
}

static SeenEntry EntryOf(const PlayerPatchDto& patch) { return {patch.id, patch.parent, patch.ts}; }

Players::Replay Players::Compare(const StoredPlayer& stored, const PlayerDto& save) const {
    std::vector<PlayerPatchDto> unseen;
    PlayerPatchInfoDto journal = save.patchInfo.value_or(PlayerPatchInfoDto());
    SeenEntry last;
    for (const JsonRaw& raw : journal.patches) {
        auto patch = JsonHelper::Deserialize<PlayerPatchDto>(raw.text);
        last = EntryOf(patch);
        if (std::ranges::find(stored.seen, last) == stored.seen.end()) {
            unseen.push_back(std::move(patch));
        }
    }
    Replay replay{.patches = (int)unseen.size()};
    if (unseen.empty() && !journal.patches.empty() && last != stored.seen.back()) {
        replay.isOlder = true;
        return replay;
    }

    // The first state is made as the game makes it.
    PlayerDto first{.userId = stored.userId, .language = save.language};
    JsonValue state = Comparable(stored.progress ? DeserializeToDto(*stored.progress) : Player(platform, first).ToDto());
    size_t from = 0;
    if (journal.skippedPatchesCount) {                 // entries were dropped: the next snapshot makes up for them
        auto snapshot = std::ranges::find_if(unseen, [](const PlayerPatchDto& patch) { return patch.snapshot.has_value(); });
        if (snapshot != unseen.end()) {
            state = JsonValue::Parse(*snapshot->snapshot);
            state["userId"] = "";
            from = (size_t)(snapshot - unseen.begin()) + 1;
        }
    }
    for (size_t i = from; i < unseen.size(); ++i) {
        try {
            JsonPatch::Apply(state, JsonValue::Parse(unseen[i].diff.text));
        } catch (const JsonError& error) {
            replay.differences.push_back(fmt::format("{}: {}", unseen[i].cmd, error.what()));
            return replay;
        }
    }
    state["userId"] = "";
    replay.differences = JsonPatch::Differences(state, Comparable(save));
    return replay;
}

// A device that lost its last command (a power cut, a full disk) goes on from an earlier state than the one here. What it has
// played since then counts; the state given up stays in a file.
Players::Replay Players::CompareWithOlder(StoredPlayer& stored, const PlayerDto& save) {
    Replay replay = Compare(stored, save);
    if (replay.isOlder || replay.differences.empty() || replay.patches == 0) {
        return replay;
    }
    for (size_t i = stored.older.size(); i-- > 0;) {
        StoredPlayer then = stored;
        then.progress = stored.older[i].progress;
        then.seen.resize(std::min(then.seen.size(), (size_t)stored.older[i].seen));
        then.older.resize(i);
        Replay from = Compare(then, save);
        if (!from.isOlder && from.differences.empty()) {
            FileUtils::WriteAllText(fmt::format("{}/{}.given-up", folder, stored.userId), stored.progress.value_or(""));
            stored = std::move(then);
            return from;
        }
    }
    return replay;
}

void Players::Take(StoredPlayer& stored, PlayerDto save) {
    stored.older.push_back({stored.progress, (int)stored.seen.size()});
    if (stored.older.size() > statesKept) {
        stored.older.erase(stored.older.begin());
    }
    PlayerPatchInfoDto journal = std::exchange(save.patchInfo, std::nullopt).value_or(PlayerPatchInfoDto());
    for (const JsonRaw& raw : journal.patches) {
        SeenEntry entry = EntryOf(JsonHelper::Deserialize<PlayerPatchDto>(raw.text));
        if (std::ranges::find(stored.seen, entry) == stored.seen.end()) {
            stored.seen.push_back(entry);
        }
    }
    if (save.serverCommands) {
        std::erase_if(stored.commands, [&](const ServerCommandDto& command) {
            return std::ranges::find(save.serverCommands->executed, command.id) != save.serverCommands->executed.end();
        });
    }
    save.userId = stored.userId;
    stored.progress = JsonHelper::SerializeToString(save);
}

SignedDataDto<ResponsePayloadDto> Players::PayloadFor(StoredPlayer& stored) const {
    ResponsePayloadDto payload;
    for (const ServerCommandDto& command : stored.commands | std::views::take(commandsAtOnce)) {
        payload.commands.push_back(WriteJsonTree(command, JsonProfile::plain));
    }
    return SignedDataDto<ResponsePayloadDto>(payload);
}

InitResp Players::OnInit(const InitReq& request) {
    bool isNew = false;
    StoredPlayer& stored = FindOrAdd(request.auth.value(), isNew);
    const char* said = isNew ? "new" : "known";
    if (auto local = SignedDataUtils::GetIfDefinedAndValid(request.progress)) {
        PlayerDto save = DeserializeToDto(*local);
        Replay replay = stored.progress ? CompareWithOlder(stored, save) : Replay();
        if (!replay.isOlder && replay.differences.empty()) {
            Take(stored, save);
            said = "takes the local save";
        } else {
            FileUtils::WriteAllText(fmt::format("{}/{}.local", folder, stored.userId), *local);
            said = "keeps its own";
            if (!replay.differences.empty()) {
                Print("init {}: the local save differs, first {}", stored.userId, replay.differences.front());
            }
        }
    }
    Keep(stored);
    Print("init {}: {}", stored.userId, said);
    return {.time = ServerTime::GetTimeUnixMillis(), .userId = stored.userId, .progress = stored.progress, .payload = PayloadFor(stored)};
}

SaveResp Players::OnSave(const SaveReq& request) {
    if (ProgressSignature::Sign(request.progress) != request.signature) {
        throw ArgumentError("signature");
    }
    bool isNew = false;
    StoredPlayer& stored = FindOrAdd(request.auth.value(), isNew);
    PlayerDto save = DeserializeToDto(request.progress);
    Replay replay = CompareWithOlder(stored, save);
    if (replay.isOlder) {
        Print("save {}: older than the state here", stored.userId);
    } else {
        if (replay.differences.empty()) {
            Print("save {}: {} patches, state matches", stored.userId, replay.patches);
        } else {
            foundDifferences = true;
            Print("save {}: {} differences, first {}", stored.userId, replay.differences.size(), replay.differences.front());
        }
        Take(stored, std::move(save));
        Keep(stored);
        onSaved(stored.userId);
    }
    return {ServerTime::GetTimeUnixMillis(), PayloadFor(stored)};
}

void Players::Push(const std::string& userId, ServerCommandDto command) {
    StoredPlayer& stored = players.at(userId);
    stored.commands.push_back(std::move(command));
    Keep(stored);
}
