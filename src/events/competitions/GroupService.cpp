#include "events/competitions/GroupService.h"
#include "events/competitions/Rivals.h"
#include "player/state/Player.h"
#include "ui/App.h"

const std::string& GroupService::OwnId() const { return app.player().userId; }

size_t GroupService::BehindEquals(int playerScore) const {
    if (happeningMeta.tpe == EvtType::hourCompetition) return 0;
    // Made-up boats stop when the player arrives: all that have arrived were faster.
    const bool allWereFaster = happeningMeta.tpe == EvtType::boatRace && Rivals::Has(happeningMeta) && playerScore >= Rivals::levelsToWin;
    return allWereFaster ? groupSize : 1;
}

Task<bool> GroupService::IsPlayerOnFirstPlace(std::string groupId, int playerScore, TableWish wish) {
    const GroupTable table = co_await LazyUpdateScoreTable(std::move(groupId), playerScore, wish);
    co_return GroupTables::PlaceOf(table, OwnId()) == 1;
}
