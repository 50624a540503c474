#pragma once
#include <functional>
#include <string>
#include "foundation/DateTime.h"

// The words of the short forms in the player's language: "{1} d", "{1} h" … The texts stand higher up (src/ui fills this).
struct ShortTimeTexts {
    std::function<std::string(int64_t)> days, hours, minutes, seconds;
};

// Durations and remaining times as the texts on timers. Negative ones keep their minus: callers pass what is left, and use
// the forms with a text for the past where a time may have run out.
namespace TimeFormatUtils {

void SetTexts(ShortTimeTexts texts);

using PastText = std::function<std::string()>;

std::string SecondsDurationToFormatMinSec(int64_t seconds);                         // 02:05, whole hours are not shown
std::string SecondsDurationToFormatTotalHourMinSec(int64_t seconds);                // 25:01:01
std::string SecondsDurationToFormatHourMinSecOrMinSec(int64_t seconds);             // 59:59, 01:00:00
std::string GetTimerTextShort(TimeSpan timeLeft);                                   // the largest unit and the next: 2 h 30 m
std::string GetTimerTextShort(TimeSpan timeLeft, const PastText& textDataForPastTime);
std::string GetTimerTextShort(DateTime now, DateTime end, const PastText& textDataForPastTime);
std::string SecondsDurationToTimerTextShort(int64_t seconds);
std::string FormatSecondsToMinutesTxt(int64_t seconds);
std::string GetTimerTextShortMMSS(DateTime now, DateTime end, const PastText& textDataForPastTime);
std::string WithClock(const std::string& time);                                       // for rich texts: a clock stands before it
TimeSpan StripMillis(TimeSpan span);

// One of three forms of a word: 1 and 21 take the first, 2 to 4 the second, all else the third.
std::string GetForm(int64_t value, std::string form1, std::string form2, std::string form3);
std::string GetMessageWithForm(int64_t num, const std::string& keyPrefix);          // the key of that text

}
