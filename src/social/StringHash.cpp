#include "social/StringHash.h"
#include <string>

// The hash works on UTF-16 units. Bytes that aren't valid UTF-8 are used as they are.
static std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    for (size_t i = 0; i < text.size();) {
        const auto first = static_cast<unsigned char>(text[i]);
        const size_t length = first < 0xC2 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : first < 0xF5 ? 4 : 1;
        uint32_t letter = length == 1 ? first : first & (0x7F >> length);
        size_t next = i + 1;
        for (; next < i + length && next < text.size() && (text[next] & 0xC0) == 0x80; ++next) letter = letter << 6 | (text[next] & 0x3F);
        if (next != i + length) {
            letter = first;
            next = i + 1;
        }
        i = next;
        if (letter > 0xFFFF) {
            units += static_cast<char16_t>(0xD7C0 + (letter >> 10));
            letter = 0xDC00 | (letter & 0x3FF);
        }
        units += static_cast<char16_t>(letter);
    }
    return units;
}

int32_t StringHash(std::string_view text) {
    uint32_t halves[] = {5381, 5381}; // the hashes of the units at even and at odd places
    int at = 0;
    for (const char16_t unit : ToUtf16(text)) {
        if (unit == 0) break;
        halves[at] = halves[at] * 33 ^ unit;
        at = 1 - at;
    }
    return static_cast<int32_t>(halves[0] + halves[1] * 1566083941u);
}
