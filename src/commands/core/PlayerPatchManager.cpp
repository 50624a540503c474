#include "commands/core/PlayerPatchManager.h"
#include "commands/core/PlayerDiff.h"
#include "foundation/Log.h"
#include "foundation/http/SecretsInLogs.h"

static const Log patchLog = Log::create("PlayerPatchManager");

PlayerDto PlayerPatchManager::GetPlayerForPatchDto(const Player& player) {
    PlayerDto dto = player.ToDtoWithoutJournal();
    dto.timeInGame = 0;
    dto.lastVisitActionDate = 0;
    return dto;
}

PlayerPatchManager::PlayerPatchManager(const Platform& platform, const Player& player, bool hasServer)
    : platform(platform),
      hasServer(hasServer),
      noted(GetPlayerForPatchDto(player)) {}

void PlayerPatchManager::DoPatchAware(Player& player, const CommandRun& command, const std::function<void()>& action) {
    action();
    Note(player, command.name.Short(), command.args(), command.needsSnapshot);
}

void PlayerPatchManager::NoteTheRest(Player& player, std::string_view command) { Note(player, command, {}, false); }

void PlayerPatchManager::Note(Player& player, std::string_view command, const CommandArgs& args, bool needsSnapshot) {
    if (!platform.isCanSyncUser) return;
    if (!hasServer) {
        player.patchInfo.patches.clear();
        player.patchInfo.skippedPatchesCount = 1;
        return;
    }
    PlayerDto now = GetPlayerForPatchDto(player);
    std::string operations = DiffPlayers(noted, now);
    if (operations.empty()) return;
    PlayerPatchInfo& journal = player.patchInfo;
    while (journal.patches.size() >= PatchNumberLimit) {
        ++journal.skippedPatchesCount;
        journal.patches.erase(journal.patches.begin());
        patchLog.warn(fmt::format("Skipping {} JSON patches.", journal.skippedPatchesCount));
    }

    int64_t millis = ServerTime::GetTimeUnixMillis();
    ++patchCount;
    patchLog.info(fmt::format("Patch [{}] {}", patchCount, WithoutSecrets(operations)));
    PlayerPatchDto patch{
        .id = (millis / 1000 << 16) | patchCount,
        .parent = previousPatchId,
        .ts = millis,
        .cmd = std::string(command),
        .diff = {std::move(operations)},
        .cv = player.curClientVer.ToString(),
        .platform = platform.platform,
    };
    for (const auto& [name, value] : args) patch.cmdArgs += fmt::format("{}{}: {}", patch.cmdArgs.empty() ? "" : "; ", name, value);
    journal.patches.emplace_back(patch);
    previousPatchId = patch.id;
    noted = std::move(now);
    // The server can't replay a journal from which entries were dropped. So the next save must contain a snapshot of the state.
    isSnapshotDue = journal.skippedPatchesCount > 0;
    if (needsSnapshot) TakeSnapshot(player);
}

void PlayerPatchManager::BeginWithWholeState(const Platform& platform, Player& player) {
    const int64_t millis = ServerTime::GetTimeUnixMillis();
    player.patchInfo = {};
    player.patchInfo.skippedPatchesCount = 1;
    player.patchInfo.patches.emplace_back(PlayerPatchDto{
        .id = millis / 1000 << 16,
        .ts = millis,
        .cmd = "WholeState",
        .diff = {"[]"},
        .cv = player.curClientVer.ToString(),
        .platform = platform.platform,
        .snapshot = WriteJsonText(GetPlayerForPatchDto(player), JsonProfile::withNulls),
    });
}

void PlayerPatchManager::CompleteForSave(Player& player) {
    if (isSnapshotDue) TakeSnapshot(player);
}

void PlayerPatchManager::TakeSnapshot(Player& player) {
    isSnapshotDue = false;
    std::vector<PlayerPatch>& patches = player.patchInfo.patches;
    patches.back().SetSnapshot(WriteJsonText(noted, JsonProfile::withNulls));
    size_t total = patches.back().SnapshotSize();
    for (size_t i = patches.size() - 1; i-- > 0;) {
        total += patches[i].SnapshotSize();
        if (patches[i].SnapshotSize() > 0 && total > snapshotLimit) patches[i].DropSnapshot();
    }
}

void PlayerPatchManager::AfterSuccessfulSync(Player& player, int64_t lastPatchId, int skippedPatchesCount) {
    PlayerPatchInfo& journal = player.patchInfo;
    journal.skippedPatchesCount = std::max(0, journal.skippedPatchesCount - skippedPatchesCount);
    // Removes the entries up to this one by their position, not all with smaller ids: after a correction of the device's clock, a
    // later entry may have a smaller id. After a quick restart, two entries may have the same id. Then the first one counts: sending
    // an entry twice does no harm, but losing one would.
    auto last = std::ranges::find(journal.patches, lastPatchId, &PlayerPatch::Id);
    if (last != journal.patches.end()) journal.patches.erase(journal.patches.begin(), last + 1);
    isSnapshotDue = isSnapshotDue && !journal.patches.empty();
}
