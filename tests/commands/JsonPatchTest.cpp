#include "commands/core/JsonPatch.h"
#include <fstream>
#include <doctest/doctest.h>
#include "commands/core/PlayerDiff.h"
#include "engine/SplitMix.h"
#include "engine/json/JsonRead.h"

TEST_CASE("JSON patches pass the public test cases of RFC 6902") {
    int count = 0;
    for (const char* file : {"tests.json", "spec_tests.json"}) {
        std::ifstream stream(std::string(SOURCE_DIR "/tests/commands/json-patch/") + file);
        JsonValue cases = JsonValue::Parse(std::string{std::istreambuf_iterator<char>(stream), {}}, file);
        for (const JsonValue& row : cases.Items()) {
            if (row["disabled"].IsBool() && row["disabled"].Bool()) continue;
            std::string text = row.Place() + row.ToText();
            CAPTURE(text);
            JsonValue json = row["doc"];
            ++count;
            if (row.Find("error")) {
                CHECK_THROWS_AS(JsonPatch::Apply(json, row["patch"]), JsonError);
                CHECK(json == row["doc"]);
            } else {
                JsonPatch::Apply(json, row["patch"]);
                CHECK(json == (row.Find("expected") ? row["expected"] : row["doc"]));
            }
        }
    }
    CHECK(count == 91);
}

// Fills any record with random values.
class RandomRecord {
public:
    explicit RandomRecord(uint32_t seed) : random(seed) {}

    template<class T> void Fill(T& value) {
        static constexpr const char* texts[] = {"", "a", "~/~1", "\"quoted\"\n", "Bērziņš", "material1"};
        if constexpr (HasFields<T>) {
            T::EachField(value, [this](const FieldKey&, auto& member) { this->Fill(member); });
        } else if constexpr (std::is_same_v<T, std::string>) {
            value = texts[Pick(std::size(texts))];
        } else if constexpr (std::is_same_v<T, JsonValue>) {
            value = JsonValue::Object({{"id", Pick(3)}, {"none", JsonValue()}, {texts[Pick(3)], JsonValue::Array({1.5, "x"})}});
        } else if constexpr (std::is_same_v<T, JsonRaw>) {
            value.text = "[1]";
        } else if constexpr (std::is_same_v<T, Decimal>) {
            value = Decimal::Parse(Pick(2) ? "4.99" : "5");
        } else if constexpr (JsonOptional<T>) {
            value.reset();
            if (Pick(3)) Fill(value.emplace());
        } else if constexpr (JsonMap<T>) {
            value.clear();
            for (int i = Pick(4); i > 0; --i) Fill(value[Pick(5)]);
        } else if constexpr (requires { value.resize(1); }) {
            value.resize(static_cast<size_t>(Pick(4)));
            for (auto& item : value) Fill(item);
        } else {
            value = (T)Pick(3);
        }
    }

private:
    int Pick(size_t count) { return random.NextInt(0, static_cast<int>(count)); }
    SplitMix random;
};

TEST_CASE("The diff of any two states, applied to the first one, results in the second") {
    PlayerDto before;
    for (uint32_t seed = 0; seed < 300; ++seed) {
        CAPTURE(seed);
        PlayerDto after;
        RandomRecord(seed).Fill(after);
        after.patchInfo.reset();
        JsonValue json = WriteJsonTree(before, JsonProfile::withNulls);
        std::string operations = DiffPlayers(before, after);
        CHECK_FALSE(operations.empty());
        JsonPatch::Apply(json, JsonValue::Parse(operations));
        CHECK(JsonPatch::Differences(json, WriteJsonTree(after, JsonProfile::withNulls)) == std::vector<std::string>());
        CHECK(DiffPlayers(after, after).empty());
        before = std::move(after);
    }
}
