#pragma once
#include "competitions/GroupTable.h"
#include "player/gamedata/BundleEventMeta.h"

class Player;
struct EventState;

// The rules of a week's tournament in a league, without any screen: goals for the player and for the whole group, a prize for the final
// place, and the move to a higher or lower league.
namespace TournamentRules {

inline constexpr int finalPrizeKey = 2'147'483'647; // the final prize's key in the list of taken goals

bool HasFirstGoal(const BundleEventMeta& meta); // without a first goal, nobody can join
bool HasJoined(const EventState& state);        // true once the first goal's reward was taken
// Whether the player is in a group and has reached the first goal, so that prizes are due.
bool HasPlace(const BundleEventMeta& meta, const EventState& state, const Player& player);
int ChestOf(const League& league, int place);    // returns the kind of box: 0 (gold) to 3 (blue); −1: none
int LeagueStep(const League& league, int place); // 1: the player moves up; −1: down; 0: stays

// The player's prize after the tournament's end, and whether the event can be finished. The table must have been requested after
// the end.
struct End {
    const LeagueReward* prize = nullptr; // the prize to grant now; null: none
    bool canFinish = false;              // true if nothing is left to take
};
End EndOf(const BundleEventMeta& meta, const EventState& state, const Player& player, const GroupTable& table, DateTime now);

enum class LeagueNews { none, king, up, down };
LeagueNews NewsOf(const Tournament& tournament, const League& own, int place);

int SumOf(const GroupTable& table);
// Returns the table without cheaters, or the whole table if the player is a cheater.
GroupTable WithoutCheaters(GroupTable table, const std::string& ownId);

}

// One of the two series of goals: the player's or the group's.
struct GoalLadder {
    const std::vector<GoalReward>& goals;
    const EventState& state;
    const GoalReward* Next() const; // the lowest goal whose reward wasn't taken; null: none
    size_t Taken() const;
    int Max() const { return goals.back().goal; }
};
