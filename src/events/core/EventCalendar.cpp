#include "events/core/EventCalendar.h"
#include <optional>
#include "engine/json/JsonRead.h"

namespace EventCalendar {

static constexpr int daysKept = 7, weeksAhead = 4, firstId = 1'000'000'000, idsPerNumber = 10'000;
static const DateTime firstMonday = DateTime::Of(1970, 1, 5);

int WeekOf(DateTime time) { return static_cast<int>((time - firstMonday).Days() / 7); }

struct Entry {
    std::optional<int> number;
    std::string from;
    double hours = 0;
    std::optional<double> passHours;
    std::vector<JsonValue> turns;
    FIELDS(number, from, hours, passHours, turns)
};

// Converts "Tue 08:00" to the time since the beginning of Monday.
static TimeSpan ParseFrom(const std::string& from) {
    static constexpr std::string_view days = "MonTueWedThuFriSatSun";
    int hour = 0, minute = 0;
    const size_t day = from.size() == 9 ? days.find(from.substr(0, 3)) : std::string::npos;
    if (day == std::string::npos || day % 3 || std::sscanf(from.c_str() + 3, " %2d:%2d", &hour, &minute) != 2 || hour > 23 || minute > 59)
        throw ArgumentError("\"from\" must be like \"Tue 08:00\"");
    return TimeSpan::FromDays(day / 3) + TimeSpan::FromMinutes(hour * 60 + minute);
}

static void MergeInto(JsonValue& target, const JsonValue& changes) {
    if (!target.IsObject() || !changes.IsObject()) {
        target = changes;
        return;
    }
    for (auto& [name, value] : changes.Members()) MergeInto(target[name], value);
}

// Returns when the event is over for all players, even for those who began it at the last moment.
static DateTime Over(const JsonValue& event) {
    const JsonValue* minutes = event["duration"].Find("minutes");
    return DateTime::Parse(event["end"].Text()) + TimeSpan::FromMinutes(minutes ? minutes->Integer() : 0);
}

static JsonValue MakeEvent(const JsonValue& written, const Entry& entry, int week) {
    const DateTime start = firstMonday + TimeSpan::FromDays(week * 7) + ParseFrom(entry.from);
    JsonValue event =
        JsonValue::Object({{"id", firstId + *entry.number * idsPerNumber + week}, {"fake", true}, {"start", start.ToString()}});
    event.line = written.line;
    event.column = written.column;
    event.file = written.file;
    if (entry.passHours) event["pass"] = (start + TimeSpan::FromHours(*entry.passHours)).ToString();
    event["end"] = (start + TimeSpan::FromHours(entry.hours)).ToString();
    for (auto& [name, value] : written.Members()) {
        bool isPlan = false;
        Entry::EachField(entry, [&](const FieldKey& key, auto&) { isPlan |= key.name == name; });
        if (!isPlan) event[name] = value;
    }
    if (!entry.turns.empty()) MergeInto(event, entry.turns[week % entry.turns.size()]);
    return event;
}

static void AddWeeks(std::vector<JsonValue>& events, const JsonValue& written, DateTime now) {
    Entry entry;
    ReadJson(written, entry);
    if (!entry.number || *entry.number < 1 || *entry.number > 100'000) throw ArgumentError("\"number\" must be from 1 to 100000");
    if (entry.hours <= 0) throw ArgumentError("\"hours\" must be more than 0");
    const int longest = 4 + static_cast<int>(entry.hours / (24 * 7));
    for (int week = WeekOf(now) - longest; week <= WeekOf(now) + weeksAhead; ++week) {
        JsonValue event = MakeEvent(written, entry, week);
        if (Over(event) > now - TimeSpan::FromDays(daysKept) &&
            DateTime::Parse(event["start"].Text()) < now + TimeSpan::FromDays(weeksAhead * 7))
            events.push_back(std::move(event));
    }
}

JsonValue MakeEventsFile(const JsonValue& calendar, const JsonValue& lastMade, DateTime now, const Complain& complain,
                         const PlayerBundleEvents& begun) {
    std::vector<JsonValue> events;
    for (auto& written : calendar["entries"].Items()) {
        try {
            AddWeeks(events, written, now);
        } catch (const JsonError& error) { // the message already says where the error is
            complain(error.what());
        } catch (const std::exception& error) {
            complain(written.Place() + error.what());
        }
    }
    const JsonValue* last = lastMade.Find("events");
    for (auto& event : last && last->IsArray() ? last->Items() : std::vector<JsonValue>()) {
        try {
            if (DateTime::Parse(event["start"].Text()) > now || Over(event) <= now - TimeSpan::FromDays(daysKept) ||
                !begun.Contains(static_cast<int>(event["id"].Integer())))
                continue;
        } catch (const std::exception& error) {
            complain(std::string("An event made earlier can't be read: ") + error.what());
            continue;
        }
        const auto same = std::ranges::find_if(events, [&](const JsonValue& one) { return one["id"] == event["id"]; });
        if (same == events.end()) events.push_back(event);
        else *same = event;
    }
    return JsonValue::Object({{"events", JsonValue::Array(std::move(events))}});
}

}
