#pragma once
#include <functional>
#include <string>
#include "engine/JsonValue.h"
#include "foundation/DateTime.h"

// The week as the game plans it when no server does. content/events/calendar.json holds what begins each week:
//
//     {"number": 3, "from": "Tue 08:00", "passHours": 36, "hours": 71, "tpe": "hourCompetition", …}
//     {"number": 9, "from": "Mon 00:00", "hours": 72, "turns": [{"tpe": "gemFever"}, {"tpe": "gemRiver"}]}
//
// `hours` and `passHours` count from the start to `end` and `pass`. The turns take each other's place week by week and are laid
// over the entry, key by key. All else goes into the events file as it stands.
namespace EventCalendar {

using Complain = std::function<void(const std::string&)>;

// The events file from a week ago to four weeks ahead, the same on every device. What had begun in `lastMade` goes over
// unchanged, so that an update of the game never takes away what somebody is playing. Bad entries are left out.
JsonValue MakeEventsFile(const JsonValue& calendar, const JsonValue& lastMade, DateTime now, const Complain& complain);

int WeekOf(DateTime time);                              // whole weeks since Monday, 1970-01-05

}
