#pragma once
#include "engine/json/JsonRecord.h"
#include "engine/json/OrderedMap.h"
#include "foundation/time/DateTime.h"

enum class Colour { red, green = 5 };
ENUM_NAMES(Colour, red, green)

struct Inner {
    virtual ~Inner() = default;
    std::string name;
    FIELDS(name)
};
struct Special : Inner {
    std::vector<std::unique_ptr<Inner>> children;
    FIELDS_ON(Inner, children)
};
JSON_TYPES(Inner, Special)

// A record with one member of every kind that JSON can fill.
struct Record {
    bool flag = false;
    Colour colour{};
    uint32_t seed = 0;
    int16_t small = 0;
    int64_t large = 0;
    float share = 0;
    std::optional<double> exact;
    Decimal price;
    DateTime date;
    std::string text;
    OrderedMap<std::string, int> map;
    OrderedMap<int, std::string> byNumber;
    PairMap<int, float> pairs;
    std::vector<std::vector<bool>> grid;
    std::unique_ptr<Inner> inner;
    JsonValue tree;
    JsonRaw raw;
    FIELDS(flag, colour, seed, small, large, share, exact, price, date, text, map, byNumber, pairs, grid, inner, tree, raw)
};

// A record that has been read must stay the same when it is written and read again.
inline void CheckRoundTrip(const Record& record) {
    const std::string text = JsonHelper::SerializeToString(record);
    if (JsonHelper::SerializeToString(JsonHelper::Deserialize<Record>(text)) != text) __builtin_trap();
}
