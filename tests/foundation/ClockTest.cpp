#include "engine/Device.h"
#include "foundation/time/ServerTime.h"
#include "foundation/time/TimeFormat.h"
#include "tests/helpers/InTimeZone.h"
#include "tests/helpers/TestWorld.h"

using Texts = std::vector<std::string>;

static std::string Past() { return "over"; }

TEST_CASE("Server time: the device's clock, corrected by the server's last reply") {
    TestWorld world;
    const DateTime now = DateTime::Parse("2024-05-01T12:00:00.1234567Z");
    Device::SetUtcTicks(now.Ticks());
    ServerTime::SetTime(now.ToUnixMillis() + 90'000);
    world.Run(3);
    CHECK(ServerTime::GetOffset() == 90'000);
    CHECK(ServerTime::GetUtcNow().ToString() == "2024-05-01T12:01:33.1234567Z");
    CHECK(ServerTime::GetTimeUnixSeconds() == (now.ToUnixMillis() + 93'000) / 1000);
    int64_t server, local, offset;
    ServerTime::GetTimeUnixMillis(server, local, offset);
    CHECK(Texts{std::to_string(server - local), std::to_string(offset)} == Texts{"90000", "90000"});
    Device::SetUtcTicks(now.Ticks()); // changing the device's clock shifts the server time until the next reply
    CHECK(ServerTime::GetTimeUnixMillis() == now.ToUnixMillis() + 90'000);
    ServerTime::SetTime(now.ToUnixMillis());
    Device::UseRealTime();
}

TEST_CASE("A time zone is reported as its standard time, all year round") {
    struct {
        const char* zone;
        int minutes;
    } cases[] = {{"CET-1CEST,M3.5.0,M10.5.0/3", 60},
                 {"<+1030>-10:30<+11>-11,M10.1.0,M4.1.0", 630}, // Lord Howe Island: summer time is half an hour ahead
                 {"IST-1GMT0,M10.5.0,M3.5.0/1", 60}};           // Ireland: the standard time is the one in summer
    for (auto& row : cases) {
        CAPTURE(row.zone);
        const InTimeZone there(row.zone);
        CHECK(Device::UtcOffsetSeconds() == row.minutes * 60);
    }
}

TEST_CASE("Durations can be written as numbers") {
    struct {
        int64_t seconds;
        std::string minSec, total, either;
    } cases[] = {
        {0, "00:00", "00:00:00", "00:00"},       {3599, "59:59", "00:59:59", "59:59"},      {3600, "00:00", "01:00:00", "01:00:00"},
        {3725, "02:05", "01:02:05", "01:02:05"}, {90'061, "01:01", "25:01:01", "25:01:01"}, {360'000, "00:00", "100:00:00", "100:00:00"},
        {-5, "00:-05", "00:00:-05", "00:-05"},
    };
    for (auto& row : cases) {
        CAPTURE(row.seconds);
        CHECK(TimeFormatUtils::SecondsDurationToFormatMinSec(row.seconds) == row.minSec);
        CHECK(TimeFormatUtils::SecondsDurationToFormatTotalHourMinSec(row.seconds) == row.total);
        CHECK(TimeFormatUtils::SecondsDurationToFormatHourMinSecOrMinSec(row.seconds) == row.either);
    }
}

TEST_CASE("The remaining time is written as a short text") {
    struct {
        double seconds;
        std::string words, digits;
    } cases[] = {
        {0, "over", "over"},    {-1, "over", "over"},      {1, "1s", "00:01"},      {59.5, "59s", "00:59"},     {60, "1m", "01:00"},
        {61, "1m 1s", "01:01"}, {9010, "2h 30m", "30:10"}, {86'700, "1d", "05:00"}, {93'780, "1d 2h", "03:00"},
    };
    const DateTime now = DateTime::Parse("2024-05-01");
    for (auto& row : cases) {
        CAPTURE(row.seconds);
        const TimeSpan left = TimeSpan::FromSeconds(row.seconds);
        CHECK(TimeFormatUtils::GetTimerTextShort(left, Past) == row.words);
        CHECK(TimeFormatUtils::GetTimerTextShort(now, now + left, Past) == row.words);
        CHECK(TimeFormatUtils::GetTimerTextShortMMSS(now, now + left, Past) == row.digits);
    }
    CHECK(TimeFormatUtils::SecondsDurationToTimerTextShort(-65) == "-5s");
    CHECK(TimeFormatUtils::FormatSecondsToMinutesTxt(119) == "1m");
    CHECK(TimeFormatUtils::StripMillis(TimeSpan::FromSeconds(1.9)) == TimeSpan::FromSeconds(1));
    CHECK(TimeFormatUtils::StripMillis(TimeSpan::FromSeconds(-1.9)) == TimeSpan::FromSeconds(-1));
}

TEST_CASE("The number decides which of its three plural forms a word has") {
    for (int64_t value : {1, 21, 101}) CHECK(TimeFormatUtils::GetMessageWithForm(value, "coins") == "coins.form1");
    for (int64_t value : {2, 3, 4, 22, 104}) CHECK(TimeFormatUtils::GetForm(value, "a", "b", "c") == "b");
    for (int64_t value : {0, 5, 11, 12, 14, 25, 111, -1, -12}) CHECK(TimeFormatUtils::GetForm(value, "a", "b", "c") == "c");
}
