#include "foundation/Guid.h"
#include <random>
#include <fmt/format.h>

std::string NewGuid() {
    static std::random_device dice;
    const uint32_t a = dice(), b = dice(), c = dice(), d = dice();
    return fmt::format("{:08x}-{:04x}-4{:03x}-{:04x}-{:04x}{:08x}", a, b >> 16, b & 0xFFF, (c >> 16 & 0x3FFF) | 0x8000, c & 0xFFFF, d);
}
