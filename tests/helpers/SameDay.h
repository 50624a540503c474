#pragma once
#include "engine/Device.h"
#include "engine/GlobalRandom.h"

// A day in September 2022 with the same random numbers each time, so that games and pictures are always the same.
inline constexpr int64_t sameDayTicks = 638'000'000'000'000'000;
inline void BeginSameDay() {
    Device::SetUtcTicks(sameDayTicks);
    SeedGlobalRandom(1);
}
