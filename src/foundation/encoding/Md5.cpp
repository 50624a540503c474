#include "foundation/encoding/Md5.h"
#include <array>
#include <bit>
#include <cmath>
#include <cstdint>
#include <fmt/format.h>

static constexpr int turns[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

// floor(2^32 × |sin(i + 1)|)
static const std::array<uint32_t, 64> sines = [] {
    std::array<uint32_t, 64> table;
    for (int i = 0; i < 64; ++i) table[i] = static_cast<uint32_t>(std::floor(std::abs(std::sin(i + 1.0)) * 0x1p32));
    return table;
}();

static void AddBlock(uint32_t (&state)[4], const unsigned char* block) {
    uint32_t words[16];
    for (int i = 0; i < 16; ++i)
        words[i] = block[4 * i] | block[4 * i + 1] << 8 | block[4 * i + 2] << 16 | static_cast<uint32_t>(block[4 * i + 3]) << 24;
    auto [a, b, c, d] = state;
    for (int i = 0; i < 64; ++i) {
        const int round = i / 16;
        const uint32_t mixed = round == 0 ? (b & c) | (~b & d) : round == 1 ? (d & b) | (~d & c) : round == 2 ? b ^ c ^ d : c ^ (b | ~d);
        const int word = (round == 0 ? i : round == 1 ? 5 * i + 1 : round == 2 ? 3 * i + 5 : 7 * i) % 16;
        const uint32_t turned = std::rotl(a + mixed + sines[i] + words[word], turns[round][i % 4]);
        a = d;
        d = c;
        c = b;
        b += turned;
    }
    state[0] += a;
    state[1] += b;
    state[2] += c;
    state[3] += d;
}

std::string Md5(std::string_view bytes) {
    std::string padded(bytes);
    padded += '\x80';
    padded.resize((padded.size() + 8 + 63) / 64 * 64 - 8);
    for (int i = 0; i < 8; ++i) padded += static_cast<char>(static_cast<uint64_t>(bytes.size()) * 8 >> (8 * i));
    uint32_t state[4] = {0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};
    for (size_t i = 0; i < padded.size(); i += 64) AddBlock(state, reinterpret_cast<const unsigned char*>(padded.data()) + i);
    std::string digest;
    for (uint32_t part : state)
        for (int i = 0; i < 4; ++i) digest += fmt::format("{:02x}", part >> (8 * i) & 0xFF);
    return digest;
}
