#include "commands/sync/ProgressComparison.h"
#include "commands/core/JsonPatch.h"
#include "commands/core/PlayerDiff.h"
#include "commands/core/PlayerPatchManager.h"
#include "foundation/CollectionUtils.h"
#include "player/state/Player.h"

bool HasSameProgress(const Player& here, const Player& there) {
    PlayerDto own = PlayerPatchManager::GetPlayerForPatchDto(here), other = PlayerPatchManager::GetPlayerForPatchDto(there);
    own.userId = other.userId;
    return DiffPlayers(own, other).empty();
}

bool ServerLacksProgress(const Player& here, const Player& there, const ServerAnswers& lastAnswers) {
    const PlayerPatchInfo& journal = here.patchInfo;
    // Ids follow the clock, so a new entry usually has a greater id than the last entry on the server. There are two reasons for
    // a smaller id: the clock was set back, or the entry is old and the disk has lost the newer ones. The entry is only new if
    // the play time has grown, too.
    auto isNew = [&](int64_t entry) {
        return entry > lastAnswers.entry || (entry < lastAnswers.entry && here.timeInGame > lastAnswers.played);
    };
    const bool hasNews = journal.patches.empty() ? journal.skippedPatchesCount > 0 : isNew(journal.patches.back().Id());
    const std::vector<std::string>&bought = here.inAppProducts.credited, &known = there.inAppProducts.credited;
    const bool hasBoughtMore = !bought.empty() && !Contains(known, bought.back());
    const bool isBehind = there.timeInGame < lastAnswers.played || there.WonLevels() < here.WonLevels();
    return (hasNews || hasBoughtMore || isBehind) && !HasSameProgress(here, there);
}

// It isn't known which entry of the journal is the first that the server lacks, so all possible ones are tried.
bool IsAheadOf(const Player& here, const Player& there, int64_t arrived) {
    // `last` is the newest entry in the server's state. If this device's journal contains neither that entry nor the next one,
    // another device has saved the state. It isn't enough that `last` differs from `arrived`: a power cut may have emptied the
    // file that stores `arrived`. If the server doesn't keep the journal, this check is skipped.
    const std::vector<PlayerPatch>& theirs = there.patchInfo.patches;
    const int64_t last = theirs.empty() ? arrived : theirs.back().Id();
    auto leadsOn = [&](const PlayerPatch& entry) { return entry.Id() == last || entry.Read().parent == last; };
    if (last != arrived && std::ranges::none_of(here.patchInfo.patches, leadsOn)) return false;
    // The unsent entries are those after `arrived`, not those with greater ids: the ids follow the clock, which the server may have
    // set back since then.
    const std::vector<PlayerPatch>& journal = here.patchInfo.patches;
    auto unsent = std::ranges::find(journal, arrived, &PlayerPatch::Id);
    unsent = unsent == journal.end() ? journal.begin() : unsent + 1;
    if (unsent == journal.end()) return false;
    auto treeOf = [](const Player& player) {
        PlayerDto dto = PlayerPatchManager::GetPlayerForPatchDto(player);
        dto.userId.clear();
        return WriteJsonTree(dto, JsonProfile::withNulls);
    };
    const JsonValue wanted = treeOf(here), known = treeOf(there);
    std::vector<JsonValue> operations;
    std::vector<ptrdiff_t> entries; // index of each entry's first operation
    try {
        for (; unsent != journal.end(); ++unsent) {
            entries.push_back(std::ssize(operations));
            std::ranges::copy(JsonValue::Parse(unsent->Read().diff.text).Items(), std::back_inserter(operations));
        }
    } catch (const JsonError&) {
        return false;
    }
    return std::ranges::any_of(entries, [&](ptrdiff_t first) {
        try {
            JsonValue state = known;
            JsonPatch::Apply(state, JsonValue::Array(std::vector(operations.begin() + first, operations.end())));
            return state == wanted;
        } catch (const JsonError&) {
            return false;
        }
    });
}
