#pragma once
#include "competitions/GroupTable.h"
#include "player/gamedata/BundleEventMeta.h"

// The simulated players against whom the player competes in the events of the game's own calendar, which aren't on any server.
// Their scores depend only on the event, the group's start, the rival's number and the time, so they needn't be stored.
// content/events/rivals.json defines how good the rivals are.
namespace Rivals {

// True only for events of the game's own calendar. The tables of events from the developer console are edited there.
bool Has(const BundleEventMeta& event);

// The score with which all rivals begin: nobody joins a tournament's group before reaching its first goal.
int FirstScore(const BundleEventMeta& event);

// Returns all rivals with their scores at the time `now`. `start`: when the player began the hour competition or the race; for a
// tournament, the start of the event.
GroupTable At(const BundleEventMeta& event, DateTime start, DateTime now);

}
