#include "engine/GlobalRandom.h"

static SplitMix source;

SplitMix& GlobalRandom() { return source; }
void SeedGlobalRandom(uint32_t seed) { source = SplitMix(seed); }
