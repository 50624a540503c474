#include <limits>
#include <doctest/doctest.h>
#include "engine/json/JsonRecord.h"
#include "engine/json/OrderedMap.h"

enum class Mood { calm, angry = 5, automatic };
ENUM_NAMES(Mood, calm, angry, ("auto", automatic))

struct Pet {
    virtual ~Pet() = default;
    std::string name;
    FIELDS(name)
};
struct Cat : Pet {
    int lives = 9;
    FIELDS_ON(Pet, lives)
};
struct Dog : Pet {
    FIELDS_ON(Pet)
};
JSON_TYPES(Pet, Cat)

class Diary {
public:
    int number = 0;
    std::optional<int> maybe;
    std::unique_ptr<Pet> pet;
    std::vector<std::optional<int>> list;
    void Note(std::string text) { secret = std::move(text); }
    const std::string& Secret() const { return secret; }

private:
    std::string secret;
    int notStored = 3;

public:
    FIELDS(number, maybe, pet, list, ("_Secret", secret))
};

struct Everything {
    bool flag = false;
    Mood mood = Mood::calm;
    float share = 0;
    double exact = 0;
    uint32_t seed = 0;
    int16_t small = 0;
    Decimal price;
    OrderedMap<std::string, int> map;
    OrderedMap<int, bool> byNumber;
    PairMap<int, float> pairs;
    std::array<int, 2> pair{};
    std::vector<std::vector<bool>> grid;
    JsonValue tree;
    JsonRaw raw;
    FIELDS(flag, mood, share, exact, seed, small, price, map, byNumber, pairs, pair, grid, tree, raw)
};

static const char* everythingText = R"({"flag":true,"mood":5,"share":0.1,"exact":2.0,"seed":4294967295,"small":-7,"price":4.90,)"
                                    R"("map":{"z":1,"a":2},"byNumber":{"7":true},"pairs":[{"Key":2,"Value":0.5},{"Key":1,"Value":1.5}],)"
                                    R"("pair":[3,4],"grid":[[true,false],[]],"tree":{"b":null,"a":[1]},"raw":[ 1, null ]})";

TEST_CASE("A record stays the same when it is written and read again") {
    const auto read = JsonHelper::Deserialize<Everything>(everythingText);
    CHECK(read.mood == Mood::angry);
    CHECK(read.map.begin()->first == "z");
    CHECK(read.pairs.begin()->first == 2);
    CHECK(JsonHelper::SerializeToString(read) == everythingText);
    CHECK(JsonHelper::ToTree(read) == JsonValue::Parse(everythingText));

    Everything fromTree;
    ReadJson(JsonValue::Parse(everythingText), fromTree);
    fromTree.raw.text = read.raw.text;
    CHECK(JsonHelper::ToTree(fromTree) == JsonValue::Parse(everythingText));
}

TEST_CASE("The three JSON profiles write nulls and types differently") {
    Diary diary;
    diary.Note("x");
    CHECK(JsonHelper::SerializeToString(diary) == R"({"number":0,"list":[],"_Secret":"x"})");
    CHECK(WriteJsonText(diary, JsonProfile::withNulls) == R"({"number":0,"maybe":null,"pet":null,"list":[],"_Secret":"x"})");

    auto cat = std::make_unique<Cat>();
    cat->name = "Muri";
    diary.pet = std::move(cat);
    diary.list = {1, std::nullopt};
    const std::string text = JsonHelper::SerializeToString(diary);
    CHECK(text == R"({"number":0,"pet":{"$type":"Cat","name":"Muri","lives":9},"list":[1,null],"_Secret":"x"})");
    CHECK(JsonHelper::ToJson(diary) == R"({"number":0,"pet":{"name":"Muri","lives":9},"list":[1,null],"_Secret":"x"})");

    const Diary read = JsonHelper::Deserialize<Diary>(text);
    CHECK(dynamic_cast<const Cat*>(read.pet.get()));
    CHECK(read.Secret() == "x");
    CHECK(JsonHelper::SerializeToString(read) == text);
    Diary fromTree;
    ReadJson(JsonValue::Parse(text), fromTree);
    CHECK(JsonHelper::SerializeToString(fromTree) == text);
    // "$type" may follow other members.
    CHECK(dynamic_cast<Cat*>(JsonHelper::Deserialize<Diary>(R"({"pet":{"name":"Muri","$type":"Cat"}})").pet.get()));

    // Only types listed by JSON_TYPES can be created. Without such a list, "$type" is an unknown member like any other.
    CHECK_THROWS_AS(JsonHelper::Deserialize<Diary>(R"({"pet":{"$type":"Dog","name":"Rex"}})"), JsonError);
    CHECK(JsonHelper::Deserialize<Everything>(R"({"$type":"Anything","small":4})").small == 4);
}

TEST_CASE("Valid JSON is read however it is written, and invalid JSON is rejected") {
    struct {
        const char* text;
        int number;
        std::optional<int> maybe;
    } good[] = {
        {R"({})", 3, {}},
        {" {\n\t\"number\" : 5 } ", 5, {}},
        {"\xEF\xBB\xBF{\"number\":5}", 5, {}},
        {R"({"maybe":4,"number":5})", 5, 4},                       // members in any order
        {R"({"other":{"a":[1,"]"]},"number":5,"x":null})", 5, {}}, // unknown members
        {R"({"number":null,"maybe":null})", 3, {}},                // a null reads like an absent member
        {R"({"number":2.0,"maybe":1e1})", 2, 10},
        {R"({"n\u0075mber":5})", 5, {}},
        {R"({"number":-0})", 0, {}},
    };
    for (auto& [text, number, maybe] : good) {
        CAPTURE(text);
        Diary diary;
        diary.number = 3;
        ReadJsonText(text, diary);
        CHECK(diary.number == number);
        CHECK(diary.maybe == maybe);
        Diary fromTree;
        fromTree.number = 3;
        ReadJson(JsonValue::Parse(text), fromTree);
        CHECK(fromTree.number == number);
        CHECK(fromTree.maybe == maybe);
    }

    const std::string deep(100'000, '['), deepObjects = R"({"other":)" + deep;
    const char* bad[] = {"",
                         "{",
                         "[]",
                         "null x",
                         R"({"number":5,})",
                         R"({"number" 5})",
                         R"({number:5})",
                         R"({"number":5}})",
                         R"({"number":2147483648})",
                         R"({"number":1.5})",
                         R"({"number":1e30})",
                         R"({"number":"5"})",
                         R"({"number":05})",
                         R"({"number":tru})",
                         R"({"number":})",
                         R"({"x":"a)",
                         R"({"x":"\)",
                         R"({"x":"\u12)",
                         R"({"x":"\q"})",
                         "{\"x\":\"\n\"}",
                         R"({"x":nul})",
                         R"({"x":[1,]})",
                         R"({"list":{}})",
                         R"({"_Secret":5})",
                         deep.c_str(),
                         deepObjects.c_str()};
    for (const char* text : bad) {
        CAPTURE(std::string_view(text).substr(0, 60));
        CHECK_THROWS_AS(JsonHelper::Deserialize<Diary>(text), JsonError);
        Diary fromTree;
        CHECK_THROWS_AS(ReadJson(JsonValue::Parse(text), fromTree), JsonError);
    }
}

TEST_CASE("A JSON error says what is wrong, and where") {
    const std::pair<const char*, const char*> cases[] = {
        {"{\n  \"seed\": x }", "2:11: a value was expected"},
        {R"({"seed":"5"})", "1:9: a number was expected, not a text"},
        {R"({"seed": -1})", "1:10: a number doesn't fit here"},
        {R"({"seed":1e30})", "1:9: a number doesn't fit here"},
        {R"({"seed":1.5})", "1:9: a whole number was expected"},
        {R"({"mood":"happy"})", "1:9: \"happy\" is no Mood"},
        {R"({"byNumber":{"x":true}})", "1:18: a whole number was expected as the name"},
        {R"({"pair":[1]})", "1:9: 2 values were expected, not 1"},
        {R"({"pair":[1,2,3]})", "1:9: 2 values were expected, not 3"},
        {R"({"pairs":{"1":2}})", "1:10: Expected array when deserializing Dictionary."},
    };
    for (auto& [text, fault] : cases) {
        CAPTURE(text);
        CHECK_THROWS_WITH_AS(JsonHelper::Deserialize<Everything>(text), fault, JsonError);
        Everything fromTree;
        CHECK_THROWS_WITH_AS(ReadJson(JsonValue::Parse(text), fromTree), fault, JsonError);
    }
}

TEST_CASE("Enums, numbers and texts keep their values in JSON") {
    auto moodOf = [](const char* value) { return JsonHelper::Deserialize<Everything>(std::string("{\"mood\":") + value + "}").mood; };
    CHECK(moodOf("5") == Mood::angry);
    CHECK(moodOf("\"auto\"") == Mood::automatic);
    CHECK(static_cast<int>(moodOf("77")) == 77); // a number without a name is kept
    CHECK_THROWS_AS(moodOf("\"happy\""), JsonError);

    struct {
        double value;
        const char* text;
    } numbers[] = {{0, "0.0"},
                   {-3, "-3.0"},
                   {0.1, "0.1"},
                   {1e300, "1e+300"},
                   {1.0 / 3, "0.3333333333333333"},
                   {std::numeric_limits<double>::infinity(), "null"},
                   {std::numeric_limits<double>::quiet_NaN(), "null"}};
    for (auto& [value, text] : numbers) CHECK(WriteJsonText(value, JsonProfile::plain) == text);
    CHECK(WriteJsonText(0.1f, JsonProfile::plain) == "0.1");
    CHECK(WriteJsonText(Decimal(5), JsonProfile::plain) == "5.0");

    struct {
        std::string value, text;
    } texts[] = {{"Пётр \"Котя\"\\\n", R"("Пётр \"Котя\"\\\n")"},
                 {std::string("\0\x1f", 2), R"("\u0000\u001f")"},
                 {"a\xFF"
                  "b\xD0",
                  "\"a\uFFFDb\uFFFD\""}}; // a broken byte can't prevent a save
    for (auto& [value, text] : texts) CHECK(WriteJsonText(value, JsonProfile::plain) == text);
    auto textOf = [](const char* json) { return JsonHelper::Deserialize<std::string>(json); };
    CHECK(textOf(R"("\u041f\ud83d\ude00\/\t")") == "П😀/\t");
    CHECK(textOf(R"("\ud83dx")") == "\uFFFDx");
    CHECK(textOf("\"a\xFF\"") == "a\uFFFD");
    CHECK(JsonHelper::Deserialize<Everything>("{\"raw\":[ \"a\xFF\" ]}").raw.text == "[\"a\uFFFD\"]");
}

TEST_CASE("A later entry replaces an earlier one with the same key") {
    const auto read = JsonHelper::Deserialize<Everything>(
        R"({"pairs":[{"Key":1,"Value":1},7,{"Value":3,"Key":1},{"Value":4}],"map":{"a":1,"b":2,"a":3}})");
    CHECK(read.pairs == PairMap<int, float>{{1, 3}, {0, 4}});
    CHECK(read.map == OrderedMap<std::string, int>{{"a", 3}, {"b", 2}});
}

// The largest record and enum that must be supported.
#define TEN(x) x##0, x##1, x##2, x##3, x##4, x##5, x##6, x##7, x##8, x##9
struct Wide {
    int TEN(a), TEN(b), TEN(c), TEN(d), TEN(e), TEN(f), TEN(g);
    FIELDS(TEN(a), TEN(b), TEN(c), TEN(d), TEN(e), TEN(f), TEN(g))
};
// clang-format off
enum class Many {
    TEN(a), TEN(b), TEN(c), TEN(d), TEN(e), TEN(f), TEN(g), TEN(h), TEN(i), TEN(j), TEN(k), TEN(l), TEN(m), TEN(n), TEN(o), TEN(p),
    TEN(q), TEN(r), TEN(s), TEN(t), TEN(u)
};
// clang-format on
ENUM_NAMES(Many, TEN(a), TEN(b), TEN(c), TEN(d), TEN(e), TEN(f), TEN(g), TEN(h), TEN(i), TEN(j), TEN(k), TEN(l), TEN(m), TEN(n), TEN(o),
           TEN(p), TEN(q), TEN(r), TEN(s), TEN(t), TEN(u))

TEST_CASE("A record can have 70 fields, and an enum 210 names") {
    int count = 0;
    Wide wide{};
    Wide::EachField(wide, [&](FieldKey, int&) { ++count; });
    CHECK(count == 70);
    CHECK(EnumValue<Many>("u9") == Many::u9);
    CHECK(EnumValues<Many>().size() == 210);
}
