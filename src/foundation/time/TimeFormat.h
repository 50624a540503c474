#pragma once
#include <functional>
#include <string>
#include "foundation/time/DateTime.h"

// The short forms of time units in the player's language: "{1} d", "{1} h" … src/ui sets these functions, because it has the
// game's texts.
struct ShortTimeTexts {
    std::function<std::string(int64_t)> days, hours, minutes, seconds;
};

// Formats durations and remaining times for timers. Negative times keep their minus sign. If a time may be over already, use the
// functions with a PastText, which is then shown instead.
namespace TimeFormatUtils {

void SetTexts(ShortTimeTexts texts);

using PastText = std::function<std::string()>;

std::string SecondsDurationToFormatMinSec(int64_t seconds);             // 02:05, whole hours are not shown
std::string SecondsDurationToFormatTotalHourMinSec(int64_t seconds);    // 25:01:01
std::string SecondsDurationToFormatHourMinSecOrMinSec(int64_t seconds); // 59:59, 01:00:00
std::string GetTimerTextShort(TimeSpan timeLeft);                       // the largest unit and the next: 2 h 30 m
std::string GetTimerTextShort(TimeSpan timeLeft, const PastText& textDataForPastTime);
std::string GetTimerTextShort(DateTime now, DateTime end, const PastText& textDataForPastTime);
std::string SecondsDurationToTimerTextShort(int64_t seconds);
std::string FormatSecondsToMinutesTxt(int64_t seconds);
std::string GetTimerTextShortMMSS(DateTime now, DateTime end, const PastText& textDataForPastTime);
std::string WithClock(const std::string& time); // adds a picture of a clock in front, for rich texts
TimeSpan StripMillis(TimeSpan span);

// Picks one of three plural forms: the first for 1, 21, 31 …, the second for 2–4, 22–24 …, the third for all others, such as 11–14.
std::string GetForm(int64_t value, std::string form1, std::string form2, std::string form3);
std::string GetMessageWithForm(int64_t num, const std::string& keyPrefix); // returns the text's key, such as "PREFIX.form2"

}
