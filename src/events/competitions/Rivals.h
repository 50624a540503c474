#pragma once
#include "events/competitions/GroupTable.h"
#include "player/gamedata/BundleEventMeta.h"

// Those whom the player competes with when no server knows any others: in the events of the game's own calendar. They never
// move by themselves; their scores follow from the event, the group's start, their number and the time alone, so nothing of
// them is stored. content/events/rivals.json says how good they are.
namespace Rivals {

bool Has(const BundleEventMeta& event);                 // false for events made in the console, which have tables of their own

// What all of them begin with: nobody gets into a tournament's group without its first goal.
int FirstScore(const BundleEventMeta& event);

// All rivals, as they stand at this moment. Start: of the hour or race; a tournament has only one.
GroupTable At(const BundleEventMeta& event, DateTime start, DateTime now);

inline constexpr int levelsToWin = 15;                  // a boat race

}
