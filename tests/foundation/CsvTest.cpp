#include "foundation/text/Csv.h"
#include <doctest/doctest.h>
#include "foundation/GameEnums.h"

using Rows = std::vector<CsvParser::Record>;

TEST_CASE("Tables are read in our dialect of CSV") {
    struct {
        std::string text;
        Rows rows;
    } cases[] = {
        {"", {}},
        {"\n \t\r\n\n", {}},
        {"a,b\r\nc,d\n\ne", {{"a", "b"}, {"c", "d"}, {"e"}}},
        {"\xEF\xBB\xBF"
         "a",
         {{"a"}}},                      // the byte order mark that spreadsheets write
        {" a ,\u00A0b", {{"a ", "b"}}}, // only leading spaces are removed
        {"a,,b,", {{"a", "", "b", ""}}},
        {",", {{"", ""}}},
        {"\"\",a", {{"", "a"}}},
        {"\"\"", {}},
        {"\"a,\"\"b\"\"\r\nc\",d", {{"a,\"b\"\r\nc", "d"}}},
        {"\"ab\"cd", {{"abcd"}}},
        {"a\"b\",c", {{"a\"b\"", "c"}}},
        {"\"open,\n", {{"open,\n"}}},
        {"\"a\"\n\" b\"", {{"a"}, {" b"}}},
        {"a\rb", {{"a\rb"}}},
    };
    for (auto& [text, rows] : cases) {
        CAPTURE(text);
        CHECK(CsvParser::Parse(text) == rows);
    }
    CHECK(CsvParser::Parse("a;'b;c'", ';', '\'') == Rows{{"a", "b;c"}});
}

enum class Column { boosterId, price };
ENUM_NAMES(Column, boosterId, price)

struct Row {
    BoosterId boosterId{};
    int price = 0;
    std::optional<float> share;
    FIELDS(boosterId, price, share)
};

TEST_CASE("Cells can be read by the name of their column") {
    CsvReader<Column> reader("share,price,boosterId\n,5,bomb\n0.5,NaN,ROCKET\n,x,sword\n1", "boosters.csv", Column::boosterId);
    std::vector<std::pair<BoosterId, int>> read;
    auto rows = reader.Read();
    auto row = rows.begin();
    for (int i = 0; i < 2; ++i, ++row) read.emplace_back((*row).GetEnum<BoosterId>(Column::boosterId), (*row).GetInt(Column::price));
    CHECK(read == std::vector<std::pair<BoosterId, int>>{{BoosterId::BOMB, 5}, {BoosterId::ROCKET, 0}});

    CHECK_THROWS_WITH((*row).GetInt(Column::price), "Can't parse: \"x\" to int");
    CHECK_THROWS_WITH_AS((*row).GetEnum<BoosterId>(Column::boosterId), "Cannot parse boosterId: sword in file boosters.csv",
                         InvalidOperationError);
    ++row;
    CHECK_THROWS_AS((*row).GetInt(Column::price), OutOfRangeError); // the row has too few columns
    CHECK(++row == rows.end());

    CHECK_THROWS_WITH_AS(CsvReader<Column>("boosterId,price ", "b.csv"), "No column \"price\" in file b.csv", InvalidOperationError);
    CHECK_THROWS_AS(CsvReader<Column>("", "b.csv"), InvalidOperationError);
}

TEST_CASE("Rows can be read directly into records") {
    const auto rows = ReadCsv<Row>("boosterId,share,price\nline,0.25,7\nbomb,,8", "b.csv");
    REQUIRE(rows.size() == 2);
    CHECK(rows[0].share == 0.25f);
    CHECK(rows[1].boosterId == BoosterId::BOMB);
    CHECK(rows[1].price == 8);
    CHECK_FALSE(rows[1].share);
    CHECK_THROWS_WITH(ReadCsv<Row>("boosterId,share,price\nx,,1", "b.csv"), "b.csv:2: boosterId: Cannot parse boosterId: x in file b.csv");
}
