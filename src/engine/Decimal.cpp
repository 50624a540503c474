#include "engine/Decimal.h"
#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <fmt/format.h>
#include "engine/Errors.h"

static constexpr __int128 Power10(int exponent) {
    __int128 power = 1;
    while (exponent-- > 0) power *= 10;
    return power;
}
static constexpr __int128 limit = Power10(37); // a number below this limit has room for one more digit

// TakeDigits and TakeExponent each read one part of a number and remove it from the start of `text`. They return false if the
// part isn't valid. `exponent` is the power of ten of the last digit.

static bool TakeDigits(std::string_view& text, __int128& digits, int& exponent) {
    const std::string_view number = text.substr(0, text.find_first_not_of("0123456789."));
    text.remove_prefix(number.size());
    const size_t point = std::min(number.find('.'), number.size());
    const std::string_view whole = number.substr(0, point), places = number.substr(std::min(point + 1, number.size()));
    if ((whole.empty() && places.empty()) || places.contains('.')) return false;
    for (char digit : whole) {
        if (digits >= limit) return false;
        digits = digits * 10 + (digit - '0');
    }
    for (char digit : places) {
        if (digits >= limit) break; // the decimal places dropped here are too small for any price
        digits = digits * 10 + (digit - '0');
        --exponent;
    }
    return true;
}

static bool TakeExponent(std::string_view& text, int& exponent) {
    if (!text.starts_with('e') && !text.starts_with('E')) return true;
    text.remove_prefix(text.substr(1).starts_with('+') ? 2 : 1);
    int written = 0;
    const auto [next, error] = std::from_chars(text.data(), text.data() + text.size(), written);
    text.remove_prefix(next - text.data());
    exponent += written;
    return error == std::errc() && std::abs(written) <= 1000;
}

bool Decimal::TryParse(std::string_view text, Decimal& value) {
    const bool isNegative = text.starts_with('-');
    if (isNegative || text.starts_with('+')) text.remove_prefix(1);
    __int128 digits = 0;
    int exponent = 0;
    if (!TakeDigits(text, digits, exponent) || !TakeExponent(text, exponent) || !text.empty()) return false;
    for (; exponent > 0 && digits != 0; --exponent) {
        if (digits >= limit) return false;
        digits *= 10;
    }
    for (; exponent < -maxScale; ++exponent) digits /= 10;
    value.digits = isNegative ? -digits : digits;
    value.scale = std::max(0, -exponent);
    return true;
}

Decimal Decimal::Parse(std::string_view text) {
    Decimal value;
    if (!TryParse(text, value)) throw ArgumentError(fmt::format("\"{}\" isn't a decimal number", text));
    return value;
}

std::string Decimal::ToString() const {
    std::string text = fmt::format("{}", digits < 0 ? -digits : digits);
    if (scale > 0) {
        if (text.size() <= static_cast<size_t>(scale)) text.insert(0, scale + 1 - text.size(), '0');
        text.insert(text.size() - scale, ".");
    }
    return digits < 0 ? "-" + text : text;
}

std::string Decimal::ToString(int places) const {
    Decimal rounded = *this;
    if (scale > places) {
        const __int128 unit = Power10(scale - places);
        rounded.digits = (digits + (digits < 0 ? -unit : unit) / 2) / unit;
        rounded.scale = places;
    }
    std::string text = rounded.ToString();
    if (rounded.scale == 0 && places > 0) text += '.';
    return text.append(static_cast<size_t>(places - rounded.scale), '0');
}

double Decimal::ToDouble() const { return static_cast<double>(digits) / static_cast<double>(Power10(scale)); }

std::strong_ordering operator<=>(const Decimal& a, const Decimal& b) {
    const __int128 unitA = Power10(a.scale), unitB = Power10(b.scale);
    if (auto whole = a.digits / unitA <=> b.digits / unitB; whole != 0) return whole;
    return a.digits % unitA * Power10(Decimal::maxScale - a.scale) <=> b.digits % unitB * Power10(Decimal::maxScale - b.scale);
}
