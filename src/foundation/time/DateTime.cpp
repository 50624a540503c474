#include "foundation/time/DateTime.h"
#include <chrono>
#include <fmt/format.h>
#include "engine/json/JsonValue.h"

using namespace std::chrono;

static year_month_day CalendarOf(int64_t ticks) {
    return year_month_day(sys_days(days(ticks / TimeSpan::perDay - DateTime::unixEpoch / TimeSpan::perDay)));
}
int DateTime::Year() const { return static_cast<int>(CalendarOf(ticks).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(CalendarOf(ticks).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(CalendarOf(ticks).day())); }

DateTime DateTime::Of(int year, int month, int day, int hour, int minute, int second) {
    const year_month_day date{std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)};
    if (!date.ok() || year < 1 || year > 9999 || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59)
        throw ArgumentError(fmt::format("There is no date {}-{}-{} {}:{}:{}", year, month, day, hour, minute, second));
    return DateTime(unixEpoch + sys_days(date).time_since_epoch().count() * TimeSpan::perDay) +
           TimeSpan::FromSeconds(hour * 3600 + minute * 60 + second);
}

DateTime DateTime::Parse(std::string_view text) {
    size_t at = 0;
    auto fail = [&] { throw ArgumentError(fmt::format("\"{}\" is no date", text)); };
    auto isDigit = [&] { return at < text.size() && text[at] >= '0' && text[at] <= '9'; };
    auto take = [&](char c) { return at < text.size() && text[at] == c && ++at; };
    auto number = [&](int digits) {
        int value = 0;
        for (; digits > 0; --digits) {
            if (!isDigit()) fail();
            value = value * 10 + text[at++] - '0';
        }
        return value;
    };
    auto next = [&](char before) {
        if (!take(before)) fail();
        return number(2);
    };

    const int year = number(4), month = next('-'), day = next('-');
    if (at == text.size()) return Of(year, month, day);
    if (!take('T') && !take(' ')) fail();
    const int hour = number(2), minute = next(':');
    const bool hasSeconds = take(':');
    DateTime time = Of(year, month, day, hour, minute, hasSeconds ? number(2) : 0);
    if (hasSeconds && take('.')) {
        if (!isDigit()) fail();
        for (int64_t unit = TimeSpan::perSecond / 10; isDigit(); unit /= 10) time = time + TimeSpan((text[at++] - '0') * unit);
    }
    take(' ');
    if (at == text.size() || take('Z')) {
        if (at != text.size()) fail();
        return time;
    }
    const int direction = take('+') ? 1 : take('-') ? -1 : 0;
    if (!direction) fail();
    const int hours = number(2), minutes = take(':') || isDigit() ? number(2) : 0;
    const TimeSpan zone = TimeSpan::FromMinutes(direction * (hours * 60 + minutes));
    if (at != text.size()) fail();
    return time - zone;
}

std::string DateTime::ToString() const {
    const TimeSpan time = TimeOfDay();
    std::string text =
        fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}", Year(), Month(), Day(), time.Hours(), time.Minutes(), time.Seconds());
    if (int64_t fraction = time.Ticks() % TimeSpan::perSecond) {
        text += fmt::format(".{:07}", fraction);
        text.erase(text.find_last_not_of('0') + 1);
    }
    return text + "Z";
}

JsonValue WriteOwnJson(DateTime time) { return JsonValue(time.ToString()); }
void ReadOwnJson(const JsonValue& json, DateTime& time) {
    if (json.IsNull()) return;
    try {
        time = DateTime::Parse(json.Text());
    } catch (const ArgumentError& error) {
        FailJson(json, error.what());
    }
}
