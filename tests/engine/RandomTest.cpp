#include <doctest/doctest.h>
#include "engine/SplitMix.h"

TEST_CASE("The same seed gives the same numbers on every machine") {
    SplitMix random(12345), whole(12345);
    CHECK(random.NextDouble() == 0.1330796686614273);
    CHECK(random.NextDouble() == 0.20481663336165912);
    CHECK(whole.NextInt(0, 100) == 13);
    CHECK(whole.NextInt(0, 100) == 20);
}
