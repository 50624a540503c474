#pragma once
#include <ranges>
#include <string>
#include <string_view>

// Stores a list of small numbers (0 to 61) as a text with one character for each: 0–9, a–z, A–Z.
namespace IntArrayAsString {

constexpr int maxValue = 61;

class Builder {
public:
    void Add(int value); // throws OutOfRangeError
    const std::string& ToString() const { return sb; }

private:
    std::string sb;
};
inline Builder NewBuilder() { return {}; }

int ValueOf(char character); // throws Error if the character isn't one of 0–9, a–z, A–Z
// The numbers as a range; the text must outlive it.
inline auto ParserFor(std::string_view value) { return value | std::views::transform(ValueOf); }

}
