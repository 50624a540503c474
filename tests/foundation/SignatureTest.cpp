#include "foundation/encoding/Signature.h"
#include <doctest/doctest.h>

TEST_CASE("A server that has the key can check who wrote a message") {
    const std::string key = BytesOfHex("000102030405060708090a0b0c0d0e0f101112131415161718191a1b1c1d1e1f");
    CHECK(Sign(key, R"({"gameplayMarkerData":{"marker":"startGame","markerId":"00000000-0000-0000-0000-000000000001","playerId":"u1"}})") ==
          "HlNUwVBuRU5Kc+22ie2tMTdB/I+esEtHeMTMKB6cMlI=");
    CHECK(Sign(std::string(131, '\xaa'), "Test Using Larger Than Block-Size Key - Hash Key First") ==
          "YOQxWR7gtn8Niiaqy/W3f44LxiE3KMUUBUYEDw7jf1Q=");
    CHECK(BytesOfHex("zz") == "");
}
