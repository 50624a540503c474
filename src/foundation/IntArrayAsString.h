#pragma once
#include <ranges>
#include <string>
#include <string_view>

// A list of small numbers (0 to 61) as a text of as many characters: 0–9, a–z, A–Z.
namespace IntArrayAsString {

constexpr int maxValue = 61;

class Builder {
public:
    void Add(int value);                                // throws OutOfRangeError
    const std::string& ToString() const { return sb; }

private:
    std::string sb;
};
inline Builder NewBuilder() { return {}; }

int ValueOf(char character);                            // throws Error for what is none of them
// The numbers one after the other; the text must outlive the walk.
inline auto ParserFor(std::string_view value) { return value | std::views::transform(ValueOf); }

}
