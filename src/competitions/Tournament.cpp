#include "competitions/Tournament.h"
#include "commands/families/Leagues.h"
#include "player/state/Player.h"

namespace TournamentRules {

static constexpr size_t prizeRanges = 4; // ranges of places: one each for the gold, silver, bronze and blue box

bool HasFirstGoal(const BundleEventMeta& meta) { return meta.tournament && meta.tournament->minGoal && meta.tournament->minGoal->goal > 0; }
bool HasJoined(const EventState& state) { return !state.rewardsTaken.empty(); }
bool HasPlace(const BundleEventMeta& meta, const EventState& state, const Player& player) {
    const ActiveTournament* active = player.tournaments.GetActive(meta.id);
    return active && active->groupId && (HasJoined(state) || active->score >= meta.tournament->minGoal->goal);
}

int ChestOf(const League& league, int place) {
    for (size_t i = 0; i < std::min(league.rewards.size(), prizeRanges); ++i)
        if (league.rewards[i].placeMin <= place && place <= league.rewards[i].placeMax) return static_cast<int>(i);
    return -1;
}
int LeagueStep(const League& league, int place) {
    if (league.placeDown && place >= *league.placeDown) return -1;
    return league.placeUp && place <= *league.placeUp;
}

End EndOf(const BundleEventMeta& meta, const EventState& state, const Player& player, const GroupTable& table, DateTime now) {
    const Tournament& tournament = *meta.tournament;
    const int place = GroupTables::PlaceOf(table, player.userId);
    const ActiveTournament* active = player.tournaments.GetActive(meta.id);
    if (!meta.IsPassed(now) || state.finished || place == 0 || !active) return {};
    if (tournament.GetReachedPersonalGoalRewardToTake(active->score, state) ||
        tournament.GetReachedGroupGoalRewardToTake([&] { return SumOf(table); }, state))
        return {};
    const auto league = Leagues::Find(tournament, player.tournaments.GetPersistentLeagueNum(tournament.kind));
    const LeagueReward* prize = league && !state.HasTaken(finalPrizeKey) ? tournament.GetFinalReward(league->num, place) : nullptr;
    return {prize, !prize};
}

LeagueNews NewsOf(const Tournament& tournament, const League& own, int place) {
    if (place == 1 && own.num == std::ranges::max(tournament.leagues, {}, &League::num).num) return LeagueNews::king;
    const int step = LeagueStep(own, place);
    return step < 0 ? LeagueNews::down : step > 0 ? LeagueNews::up : LeagueNews::none;
}

int SumOf(const GroupTable& table) {
    int sum = 0;
    for (auto& row : table) sum += row.score;
    return sum;
}
// Returns the table without cheaters. If the player cheats or isn't in the table, returns it unchanged. Of the remaining members
// with the player's score, at most one is placed before the player.
GroupTable WithoutCheaters(GroupTable table, const std::string& ownId) {
    const auto found = std::ranges::find(table, ownId, &CompetitionTableRow::userId);
    if (found == table.end() || found->cheater) return table;
    const CompetitionTableRow own = *found;
    std::erase_if(table, [](auto& row) { return row.cheater; });
    return GroupTables::WithPlayer(std::move(table), own, 1);
}

}

const GoalReward* GoalLadder::Next() const {
    const auto next = std::ranges::find_if(goals, [&](const GoalReward& goal) { return !state.HasTaken(goal.goal); });
    return next == goals.end() ? nullptr : &*next;
}
size_t GoalLadder::Taken() const {
    return static_cast<size_t>(std::ranges::count_if(goals, [&](const GoalReward& goal) { return state.HasTaken(goal.goal); }));
}
