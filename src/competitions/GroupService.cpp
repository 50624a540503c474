#include "competitions/GroupService.h"
#include "competitions/Rivals.h"
#include "foundation/EvtType.h"
#include "player/state/Player.h"
#include "ui/App.h"

const std::string& GroupService::OwnId() const { return app.player().userId; }

size_t GroupService::EqualsBeforePlayer(int playerScore) const {
    if (happeningMeta.tpe == EvtType::hourCompetition) return 0;
    // Simulated boats stop when the player's boat finishes. So any other boat with the full score has finished earlier, and is
    // placed before the player.
    const bool allWereFaster =
        happeningMeta.tpe == EvtType::boatRace && Rivals::Has(happeningMeta) && playerScore >= BoatRaceEventState::levelsToWin;
    return allWereFaster ? groupSize : 1;
}

GroupTable GroupService::Sorted(GroupTable rows) const {
    const auto own = std::ranges::find(rows, OwnId(), &CompetitionTableRow::userId);
    if (own != rows.end()) return GroupTables::WithPlayer(rows, *own, EqualsBeforePlayer(own->score));
    std::ranges::stable_sort(rows, std::greater(), &CompetitionTableRow::score);
    return rows;
}
