#include "foundation/Random.h"
#include <numbers>
#include <fmt/format.h>
#include "engine/EngineLog.h"

uint32_t HashRandom::Hash(uint32_t value) {
    uint32_t a = 0;
    for (int round = 0; round < 4; ++round) {
        a += value;
        a += a << 10;
        a ^= a >> 6;
    }
    a += a << 3;
    a ^= a >> 11;
    return a + (a << 15);
}

double HashRandom::NextDouble() {
    next = Hash(next);
    ++cycle;
    return next / 4294967295.0;
}

int HashRandom::NextRange(int min, int max) {
    double span = static_cast<int32_t>(static_cast<uint32_t>(max) - static_cast<uint32_t>(min));
    double part = NextDouble() * span;
    return static_cast<int>(min + part);
}

IntRange::IntRange(int min, int max) : min(min), max(max) {
    if (max < min) throw ArgumentError(fmt::format("Invalid range ({},{})", min, max));
}
std::string IntRange::ToString() const { return fmt::format("[{}..{}]", min, max); }
std::string IntRange::ToString(const std::string& delimiter) const {
    return min == max ? std::to_string(min) : fmt::format("{}{}{}", min, delimiter, max);
}
IntRange IntRange::FromArray(const std::vector<int>& ends) {
    if (ends.size() != 2) throw ArgumentError(fmt::format("Unable to make IntRange from array, invalid length: {}", ends.size()));
    return {ends[0], ends[1]};
}

namespace RandomUtils {

bool GetBoolRandom(IRandom& random, float chance) { return random.NextDouble() < chance; }

float RandomFromRange(IRandom& random, float min, float max) {
    if (min > max) {
        EngineLog::Write(LogLevel::error, "", fmt::format("Random From Range: invalid arguments: min > max! Max: {} Min: {}", max, min));
        return 0;
    }
    float span = max - min;
    return static_cast<float>(min + random.NextDouble() * span);
}

int RandomFromRange(IRandom& random, int min, int max) {
    return static_cast<int>(std::floor(RandomFromRange(random, static_cast<float>(min), static_cast<float>(max))));
}

Vec2 GetPointInCircle(SplitMix& random, double radius) {
    double u = random.NextDouble(), v = random.NextDouble();
    double angle = (u + u) * std::numbers::pi, distance = std::sqrt(v) * radius;
    return {static_cast<float>(std::cos(angle) * distance), static_cast<float>(std::sin(angle) * distance)};
}

size_t PickByWeight(IRandom& random, const std::vector<float>& weights) {
    float total = 0;
    for (float weight : weights) total += weight;
    float drawn = total * static_cast<float>(random.NextDouble());
    std::string ranges;
    float from = 0;
    for (size_t i = 0; i < weights.size(); ++i) {
        float to = from + weights[i];
        if (from <= drawn && drawn <= to) return i;
        from = to;
    }
    from = 0;
    for (float weight : weights) {
        ranges += fmt::format("  [{}:{}]  ", from, from + weight);
        from += weight;
    }
    throw Error(fmt::format("Can't get random with weight: {} Pairs: {}", drawn, ranges));
}

}
