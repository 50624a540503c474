#include "foundation/Decimal.h"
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
static constexpr __int128 limit = Power10(37);      // below it, there is room for one more digit

bool Decimal::TryParse(std::string_view text, Decimal& value) {
    const char *at = text.data(), *end = at + text.size();
    const bool negative = at < end && *at == '-';
    if (at < end && (*at == '-' || *at == '+')) ++at;
    Decimal read;
    int exponent = 0;                               // power of ten of the last digit kept
    bool any = false, afterPoint = false;
    for (; at < end && (*at == '.' || (*at >= '0' && *at <= '9')); ++at) {
        if (*at == '.') {
            if (afterPoint) return false;
            afterPoint = true;
            continue;
        }
        any = true;
        if (read.digits >= limit) {                 // the decimal places dropped here are too small for any price
            if (!afterPoint) return false;
            continue;
        }
        read.digits = read.digits * 10 + (*at - '0');
        if (afterPoint) --exponent;
    }
    if (!any) return false;
    if (at < end && (*at == 'e' || *at == 'E')) {
        if (++at < end && *at == '+') ++at;
        int written = 0;
        auto [next, error] = std::from_chars(at, end, written);
        if (error != std::errc() || std::abs(written) > 1000) return false;
        at = next;
        exponent += written;
    }
    if (at != end) return false;
    for (; exponent > 0 && read.digits != 0; --exponent) {
        if (read.digits >= limit) return false;
        read.digits *= 10;
    }
    for (; exponent < -maxScale; ++exponent) read.digits /= 10;
    read.scale = std::max(0, -exponent);
    if (negative) read.digits = -read.digits;
    value = read;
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
