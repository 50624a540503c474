#pragma once
#include "competitions/GroupTable.h"
#include "player/rewards/Rewards.h"
#include "player/state/EventStates.h"

// A race of five boats. Each won level moves the player's boat by a step, and the first boats that arrive get prizes.

struct BoatRaceConstants {
    static constexpr int levelsToWin = BoatRaceEventState::levelsToWin, prizes = BoatRaceEventState::prizes;
    static const std::vector<Reward>& Rewards(int place); // `place`: 1 to 3
    static const char* RewardBoxSkin(int place);
};

enum class BoatRaceState { notStarted, active, postActive, finished };

// The rules, without any screen. Places come from the table in the save, so that a place stays the same once the player has seen it.
namespace BoatRaceRules {

GroupTable StoredTable(const EventState* state); // saved by the last refresh; empty without a race
std::optional<int> PrizePlace(const EventState* state, const std::string& ownId);
bool IsPlaceOpen(const EventState* state); // the player has finished, but only the next table will show in which place
BoatRaceState StateOf(const BundleEventMeta& meta, const EventState* state, const std::string& ownId, DateTime now);
GroupTable Merge(const GroupTable& stored, const GroupTable& fresh); // a boat that has arrived keeps its place

float Progress(int score); // the boat's position; 0: start, 1: finish line, 2: at rest beyond it

}
