#pragma once
#include <cmath>
#include <cstdint>
#include <string>
#include <vector>
#include "engine/Errors.h"
#include "engine/GlobalRandom.h"
#include "engine/Math.h"
#include "engine/SplitMix.h"
#include "engine/json/OrderedMap.h"

// Seeded random numbers. Every random choice of the board comes from one HashRandom, so that a level can be replayed from its seed. How
// many numbers an operation draws, and in which order, is part of the rules: changing the draws changes levels.

class IRandom {
public:
    virtual ~IRandom() = default;
    virtual uint32_t GetSeed() const = 0;
    virtual void SetSeed(uint32_t seed) = 0; // restarts the sequence
    virtual uint32_t GetCycle() const = 0;   // number of random numbers drawn since the seed was set
    virtual void Reset() = 0;
    virtual double NextDouble() = 0;
    virtual int NextRange(int min, int max) = 0;
};

// The board's generator: each draw hashes the previous state. Draws are in [0, 1], so NextRange can return max.
class HashRandom final : public IRandom {
public:
    explicit HashRandom(uint32_t seed) : seed(seed), next(seed) {}
    uint32_t GetSeed() const override { return seed; }
    void SetSeed(uint32_t value) override { seed = value, Reset(); }
    uint32_t GetCycle() const override { return cycle; }
    void Reset() override { cycle = 0, next = seed; }
    double NextDouble() override;
    int NextRange(int min, int max) override;
    uint32_t State() const { return next; }

    static uint32_t Hash(uint32_t value);

private:
    uint32_t cycle = 0, seed, next;
};

// For choices that must be repeatable, but must not affect the board's sequence. NextRange never returns max.
class DotNetRandom final : public IRandom {
public:
    explicit DotNetRandom(uint32_t seed) : seed(seed), generator(seed) {}
    uint32_t GetSeed() const override { return seed; }
    void SetSeed(uint32_t value) override { seed = value, generator = SplitMix(value); }
    uint32_t GetCycle() const override { return cycle; }
    void Reset() override { cycle = 0, generator = SplitMix(seed); }
    double NextDouble() override { return ++cycle, generator.NextDouble(); }
    int NextRange(int min, int max) override { return ++cycle, generator.NextInt(min, max); }

private:
    uint32_t seed, cycle = 0;
    SplitMix generator;
};

// A range that includes both ends.
struct IntRange {
    int min, max;
    IntRange(int min, int max); // throws ArgumentError when max < min
    bool Contains(int value) const { return min <= value && value <= max; }
    int RandomSelect(SplitMix& random) const { return random.NextInt(min, max + 1); }
    std::string ToString() const;                             // [1..4]
    std::string ToString(const std::string& delimiter) const; // 1-4, or 4 if both ends are equal
    std::vector<int> ToArray() const { return {min, max}; }
    static IntRange FromArray(const std::vector<int>& ends);
    friend bool operator==(const IntRange&, const IntRange&) = default;
};

namespace RandomUtils {

bool GetBoolRandom(IRandom& random, float chance);            // draws 1 number
float RandomFromRange(IRandom& random, float min, float max); // 1 draw; if min > max, logs an error and returns 0 without a draw
int RandomFromRange(IRandom& random, int min, int max);
Vec2 GetPointInCircle(SplitMix& random, double radius);

// Returns an index. The weights form intervals, one after the other, from 0 to their sum; the first that contains the draw is chosen.
size_t PickByWeight(IRandom& random, const std::vector<float>& weights); // draws 1 number

// Draws 1 number. A draw of exactly 1 selects the last element.
template<class List> auto& GetRandomElementFromList(IRandom& random, List& list) {
    int count = static_cast<int>(std::size(list));
    int index = std::min(random.NextRange(0, count), count - 1);
    if (index < 0) throw OutOfRangeError("No element to choose from an empty list");
    return list[index];
}

// Draws 1 number. The result depends on the order of the map.
template<class K> const K& GetRandomWithWeight(IRandom& random, const OrderedMap<K, float>& pairs) {
    std::vector<float> weights;
    weights.reserve(pairs.size());
    for (auto& [key, weight] : pairs) weights.push_back(weight);
    return (pairs.begin() + static_cast<std::ptrdiff_t>(PickByWeight(random, weights)))->first;
}

// Shuffles from the back, with n − 1 draws. A draw of exactly 1 picks the last position.
template<class List> void Shuffle(List& list, IRandom& random) {
    for (int n = static_cast<int>(std::size(list)); n >= 2; --n) {
        int k = std::min(random.NextRange(0, n), n - 1);
        std::swap(list[k], list[n - 1]);
    }
}

// Shuffles from the front, with random numbers that a replay doesn't repeat. Never use it for the board.
template<class List> void Shuffle(List& list) {
    const int count = static_cast<int>(std::size(list));
    for (int i = 0; i + 1 < count; ++i) std::swap(list[i], list[GlobalRandom().NextInt(i, count)]);
}

}
