#include "foundation/text/TextParser.h"
#include <algorithm>
#include <charconv>
#include <limits>
#include "engine/NumberText.h"

namespace TextParser {

std::string_view Trim(std::string_view text) {
    constexpr std::string_view blanks = " \t\n\v\f\r";
    const size_t first = text.find_first_not_of(blanks);
    return first == std::string_view::npos ? "" : text.substr(first, text.find_last_not_of(blanks) + 1 - first);
}

bool EqualIgnoringCase(std::string_view a, std::string_view b) {
    auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; };
    return std::ranges::equal(a, b, {}, lower, lower);
}

template<class T> static std::optional<T> Whole(std::string_view text) {
    text = Trim(text);
    if (text.starts_with('+')) {
        text.remove_prefix(1);
        if (text.starts_with('-')) return std::nullopt;
    }
    T value = 0;
    auto [next, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && next == text.data() + text.size() ? std::optional(value) : std::nullopt;
}
std::optional<int> Int(std::string_view text) { return Whole<int>(text); }
std::optional<int64_t> Long(std::string_view text) { return Whole<int64_t>(text); }

// Removes surrounding whitespace, a leading "+" and all commas. Returns an empty string if the text can't be a number.
static std::string Plain(std::string_view text) {
    text = Trim(text);
    std::string plain;
    bool digits = false, point = false;
    size_t i = 0;
    if (!text.empty() && (text[0] == '-' || text[0] == '+')) {
        if (text[0] == '-') plain += '-';
        ++i;
    }
    for (; i < text.size() && text[i] != 'e' && text[i] != 'E'; ++i) {
        const char c = text[i];
        if (c >= '0' && c <= '9') {
            digits = true;
            plain += c;
        } else if (c == '.' && !point) {
            point = true;
            plain += c;
        } else if (c != ',' || !digits || point) return "";
    }
    if (!digits) return "";
    if (plain.back() == '.') plain.pop_back();
    return plain.append(text.substr(i));
}

template<class T> static std::optional<T> Real(std::string_view text) {
    constexpr T infinity = std::numeric_limits<T>::infinity();
    const std::string_view word = Trim(text);
    if (word == "NaN") return std::numeric_limits<T>::quiet_NaN();
    if (word == "Infinity") return infinity;
    if (word == "-Infinity") return -infinity;
    T value;
    return NumberText::Read(Plain(text), value) ? std::optional(value) : std::nullopt;
}
std::optional<float> Float(std::string_view text) { return Real<float>(text); }
std::optional<double> Double(std::string_view text) { return Real<double>(text); }
std::optional<Decimal> Exact(std::string_view text) {
    Decimal value;
    return Decimal::TryParse(Plain(text), value) ? std::optional(value) : std::nullopt;
}

}
