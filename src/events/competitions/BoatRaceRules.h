#pragma once
#include "events/competitions/GroupTable.h"
#include "events/competitions/Rivals.h"
#include "player/rewards/Rewards.h"
#include "player/state/EventStates.h"

// A race of five boats. Each won level moves the player's by one, fifteen bring it in, and the first three get prizes.

struct BoatRaceConstants {
    static constexpr int levelsToWin = Rivals::levelsToWin, prizes = 3;
    static const std::vector<Reward>& Rewards(int place);           // 1 to 3
    static const char* RewardBoxSkin(int place);
};

enum class BoatRaceState { notStarted, active, postActive, finished };

// The rules, without any screen. What the player has saved decides, so a place that was seen stays.
namespace BoatRaceRules {

GroupTable StoredTable(const EventState* state);        // as the last refresh left it; empty without a race
std::optional<int> PrizePlace(const EventState* state, const std::string& ownId);
bool IsPlaceOpen(const EventState* state);              // the player has arrived, and no table has told the place yet
BoatRaceState StateOf(const BundleEventMeta& meta, const EventState* state, const std::string& ownId, DateTime now);
GroupTable Merge(const GroupTable& stored, const GroupTable& fresh);       // a boat that has arrived keeps its place

float Progress(int score);                              // of the way to the finish, which is 1; who has arrived sails on to 2

}
