#pragma once
#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

// An exact decimal number, for prices: 4.99 stays 4.99. Up to 28 decimal places.
class Decimal {
public:
    constexpr Decimal() = default;
    constexpr Decimal(int64_t whole) : digits(whole) {}
    static Decimal Parse(std::string_view text); // "-4.99", "2.5e3"; throws ArgumentError
    static bool TryParse(std::string_view text, Decimal& value);

    std::string ToString() const;           // returns the number as it was written: "4.90"
    std::string ToString(int places) const; // with this many decimal places; halves are rounded away from zero
    double ToDouble() const;
    bool IsWhole() const { return scale == 0; }                                  // whether it was written without decimal places
    friend std::strong_ordering operator<=>(const Decimal& a, const Decimal& b); // 4.9 and 4.90 are equal
    friend bool operator==(const Decimal& a, const Decimal& b) { return (a <=> b) == 0; }

    static constexpr int maxScale = 28;

private:
    __int128 digits = 0; // the value × 10^scale
    int scale = 0;
};
