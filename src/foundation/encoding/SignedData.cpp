#include "foundation/encoding/SignedData.h"
#include <bit>
#include <fmt/format.h>
#include "BuildConstants.h"

// MurmurHash3, the 32-bit variant.
uint32_t ProgressSignature::Hash1(std::string_view bytes, uint32_t seed) {
    auto byte = [&](size_t i) { return static_cast<uint32_t>(static_cast<unsigned char>(bytes[i])); };
    auto mixed = [](uint32_t block) { return std::rotl(block * 0xCC9E2D51, 15) * 0x1B873593; };
    uint32_t hash = seed;
    size_t i = 0;
    for (; i + 4 <= bytes.size(); i += 4) {
        hash ^= mixed(byte(i) | byte(i + 1) << 8 | byte(i + 2) << 16 | byte(i + 3) << 24);
        hash = std::rotl(hash, 13) * 5 + 0xE6546B64;
    }
    uint32_t tail = 0;
    for (size_t j = bytes.size(); j > i; --j) tail = tail << 8 | byte(j - 1);
    hash ^= mixed(tail);
    hash ^= static_cast<uint32_t>(bytes.size());
    hash = (hash ^ hash >> 16) * 0x85EBCA6B;
    hash = (hash ^ hash >> 13) * 0xC2B2AE35;
    return hash ^ hash >> 16;
}

std::string ProgressSignature::Hash2(uint32_t hash1, uint32_t multiplier) {
    uint32_t x = hash1;
    auto fold = [&] { x ^= static_cast<uint32_t>(static_cast<int32_t>(x) >> 16); }; // the shift copies the sign bit
    fold();
    x *= multiplier;
    fold();
    x *= multiplier;
    fold();
    return fmt::format("{:08x}{:08x}", hash1, x);
}

std::string ProgressSignature::Sign(std::string_view data) {
    return "1" + Hash2(Hash1(data, BuildConstants::signatureSeed), BuildConstants::signatureMultiplier);
}
