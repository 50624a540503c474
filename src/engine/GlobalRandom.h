#pragma once
#include "engine/SplitMix.h"

// Random numbers for everything that may differ from one run to the next, such as scattered icons or which hint picture is shown.
// Seeded from the clock at start-up; tests and screenshots set their own seed. Never use it for the board.
SplitMix& GlobalRandom();
void SeedGlobalRandom(uint32_t seed);
