#include "foundation/Random.h"
#include <numeric>
#include <doctest/doctest.h>
#include "engine/EngineLog.h"

TEST_CASE("The board's random numbers are the same on every machine") {
    struct {
        uint32_t seed;
        double draws[4];
    } cases[] = {
        {0, {0, 0, 0, 0}},
        {1, {0.28826929705410015, 0.9327097877237736, 0.34712277151344406, 0.13789986798956522}},
        {12345, {0.15232360436402345, 0.8414337306379884, 0.30912236899815554, 0.21730513014302244}},
    };
    for (auto& [seed, draws] : cases) {
        HashRandom random(seed);
        for (double expected : draws) CHECK(random.NextDouble() == expected);
        CHECK(random.GetCycle() == 4);
        random.Reset();
        CHECK(random.GetCycle() == 0);
        CHECK(random.NextDouble() == draws[0]);
    }

    HashRandom random(12345);
    std::vector<int> list(10);
    std::iota(list.begin(), list.end(), 0);
    RandomUtils::Shuffle(list, random);
    CHECK(list == std::vector{8, 0, 4, 6, 3, 5, 9, 2, 7, 1});
    CHECK(random.GetCycle() == 9);

    random.SetSeed(1);
    OrderedMap<int, float> weights{{1, 0.5f}, {2, 0.3f}, {3, 0.2f}};
    for (int expected : {1, 3, 1, 1, 1, 3, 3, 3, 1, 2}) CHECK(RandomUtils::GetRandomWithWeight(random, weights) == expected);

    DotNetRandom other(0);
    CHECK(other.NextDouble() == 0.8833108082136426);
    CHECK(other.NextDouble() == 0.43152799704850997);
}

// A random source that always returns one chosen number.
struct FixedRandom final : IRandom {
    explicit FixedRandom(double draw) : draw(draw) {}
    uint32_t GetSeed() const override { return 0; }
    void SetSeed(uint32_t) override {}
    uint32_t GetCycle() const override { return cycle; }
    void Reset() override {}
    double NextDouble() override { return ++cycle, draw; }
    int NextRange(int min, int max) override { return static_cast<int>(min + NextDouble() * (max - min)); }
    double draw;
    uint32_t cycle = 0;
};

TEST_CASE("A draw of exactly 1 stays inside the list") {
    constexpr uint32_t drawsOne = 3075230963;
    HashRandom random(drawsOne);
    CHECK(random.NextRange(0, 10) == 10);

    std::vector<int> list{1, 2, 3};
    random.Reset();
    CHECK(RandomUtils::GetRandomElementFromList(random, list) == 3);
    random.Reset();
    RandomUtils::Shuffle(list, random);
    CHECK(random.GetCycle() == 2);
    CHECK(list[2] == 3);

    std::vector<int> empty;
    CHECK_THROWS_AS(RandomUtils::GetRandomElementFromList(random, empty), OutOfRangeError);
}

TEST_CASE("Random ranges, chances and weights are correct at their limits") {
    HashRandom random(7);
    CHECK(random.NextRange(5, 5) == 5);
    CHECK(random.GetCycle() == 1);
    HashRandom low(16); // negative numbers are rounded towards zero, too
    for (int i = 0; i < 1000; ++i) {
        const double drawn = HashRandom(low).NextDouble();
        CHECK(low.NextRange(-5, 5) == static_cast<int>(-5 + drawn * 10));
    }

    FixedRandom one(1), half(0.5), none(0);
    CHECK_FALSE(RandomUtils::GetBoolRandom(one, 1));
    CHECK_FALSE(RandomUtils::GetBoolRandom(none, 0));
    OrderedMap<char, float> onEdge{{'a', 1}, {'b', 0}, {'c', 1}};
    CHECK(RandomUtils::GetRandomWithWeight(half, onEdge) == 'a'); // a boundary belongs to the earlier entry
    CHECK_THROWS_WITH(RandomUtils::GetRandomWithWeight(half, OrderedMap<int, float>{}), "Can't get random with weight: 0 Pairs: ");
    CHECK(half.cycle == 2);

    EngineLog::SetPrinting(false);
    CHECK(RandomUtils::RandomFromRange(half, 3.0f, 1.0f) == 0);
    EngineLog::SetPrinting(true);
    CHECK(half.cycle == 2);
    CHECK(EngineLog::Last().back().text == "Random From Range: invalid arguments: min > max! Max: 1 Min: 3");
    CHECK(RandomUtils::RandomFromRange(half, 1, 4) == 2);

    CHECK_THROWS_WITH(IntRange(2, 1), "Invalid range (2,1)");
    CHECK_THROWS_WITH(IntRange::FromArray({1, 2, 3}), "Unable to make IntRange from array, invalid length: 3");
    CHECK(IntRange(1, 4).ToString() == "[1..4]");
    CHECK(IntRange(1, 4).ToString("-") == "1-4");
    CHECK(IntRange(4, 4).ToString("-") == "4");
}
