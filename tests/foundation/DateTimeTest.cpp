#include "foundation/time/DateTime.h"
#include <doctest/doctest.h>
#include "engine/Errors.h"
#include "engine/json/JsonRecord.h"

TEST_CASE("Dates can be read from text and written as text") {
    struct {
        const char *text, *written;
    } cases[] = {
        {"2024-05-01T12:00:00Z", "2024-05-01T12:00:00Z"},
        {"2024-05-01T12:00:00.25Z", "2024-05-01T12:00:00.25Z"},
        {"2024-05-01T12:00:00.123456789Z", "2024-05-01T12:00:00.1234567Z"},
        {"2024-05-01T02:30:00+03:00", "2024-04-30T23:30:00Z"},
        {"2024-05-01T23:30:00-03:30", "2024-05-02T03:00:00Z"},
        {"2024-05-01 12:00:00", "2024-05-01T12:00:00Z"},
        {"2024-05-01 02:30:00.5+03", "2024-04-30T23:30:00.5Z"},
        {"2024-05-01 23:30:00 -0330", "2024-05-02T03:00:00Z"},
        {"2024-05-01T12:00Z", "2024-05-01T12:00:00Z"},
        {"2024-02-29", "2024-02-29T00:00:00Z"},
        {"0001-01-01T00:00:00", "0001-01-01T00:00:00Z"},
        {"9999-12-31T23:59:59", "9999-12-31T23:59:59Z"},
    };
    for (auto& [text, written] : cases) CHECK(DateTime::Parse(text).ToString() == written);
    for (const char* text : {"", "2024", "2023-02-29", "2024-05-01T24:00:00Z", "2024-05-01T12Z", "2024-05-01T12:00.5Z",
                             "2024-05-01T12:00:00.Z", "2024-05-01T12:00:00+03:", "2024-05-01T12:00:00Z ", "0000-01-01"})
        CHECK_THROWS_AS(DateTime::Parse(text), ArgumentError);
}

TEST_CASE("A date is a text in JSON") {
    const std::string text = R"("2024-05-01T12:00:00Z")";
    CHECK(JsonHelper::SerializeToString(JsonHelper::Deserialize<DateTime>(text)) == text);
    DateTime fromTree;
    ReadJson(JsonValue::Parse(text), fromTree);
    CHECK(JsonHelper::ToTree(fromTree) == JsonValue::Parse(text));
    CHECK_THROWS_WITH_AS(JsonHelper::Deserialize<DateTime>("\n\"soon\""), "2:1: \"soon\" is no date", JsonError);
    CHECK_THROWS_WITH_AS(ReadJson(JsonValue::Parse("\n\"soon\""), fromTree), "2:1: \"soon\" is no date", JsonError);
}

TEST_CASE("The server's times count from 1970") {
    const DateTime time = DateTime::Parse("2024-05-01T12:34:56.789Z");
    CHECK(time.ToUnixMillis() == 1714566896789);
    CHECK(DateTime::FromUnixMillis(1714566896789) == time);
    CHECK(DateTime::FromUnixSeconds(-1).ToString() == "1969-12-31T23:59:59Z");
    CHECK(DateTime::Parse("1969-12-31T23:59:59.5Z").ToUnixSeconds() == -1);
    CHECK(time.Date().ToString() == "2024-05-01T00:00:00Z");
    CHECK((time - time.Date()).Hours() == 12);
    CHECK((time - time.Date()).TotalHours() == doctest::Approx(12.582441));
}

TEST_CASE("Times before the year 1 or after 9999 are limited to these years") {
    CHECK(DateTime::FromUnixMillis(INT64_MAX).Year() == 9999);
    CHECK(DateTime::FromUnixSeconds(INT64_MIN).Ticks() == 0);
    CHECK(DateTime() - TimeSpan::FromDays(1) == DateTime());
    CHECK(TimeSpan::FromDays(1e300).Ticks() == INT64_MAX);
    CHECK(TimeSpan::FromSeconds(1.5).Milliseconds() == 500);
    CHECK(TimeSpan::FromSeconds(-65).Minutes() == -1);
}
