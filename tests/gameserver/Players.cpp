#include "tests/gameserver/Players.h"
#include <filesystem>
#include <fstream>
#include <ranges>
#include "commands/core/JsonPatch.h"
#include "commands/core/PlayerPatchManager.h"
#include "foundation/FileUtils.h"
#include "foundation/JsonRecord.h"
#include "foundation/Md5.h"
#include "player/state/PlayerSave.h"

JSON_RECORD(StoredPlayer)
JSON_RECORD(HistoryStep)
JSON_RECORD(ServerCommandDto)

static constexpr int firstUserId = 100001;
static constexpr size_t commandsAtOnce = 10;           // a player remembers as many ids
static constexpr size_t weekOfPlay = 5000;             // journal entries of a player who hardly sleeps

template<class... T> static void Print(fmt::format_string<T...> text, T&&... values) {
    fmt::print("{}\n", fmt::format(text, std::forward<T>(values)...));
    std::fflush(stdout);
}

// The part of a save that the journal covers, as a JSON tree with nulls, which the journal's operations need.
static JsonValue Comparable(PlayerDto dto) {
    dto.patchInfo.reset();
    dto.timeInGame = 0;
    dto.lastVisitActionDate = 0;
    dto.userId.clear();                                // a player created offline has the device's id for a while
    return WriteJsonTree(dto, JsonProfile::mapper);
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
// This program may have been killed after writing only one of the two files.
void Players::ReadHistory(StoredPlayer& stored) const {
    std::ifstream file(FileOf(stored, "history"), std::ios::binary);
    for (std::string line; static_cast<int>(stored.history.size()) < stored.steps && std::getline(file, line);)
        stored.history.push_back(JsonHelper::Deserialize<HistoryStep>(line));
    if (stored.progress && (static_cast<int>(stored.history.size()) < stored.steps || stored.history.empty())) {
        stored.history.push_back({.state = JsonRaw{Comparable(DeserializeToDto(*stored.progress)).ToText()}});
        stored.steps = static_cast<int>(stored.history.size());
        WriteHistory(stored);
    } else if (file.peek() != EOF) {
        WriteHistory(stored);
    }
}
void Players::WriteHistory(const StoredPlayer& stored) const {
    std::string lines;
    for (const HistoryStep& step : stored.history) lines += JsonHelper::SerializeToString(step) + '\n';
    FileUtils::WriteAllText(FileOf(stored, "history"), lines);
}

std::string Players::WhoIs(const AuthDto& auth) const {
    if (auth.qv && ProgressSignature::Sign(auth.qv->userId) == auth.qv->sig)       // from our own page
        return auth.qv->userId;
    if (auth.mob && auth.playerId && ProgressSignature::Sign(auth.mob->userId) == auth.mob->signature) return auth.mob->userId;
    // Any other network's login begins with the network's id for the player. Only the network could check the rest: here every login
    // is accepted.
    const JsonValue logins = WriteJsonTree(auth, JsonProfile::mapper), *login = logins.Find(auth.sn);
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

// Changes the state before this step into the one after it.
static void Advance(JsonValue& state, const HistoryStep& step) {
    if (step.state) {
        state = JsonValue::Parse(step.state->text);
    } else if (!state.IsNull()) {                      // before the first save there is no state
        JsonPatch::Apply(state, JsonValue::Parse(step.diff.text));
        state["userId"] = "";
    }
}

Players::Replay Players::Compare(const StoredPlayer& stored, const PlayerDto& save) const {
    Replay replay;
    PlayerPatchInfoDto journal = save.patchInfo.value_or(PlayerPatchInfoDto());
    SeenEntry last;
    for (const JsonRaw& raw : journal.patches) {
        auto patch = JsonHelper::Deserialize<PlayerPatchDto>(raw.text);
        last = EntryOf(patch);
        if (std::ranges::find(stored.history, last, &HistoryStep::entry) == stored.history.end()) replay.unseen.push_back(std::move(patch));
    }
    if (replay.unseen.empty() && !journal.patches.empty() && last != stored.history.back().entry) {
        replay.isOlder = true;
        return replay;
    }

    // The first state is created as the game creates it.
    PlayerDto first{.userId = stored.userId, .language = save.language};
    JsonValue state = Comparable(stored.progress ? DeserializeToDto(*stored.progress) : Player(platform, first).ToDto());
    size_t from = 0;
    if (journal.skippedPatchesCount) {                 // entries were dropped: the next snapshot replaces them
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

static bool LeadsTo(const JsonValue& save, JsonValue state, const std::vector<JsonValue>& operations) {
    try {
        for (const JsonValue& each : operations) JsonPatch::Apply(state, each);
    } catch (const JsonError&) {
        return false;
    }
    state["userId"] = "";
    return state == save;
}

// A device that lost its last commands (a power cut, a full disk) goes on from an earlier state than the one stored here. What was played
// there since then counts. A save without the user id that we assigned belongs to a new player, who must not replace the old one.
Players::Replay Players::CompareWithOlder(StoredPlayer& stored, const PlayerDto& save) {
    Replay replay = Compare(stored, save);
    if (replay.isOlder || replay.differences.empty() || replay.unseen.empty() || save.userId != stored.userId) return replay;
    std::vector<JsonValue> operations;
    for (const PlayerPatchDto& patch : replay.unseen) operations.push_back(JsonValue::Parse(patch.diff.text));
    const JsonValue wanted = Comparable(save);
    JsonValue state;
    size_t newest = 0;
    for (size_t i = 0; i + 1 < stored.history.size(); ++i) {
        Advance(state, stored.history[i]);
        if (!state.IsNull() && LeadsTo(wanted, state, operations)) newest = i + 1;
    }
    if (newest > 0) {
        GoBack(stored, newest);
        replay.differences.clear();
    }
    return replay;
}

// The abandoned state is kept in a file. Commands that only it had executed are sent again.
void Players::GoBack(StoredPlayer& stored, size_t steps) const {
    FileUtils::WriteAllText(FileOf(stored, "given-up"), stored.progress.value_or(""));
    stored.history.resize(steps);
    WriteHistory(stored);
    for (PushedCommand& pushed : stored.commands)
        if (pushed.ranBy > stored.forgotten + static_cast<int>(steps)) pushed.ranBy = 0;
}

void Players::Take(StoredPlayer& stored, PlayerDto save, const Replay& replay) const {
    save.patchInfo.reset();
    const bool isExplained = stored.progress && replay.isStepByStep && replay.differences.empty();
    std::vector<HistoryStep> added;
    for (const PlayerPatchDto& patch : replay.unseen) added.push_back({EntryOf(patch), isExplained ? patch.diff : JsonRaw{"[]"}});
    if (!isExplained) {
        if (added.empty() && stored.history.empty()) added.emplace_back();
        (added.empty() ? stored.history : added).back().state = JsonRaw{Comparable(save).ToText()};
        if (added.empty()) WriteHistory(stored);
    }
    std::ofstream file(FileOf(stored, "history"), std::ios::binary | std::ios::app);
    for (HistoryStep& step : added) {
        file << JsonHelper::SerializeToString(step) << '\n';
        stored.history.push_back(std::move(step));
    }
    file.close();
    if (stored.history.size() > 2 * weekOfPlay) Forget(stored, stored.history.size() - weekOfPlay);
    stored.steps = static_cast<int>(stored.history.size());
    const std::vector<std::string> ran = save.serverCommands ? save.serverCommands->executed : std::vector<std::string>();
    for (PushedCommand& pushed : stored.commands)
        if (pushed.ranBy == 0 && std::ranges::find(ran, pushed.command.id) != ran.end()) pushed.ranBy = stored.forgotten + stored.steps;
    save.userId = stored.userId;
    stored.progress = JsonHelper::SerializeToString(save);
}

// Removes the oldest steps; the last one of them is kept as a whole state.
void Players::Forget(StoredPlayer& stored, size_t steps) const {
    JsonValue state;
    for (size_t i = 0; i < steps; ++i) Advance(state, stored.history[i]);
    stored.history.erase(stored.history.begin(), stored.history.begin() + (ptrdiff_t)steps - 1);
    stored.history[0].state = JsonRaw{state.ToText()};
    stored.forgotten += static_cast<int>(steps) - 1;
    std::erase_if(stored.commands, [&](const PushedCommand& pushed) { return pushed.ranBy != 0 && pushed.ranBy <= stored.forgotten; });
    WriteHistory(stored);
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
        Replay replay = stored.progress ? CompareWithOlder(stored, save) : Compare(stored, save);
        if (!stored.progress || (!replay.isOlder && replay.differences.empty())) {
            Take(stored, save, replay);
            said = "takes the local save";
        } else {
            FileUtils::WriteAllText(FileOf(stored, "local"), *local);
            said = "keeps its own";
            if (!replay.differences.empty()) Print("init {}: the local save differs, first {}", stored.userId, replay.differences.front());
        }
    }
    Keep(stored);
    Print("init {}: {}", stored.userId, said);
    return {.time = ServerTime::GetTimeUnixMillis(), .userId = stored.userId, .progress = stored.progress, .payload = PayloadFor(stored)};
}

SaveResp Players::OnSave(const SaveReq& request) {
    if (ProgressSignature::Sign(request.progress) != request.signature) throw ArgumentError("signature");
    bool isNew = false;
    StoredPlayer& stored = FindOrAdd(request.auth.value(), isNew);
    PlayerDto save = DeserializeToDto(request.progress);
    Replay replay = CompareWithOlder(stored, save);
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
    return {ServerTime::GetTimeUnixMillis(), PayloadFor(stored)};
}

void Players::Push(const std::string& userId, ServerCommandDto command) {
    StoredPlayer& stored = players.at(userId);
    stored.commands.push_back({std::move(command)});
    Keep(stored);
}
