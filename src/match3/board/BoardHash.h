#pragma once
#include <cstdint>
#include <string_view>
#include <type_traits>

// A hash of everything that decides how a game continues. It doesn't depend on addresses, real time or what is only drawn.
class BoardHash {
public:
    template<class T> requires(std::is_integral_v<T> || std::is_enum_v<T>) void Add(T value) {
        auto bits = static_cast<uint64_t>(static_cast<int64_t>(value));
        for (int i = 0; i < 8; ++i, bits >>= 8) Mix(static_cast<unsigned char>(bits));
    }
    void Add(std::string_view text) {
        for (char c : text) Mix(static_cast<unsigned char>(c));
        Add(text.size());
    }
    uint64_t Value() const { return value; }

private:
    void Mix(unsigned char byte) { value = (value ^ byte) * 1099511628211u; }
    uint64_t value = 14695981039346656037u;
};
