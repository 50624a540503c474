#pragma once
#include "engine/SplitMix.h"

// The source for everything that may differ from one run to the next: scattered icons, the choice of a hint picture.
// Seeded from the clock at start-up; tests and pictures set a seed of their own. Never for the board.
SplitMix& GlobalRandom();
void SeedGlobalRandom(uint32_t seed);
