#pragma once
#include <functional>
#include <string>
#include "engine/json/JsonValue.h"
#include "foundation/time/DateTime.h"
#include "player/state/EventStates.h"

// The live events that the game plans itself if there is no server. content/events/calendar.json lists what begins each week:
//
//     {"number": 3, "from": "Tue 08:00", "passHours": 36, "hours": 71, "tpe": "hourCompetition", …}
//     {"number": 9, "from": "Mon 00:00", "hours": 72, "turns": [{"tpe": "gemFever"}, {"tpe": "gemRiver"}]}
//
// An event ends `hours` after its start; competitions are played for `passHours`. The events file contains the dates `end` and
// `pass` instead. `turns` are variants that alternate from week to week; each lists only its differences from the entry. All
// other keys are copied to the events file unchanged.
namespace EventCalendar {

using Complain = std::function<void(const std::string&)>;

// Returns the events file for the time from a week ago to four weeks ahead, the same on every device. Events in `lastMade` that the
// player has begun are copied unchanged, so that an update of the game never removes an event that they are playing. Bad entries are
// left out and reported to `complain`.
JsonValue MakeEventsFile(const JsonValue& calendar, const JsonValue& lastMade, DateTime now, const Complain& complain,
                         const PlayerBundleEvents& begun = {});

int WeekOf(DateTime time); // whole weeks since Monday, 1970-01-05

}
