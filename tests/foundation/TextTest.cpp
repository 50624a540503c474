#include <cmath>
#include <doctest/doctest.h>
#include "engine/json/OrderedMap.h"
#include "foundation/CollectionUtils.h"
#include "foundation/CommonUtils.h"
#include "foundation/GameEnums.h"
#include "foundation/Version.h"
#include "foundation/encoding/IntArrayAsString.h"
#include "foundation/text/ParseUtils.h"
#include "foundation/text/StringUtils.h"

TEST_CASE("Numbers are read from loosely written text") {
    // clang-format off
    struct { const char* text; std::optional<int> whole; std::optional<double> real; } cases[] = {
        {"42", 42, 42}, {" 42 ", 42, 42}, {"+7", 7, 7}, {"-7", -7, -7}, {"", {}, {}}, {"-", {}, {}}, {"+-7", {}, {}},
        {"4.0", {}, 4}, {"0x10", {}, {}}, {"1,000", {}, 1000}, {"1,000.5", {}, 1000.5}, {"2,5", {}, 25}, {"2.5e3", {}, 2500},
        {".5", {}, 0.5}, {"5.", {}, 5}, {".", {}, {}}, {",5", {}, {}}, {"1.0,0", {}, {}}, {"1e", {}, {}}, {"1 2", {}, {}},
        {"2147483648", {}, 2147483648.0}, {"1e999", {}, {}}, {"1e-999", {}, 0}, {"0.00e999", {}, 0}, {"inf", {}, {}},
        {"-Infinity", {}, -INFINITY}, {"abc", {}, {}},
    };
    // clang-format on
    for (auto& [text, whole, real] : cases) {
        CAPTURE(text);
        CHECK(TextParser::Int(text) == whole);
        CHECK(TextParser::Double(text) == real);
    }
    CHECK(ParseUtils::ParseInt("NaN") == 0);
    CHECK(std::isnan(ParseUtils::ParseFloat("NaN")));
    CHECK(ParseUtils::ParseLongSafe("2147483648", 1) == 2147483648);

    CHECK_THROWS_WITH(ParseUtils::ParseInt("4.2"), "Can't parse: \"4.2\" to int");
    CHECK_THROWS_WITH(ParseUtils::ParseDecimal("x"), "Can't parse: \"x\" to decimal");
    CHECK_THROWS_WITH(CommonUtils::GetInt("4.2"), "Can't parse: 4.2 to int!");
    CHECK_THROWS_WITH(CommonUtils::GetFloat("abc"), "Can't parse: \"abc\" to float!");
    CHECK_THROWS_WITH(CommonUtils::GetBool("yes"), "Can't parse: yes to bool!");
    CHECK(CommonUtils::GetBool(" TRUE "));
    CHECK(ParseUtils::ParseBool("YES"));
    CHECK_FALSE(ParseUtils::ParseBool("Yes"));

    auto ints = ParseUtils::ParseToListInt("1;;x;3", ';');
    CHECK(std::vector<int>(ints.begin(), ints.end()) == std::vector{1, 3});
    auto doubles = ParseUtils::ParseToListDouble("0.5|abc|1e2", '|');
    CHECK(std::vector<double>(doubles.begin(), doubles.end()) == std::vector{0.5, 100.0});
}

TEST_CASE("An enum value can be read from its name in any letter case, or from its number") {
    CHECK(CommonUtils::GetEnumFromString<BoosterId>("rocket") == BoosterId::ROCKET);
    CHECK(CommonUtils::GetEnumFromString<BoosterId>("1") == BoosterId::BOMB);
    CHECK_THROWS_AS(CommonUtils::GetEnumFromString<BoosterId>("rock"), ArgumentError);
}

TEST_CASE("Decimal numbers are exact") {
    for (const char* text : {"4.99", "4.90", "0.07", "-12.5", "0", "12345678901234567890.1234567"})
        CHECK(Decimal::Parse(text).ToString() == text);
    CHECK(Decimal::Parse("2.5e3").ToString() == "2500");
    CHECK(Decimal::Parse("5e-1").ToString() == "0.5");
    CHECK(Decimal::Parse("4.9") == Decimal::Parse("4.90"));
    CHECK(Decimal::Parse("0.1") < Decimal::Parse("0.1000000000000000000000000001"));
    CHECK(Decimal::Parse("-1.5") < Decimal::Parse("-1.4"));
    for (const char* text : {"", ".", "1.2.3", "1e", "1e99", "x", "1 "}) CHECK_THROWS_AS(Decimal::Parse(text), ArgumentError);
}

TEST_CASE("Versions can be read, written and compared") {
    CHECK(Version::Parse("1.22.137").ToString() == "1.22.137");
    CHECK(Version::Parse("1.3") < Version::Parse("1.3.0"));
    CHECK(Version::Parse("1.3.0") < Version::Parse("1.22"));
    for (const char* text : {"", "1", "1.", "1.2.", "1.2.3.4.5", "1.x", "1.-2", " 1.2"})
        CHECK_THROWS_AS(Version::Parse(text), ArgumentError);
}

TEST_CASE("Small helpers for texts, numbers and lists work") {
    struct {
        float value, expected;
    } rounded[] = {{0.09f, 0.09f}, {0.07f, 0.09f}, {0, 0}, {0.0302f, 0.06f}};
    for (auto& [value, expected] : rounded) CHECK(CommonUtils::RoundToCeilRemValue(value, 0.03f) == doctest::Approx(expected));

    struct {
        const char *plain, *grouped;
    } numbers[] = {{"9999", "9999"},         {"12345", "12 345"},   {"100000", "100 000"},
                   {"1000000", "1 000 000"}, {"-12345", "-12 345"}, {"12.5 x", "12.5 x"}};
    for (auto& [plain, grouped] : numbers) CHECK(StringUtils::GetGroupedString(plain) == grouped);

    CHECK(CommonUtils::Split("a, b,,c", ",") == std::vector<std::string>{"a", "b", "c"});
    CHECK(CommonUtils::IntToSeperateDigits(407) == std::vector{4, 0, 7});
    CHECK(CommonUtils::GetMD5OfString("") == "d41d8cd98f00b204e9800998ecf8427e");
    CHECK(CommonUtils::GetMD5OfString("The quick brown fox jumps over the lazy dog") == "9e107d9d372bb6826bd81d3542a419d6");
    CHECK(CommonUtils::GetMD5OfString("ж") == CommonUtils::GetMD5OfString("?"));

    OrderedMap<std::string, std::optional<int>> map{{"a", std::nullopt}, {"b", 2}};
    CHECK(CommonUtils::DictionaryToString(map) == "{a: null, b: 2}");
    CHECK(CommonUtils::GetOrError(map, "b", "prices") == 2);
    CHECK_THROWS_WITH(CommonUtils::GetOrError(map, "c", "prices"), "Key c not found in prices");

    std::vector<int> list{1};
    CHECK(CollectionUtils::EnsureSize(list, 3, 7) == std::vector{1, 7, 7});
    CHECK(CollectionUtils::EnsureSize(list, 2, 7).size() == 3);
    CHECK_THROWS_AS(CollectionUtils::EnsureSize(list, -1, 7), OutOfRangeError);
}

TEST_CASE("Small numbers can be stored as one character each") {
    auto builder = IntArrayAsString::NewBuilder();
    for (int value : {0, 9, 10, 35, 36, 61}) builder.Add(value);
    CHECK(builder.ToString() == "09azAZ");
    auto values = IntArrayAsString::ParserFor(builder.ToString());
    CHECK(std::vector<int>(values.begin(), values.end()) == std::vector{0, 9, 10, 35, 36, 61});
    CHECK_THROWS_WITH_AS(builder.Add(62), "Value is out of range. Must be in [0, 61]", OutOfRangeError);
    CHECK_THROWS_AS(builder.Add(-1), OutOfRangeError);
    CHECK_THROWS_WITH(IntArrayAsString::ValueOf(' '), "Unable to read char ` `: not in range");
}
