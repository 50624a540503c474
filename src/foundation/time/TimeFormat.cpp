#include "foundation/time/TimeFormat.h"
#include <fmt/format.h>

namespace TimeFormatUtils {

static ShortTimeTexts texts = [] {
    auto plain = [](const char* unit) { return [unit](int64_t count) { return fmt::format("{}{}", count, unit); }; };
    return ShortTimeTexts{plain("d"), plain("h"), plain("m"), plain("s")};
}();
void SetTexts(ShortTimeTexts words) { texts = std::move(words); }

// At least two digits, not counting the minus sign: -05.
static std::string Two(int64_t number) { return fmt::format("{}{:02}", number < 0 ? "-" : "", number < 0 ? -number : number); }

static std::string MinSec(TimeSpan span) { return Two(span.Minutes()) + ":" + Two(span.Seconds()); }

std::string SecondsDurationToFormatMinSec(int64_t seconds) { return MinSec(TimeSpan::FromSeconds(seconds)); }
std::string SecondsDurationToFormatTotalHourMinSec(int64_t seconds) {
    return Two(seconds / 3600) + ":" + MinSec(TimeSpan::FromSeconds(seconds));
}
std::string SecondsDurationToFormatHourMinSecOrMinSec(int64_t seconds) {
    return seconds >= 3600 ? SecondsDurationToFormatTotalHourMinSec(seconds) : SecondsDurationToFormatMinSec(seconds);
}

std::string GetTimerTextShort(TimeSpan span) {
    auto two = [](std::string first, int64_t count, const auto& second) { return count >= 1 ? first + " " + second(count) : first; };
    if (span.Days() >= 1) return two(texts.days(span.Days()), span.Hours(), texts.hours);
    if (span.Hours() >= 1) return two(texts.hours(span.Hours()), span.Minutes(), texts.minutes);
    if (span.Minutes() >= 1) return two(texts.minutes(span.Minutes()), span.Seconds(), texts.seconds);
    return texts.seconds(span.Seconds());
}
std::string GetTimerTextShort(TimeSpan timeLeft, const PastText& past) {
    return timeLeft <= TimeSpan() ? past() : GetTimerTextShort(timeLeft);
}
std::string GetTimerTextShort(DateTime now, DateTime end, const PastText& past) { return GetTimerTextShort(end - now, past); }
std::string SecondsDurationToTimerTextShort(int64_t seconds) { return GetTimerTextShort(TimeSpan::FromSeconds(seconds)); }
std::string FormatSecondsToMinutesTxt(int64_t seconds) { return texts.minutes(seconds / 60); }

std::string GetTimerTextShortMMSS(DateTime now, DateTime end, const PastText& past) {
    TimeSpan span = end - now;
    return span <= TimeSpan() ? past() : MinSec(span);
}

std::string WithClock(const std::string& time) { return "<sprite=\"timer\" index=0> " + time; }
TimeSpan StripMillis(TimeSpan span) { return TimeSpan(span.Ticks() - span.Ticks() % TimeSpan::perSecond); }

static int Form(int64_t value) {
    int64_t n = value % 100, digit = n % 10;
    if (n >= 10 && n <= 19) return 3;
    return digit == 1 ? 1 : digit >= 2 && digit <= 4 ? 2 : 3;
}
std::string GetForm(int64_t value, std::string form1, std::string form2, std::string form3) {
    int form = Form(value);
    return form == 1 ? form1 : form == 2 ? form2 : form3;
}
std::string GetMessageWithForm(int64_t num, const std::string& keyPrefix) { return keyPrefix + ".form" + std::to_string(Form(num)); }

}
