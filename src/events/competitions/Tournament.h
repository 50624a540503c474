#pragma once
#include "events/competitions/GroupTable.h"
#include "player/gamedata/BundleEventMeta.h"

class Player;
struct EventState;

// A week's tournament in a league: goals for the player and for the whole group, a prize for the place at the end, and the way
// up or down. These rules know no screen.
namespace TournamentRules {

inline constexpr int finalPrizeKey = 2'147'483'647;     // stands for the final prize in the list of taken goals

bool HasFirstGoal(const BundleEventMeta& meta);         // without one nobody can join
bool HasJoined(const EventState& state);                // the first goal's reward was taken
// In a group, with the first goal reached: prizes are due.
bool HasPlace(const BundleEventMeta& meta, const EventState& state, const Player& player);
int ChestOf(const League& league, int place);           // 0 gold to 3 blue; −1: none
int LeagueStep(const League& league, int place);        // 1 up, −1 down

// What is due once it has ended. The table is from after the end.
struct End {
    const LeagueReward* prize = nullptr;                // to be given now
    bool canFinish = false;                             // nothing is left to take
};
End EndOf(const BundleEventMeta& meta, const EventState& state, const Player& player, const GroupTable& table, DateTime now);

enum class LeagueNews { none, king, up, down };
LeagueNews NewsOf(const Tournament& tournament, const League& own, int place);

int SumOf(const GroupTable& table);
GroupTable WithoutCheaters(GroupTable table, const std::string& ownId);                // a cheater's own table keeps all of them

}

// One of the two ladders of goals.
struct GoalLadder {
    const std::vector<GoalReward>& goals;
    const EventState& state;
    const GoalReward* Next() const;                     // the lowest that wasn't taken
    size_t Taken() const;
    int Max() const { return goals.back().goal; }
};
