#pragma once
#include "engine/Device.h"
#include "engine/GlobalRandom.h"

// A day in September 2022, with the same luck each time: so games and pictures come out the same.
inline void BeginSameDay(int minutes = 0) {
    Device::SetUtcTicks(638'000'000'000'000'000 + minutes * 60 * Device::ticksPerSecond);
    SeedGlobalRandom(1);
}
