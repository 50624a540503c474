#pragma once
#include <cstdint>

// A small general-purpose random generator: the same seed gives the same numbers on every machine. The board's random
// choices come from HashRandom instead.
class SplitMix {
public:
    explicit SplitMix(uint32_t seed = 0) : state(seed) {}

    double NextDouble() { return static_cast<double>(Next() >> 11) * 0x1p-53; } // [0, 1)
    int NextInt(int min, int max) {                                             // [min, max)
        double span = static_cast<double>(max) - min;
        return static_cast<int>(min + static_cast<int64_t>(NextDouble() * span));
    }

private:
    uint64_t Next() {
        uint64_t z = state += 0x9E3779B97F4A7C15;
        z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
        z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
        return z ^ (z >> 31);
    }
    uint64_t state;
};
