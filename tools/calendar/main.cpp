#include <chrono>
#include <cstdio>
#include "engine/EngineLog.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "events/core/EventCalendar.h"
#include "foundation/CollectionUtils.h"
#include "foundation/text/TextParser.h"
#include "foundation/time/ServerTime.h"
#include "tools/Help.h"
#include "tools/calendar/Plan.h"

// Faults are printed first, with line and column, and make the exit code 1.
static constexpr const char* usage =
    "calendar [--level N] [--from 2026-01-05]       prints the next weeks, a line for each day, for a player who has won N levels\n"
    "calendar file [--from 2026-01-05]              prints the events file that the game makes from the calendar\n"
    "calendar check [FILE] [--from 2026-01-05]      prints only the faults and totals of the calendar, or of another events file\n";

static constexpr int weeks = 4; // in an events file that the game makes
static const char* calendarFile = "events/calendar.json";

static JsonValue ReadCalendar(Plan& plan) {
    const JsonValue calendar = JsonValue::Parse(Resources::LoadText(calendarFile).value_or(""), "content/" + std::string(calendarFile),
                                                JsonValue::Dialect::relaxed);
    std::map<int64_t, std::string> numbers;
    for (auto& entry : calendar["entries"].Items())
        if (const JsonValue* number = entry.Find("number");
            number && number->IsInteger() && !numbers.emplace(number->Integer(), entry.Place()).second)
            plan.Fault(fmt::format("{}number {} is already used", entry.Place(), number->Integer()));
    return calendar;
}

static JsonValue MakeFile(const JsonValue& calendar, DateTime from, Plan& plan) {
    return EventCalendar::MakeEventsFile(calendar, {}, from, [&](const std::string& fault) { plan.Fault(fault); });
}

// How many weeks the calendar takes until each entry has had all its turns. A check of fewer weeks would find a mistake in a later turn
// only when that week comes closer, and then stop a build in which nothing has changed.
static int WeeksOfAllTurns(const JsonValue& calendar) {
    size_t most = weeks;
    for (auto& entry : calendar["entries"].Items())
        if (const JsonValue* turns = entry.Find("turns"); turns && turns->IsArray()) most = std::max(most, turns->Items().size());
    return static_cast<int>(most);
}
static JsonValue MakeFileOfAllTurns(const JsonValue& calendar, DateTime from, Plan& plan) {
    std::vector<JsonValue> events;
    for (int week = 0; week < WeeksOfAllTurns(calendar); week += weeks) {
        const JsonValue file = MakeFile(calendar, from + TimeSpan::FromDays(week * 7), plan);
        for (auto& event : file["events"].Items())
            if (!Contains(events, event)) events.push_back(event);
    }
    return JsonValue::Object({{"events", JsonValue::Array(std::move(events))}});
}

static void PrintDays(const Plan& plan, DateTime from, DateTime until, int level) {
    static constexpr const char* names[] = {"Mon", "Tue", "Wed", "Thu", "Fri", "Sat", "Sun"};
    for (int day = 0; day < (until - from).Days(); ++day) {
        const DateTime midnight = from + TimeSpan::FromDays(day), next = midnight + TimeSpan::FromDays(1);
        std::string line;
        for (auto& [meta, place] : plan.events) {
            if (meta.start >= next || PlayedUntil(meta) <= midnight || BundleEventMeta::GetMinLevel(meta.tpe) > level) continue;
            line += line.empty() ? "" : ", ";
            if (meta.start >= midnight) line += "+" + (meta.start > midnight ? meta.start.ToString().substr(11, 5) + " " : "");
            line += meta.name;
            if (meta.levelOfTheDay && !meta.levelOfTheDay->levels.empty())
                line += fmt::format(
                    " {}", meta.levelOfTheDay
                               ->levels[static_cast<size_t>((midnight - meta.start.Date()).Days()) % meta.levelOfTheDay->levels.size()]);
        }
        if (day % 7 == 0 && day) fmt::print("\n");
        fmt::print("{} {}  {}\n", names[(midnight - DateTime::Of(1970, 1, 5)).Days() % 7], midnight.ToString().substr(0, 10), line);
    }
}

static DateTime MondayOf(DateTime time) { return time.Date() - TimeSpan::FromDays((time.Date() - DateTime::Of(1970, 1, 5)).Days() % 7); }

// A file can cover any weeks. If this week isn't among them, the check begins with the first whole week that the file covers,
// or with its first event if it covers no whole week.
static DateTime FirstWeekOf(const Plan& plan, DateTime thisWeek) {
    const DateTime begins = plan.events.front().meta.start, ends = plan.events.back().meta.start;
    const DateTime first = MondayOf(begins + TimeSpan::FromDays(7) - TimeSpan::FromSeconds(1));
    if (first <= thisWeek && thisWeek < ends) return thisWeek;
    return first < ends ? first : begins;
}

// Removes an option and its value from the words, and returns the value.
static std::optional<std::string> TakeOption(std::vector<std::string>& words, std::string_view name) {
    const auto option = std::ranges::find(words, name);
    if (option == words.end() || option + 1 == words.end()) return std::nullopt;
    std::string value = option[1];
    words.erase(option, option + 2);
    return value;
}

static int Run(std::vector<std::string> words) {
    const auto firstDay = TakeOption(words, "--from"), levelWord = TakeOption(words, "--level");
    DateTime from = firstDay ? DateTime::Parse(*firstDay) : MondayOf(ServerTime::GetUtcNow());
    const auto level = levelWord ? TextParser::Int(*levelWord) : 1'000'000;
    if (!level) throw Error(fmt::format("--level must be a number, not \"{}\"", *levelWord));
    Plan plan;
    const bool isFile = words.size() == 1 && words[0] == "file", isCheck = !words.empty() && words[0] == "check" && words.size() <= 2,
               isOther = isCheck && words.size() == 2;
    if (!isFile && !isCheck && !words.empty()) {
        std::fputs(usage, stderr);
        return 2;
    }
    const JsonValue calendar = isOther ? JsonValue() : ReadCalendar(plan);
    if (isFile) fmt::print("{}\n", MakeFile(calendar, from, plan).ToIndentedText());
    plan.Read(isOther ? JsonValue::Parse(Files::ReadOrFail(words[1]), words[1]) : MakeFileOfAllTurns(calendar, from, plan));
    if (isOther && plan.events.empty() && plan.faults.empty()) plan.Fault(words[1] + ": the file contains no events");
    if (isOther && !firstDay && !plan.events.empty()) from = FirstWeekOf(plan, from);
    DateTime until = from + TimeSpan::FromDays((isOther ? weeks : WeeksOfAllTurns(calendar)) * 7);
    if (isOther && !plan.events.empty()) until = std::min(until, plan.events.back().meta.start); // the file may end earlier
    plan.CheckWeeks(from, until);
    for (auto& fault : plan.faults) fmt::print(isFile ? stderr : stdout, "{}\n", fault);
    if (isFile) return plan.faults.empty() ? 0 : 1;
    if (!isCheck) {
        if (!plan.faults.empty()) fmt::print("\n");
        PrintDays(plan, from, until, *level);
        fmt::print("\n");
    }
    const auto count = std::ranges::count_if(
        plan.events, [=](auto& event) { return event.meta.start >= from && BundleEventMeta::GetMinLevel(event.meta.tpe) <= *level; });
    fmt::print("calendar: {} weeks, {} events, at most {} at the same time on one side of the screen, {} faults\n",
               ((until - from).Days() + 6) / 7, count, plan.mostOnASide, plan.faults.size());
    return plan.faults.empty() ? 0 : 1;
}

int main(int count, char** words) {
    if (PrintedHelp(count, words, usage)) return 0;
    try {
        EngineLog::SetPrinting(false);
        return Run({words + 1, words + count});
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
