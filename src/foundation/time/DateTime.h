#pragma once
#include <compare>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

// Spans of time and points in time, in ticks of 100 ns.
//
//     DateTime end = activated + TimeSpan::FromHours(18);
//     if (ServerTime::GetUtcNow() >= end) …

class TimeSpan {
public:
    constexpr TimeSpan() = default;
    constexpr explicit TimeSpan(int64_t ticks) : ticks(ticks) {}
    template<class T> static constexpr TimeSpan FromMilliseconds(T count) { return Of(count, perMillisecond); }
    template<class T> static constexpr TimeSpan FromSeconds(T count) { return Of(count, perSecond); }
    template<class T> static constexpr TimeSpan FromMinutes(T count) { return Of(count, 60 * perSecond); }
    template<class T> static constexpr TimeSpan FromHours(T count) { return Of(count, 3600 * perSecond); }
    template<class T> static constexpr TimeSpan FromDays(T count) { return Of(count, perDay); }

    constexpr int64_t Ticks() const { return ticks; }
    // The parts of the span, each negative for a negative span.
    constexpr int64_t Days() const { return ticks / perDay; }
    constexpr int Hours() const { return static_cast<int>(ticks / (3600 * perSecond) % 24); }
    constexpr int Minutes() const { return static_cast<int>(ticks / (60 * perSecond) % 60); }
    constexpr int Seconds() const { return static_cast<int>(ticks / perSecond % 60); }
    constexpr int Milliseconds() const { return static_cast<int>(ticks / perMillisecond % 1000); }
    // The whole span in one unit.
    constexpr double TotalMilliseconds() const { return static_cast<double>(ticks) / perMillisecond; }
    constexpr double TotalSeconds() const { return static_cast<double>(ticks) / perSecond; }
    constexpr double TotalMinutes() const { return TotalSeconds() / 60; }
    constexpr double TotalHours() const { return TotalSeconds() / 3600; }
    constexpr double TotalDays() const { return static_cast<double>(ticks) / perDay; }

    friend constexpr auto operator<=>(TimeSpan, TimeSpan) = default;
    // Results that don't fit are limited to the longest span.
    friend constexpr TimeSpan operator+(TimeSpan a, TimeSpan b) { return Limited(static_cast<__int128>(a.ticks) + b.ticks); }
    friend constexpr TimeSpan operator-(TimeSpan a, TimeSpan b) { return Limited(static_cast<__int128>(a.ticks) - b.ticks); }
    constexpr TimeSpan operator-() const { return TimeSpan() - *this; }

    static constexpr int64_t perMillisecond = 10'000, perSecond = 10'000'000, perDay = 86'400 * perSecond;

private:
    template<class T> static constexpr TimeSpan Of(T count, int64_t unit) {
        if constexpr (std::is_integral_v<T>) return Limited(static_cast<__int128>(count) * unit);
        const double wanted = static_cast<double>(count) * static_cast<double>(unit);
        return wanted != wanted ? TimeSpan() : Limited(static_cast<__int128>(wanted > 1e19 ? 1e19 : wanted < -1e19 ? -1e19 : wanted));
    }
    static constexpr TimeSpan Limited(__int128 wanted) {
        return TimeSpan(wanted > INT64_MAX ? INT64_MAX : wanted < INT64_MIN ? INT64_MIN : static_cast<int64_t>(wanted));
    }
    int64_t ticks = 0;
};

// A point in time, counted from the start of year 1. It has no time zone, but is nearly always UTC. Stored in JSON as
// "2024-05-01T12:00:00Z".
class DateTime {
public:
    constexpr DateTime() = default;
    constexpr explicit DateTime(int64_t ticks) : ticks(ticks < 0 ? 0 : ticks > last ? last : ticks) {}
    static DateTime Of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    static constexpr DateTime FromUnixMillis(int64_t millis) { return DateTime(unixEpoch) + TimeSpan::FromMilliseconds(millis); }
    static constexpr DateTime FromUnixSeconds(int64_t seconds) { return DateTime(unixEpoch) + TimeSpan::FromSeconds(seconds); }
    // Reads "2024-05-01T12:00:00Z", also with a fraction of a second or another time zone; without a zone, UTC is assumed.
    // Also reads the format of databases, "2024-05-01 12:00:00+00". Throws ArgumentError.
    static DateTime Parse(std::string_view text);

    constexpr int64_t Ticks() const { return ticks; }
    constexpr int64_t ToUnixMillis() const { return FloorDivide(ticks - unixEpoch, TimeSpan::perMillisecond); }
    constexpr int64_t ToUnixSeconds() const { return FloorDivide(ticks - unixEpoch, TimeSpan::perSecond); }
    constexpr DateTime Date() const { return DateTime(ticks - ticks % TimeSpan::perDay); } // the start of this day
    constexpr TimeSpan TimeOfDay() const { return TimeSpan(ticks % TimeSpan::perDay); }
    int Year() const;
    int Month() const;            // 1 to 12
    int Day() const;              // 1 to 31
    std::string ToString() const; // the seconds have a fraction only if it isn't zero

    friend constexpr auto operator<=>(DateTime, DateTime) = default;
    // Results are limited to the years 1 to 9999.
    friend constexpr DateTime operator+(DateTime a, TimeSpan b) { return DateTime((TimeSpan(a.ticks) + b).Ticks()); }
    friend constexpr DateTime operator-(DateTime a, TimeSpan b) { return DateTime((TimeSpan(a.ticks) - b).Ticks()); }
    friend constexpr TimeSpan operator-(DateTime a, DateTime b) { return TimeSpan(a.ticks - b.ticks); }

    static constexpr int64_t unixEpoch = 719'162 * TimeSpan::perDay;

private:
    static constexpr int64_t last = 3'652'059 * TimeSpan::perDay - 1;
    static constexpr int64_t FloorDivide(int64_t a, int64_t b) { return a / b - (a % b < 0); }
    int64_t ticks = 0;
};

class JsonValue;
JsonValue WriteOwnJson(DateTime time);
void ReadOwnJson(const JsonValue& json, DateTime& time);
