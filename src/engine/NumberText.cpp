#include "engine/NumberText.h"
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <string>

namespace NumberText {

// For a number outside the type's range: returns true if it is too close to 0 (and is read as 0), false if it is too large.
static bool IsTiny(std::string_view text) {
    const size_t e = text.find_first_of("eE");
    const std::string_view digits = text.substr(0, e);
    const size_t first = digits.find_first_of("123456789");
    if (first == std::string_view::npos) return true;
    const size_t point = std::min(digits.find('.'), digits.size());
    int exponent = 0;
    if (e != std::string_view::npos) {
        std::string_view written = text.substr(e + 1);
        if (written.starts_with('+')) written.remove_prefix(1);
        if (std::from_chars(written.data(), written.data() + written.size(), exponent).ec != std::errc()) return written.starts_with('-');
    }
    return static_cast<int64_t>(point) - static_cast<int64_t>(first) + exponent < 0;
}

// Not every standard library has from_chars for floating-point numbers yet. strtod accepts the same numbers as long as no locale is set.
template<class T> static std::errc ReadWhole(std::string_view text, T& value) {
#ifdef __cpp_lib_to_chars
    auto [next, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return next == text.data() + text.size() ? error : std::errc::invalid_argument;
#else
    const std::string copy(text);
    char* next = nullptr;
    if constexpr (std::is_same_v<T, float>) value = std::strtof(copy.c_str(), &next);
    else value = std::strtod(copy.c_str(), &next);
    if (next != copy.c_str() + copy.size() || text.find_first_of("xX") != std::string_view::npos) return std::errc::invalid_argument;
    return std::isinf(value) ||
                   (value == 0 && text.substr(0, text.find_first_of("eE")).find_first_of("123456789") != std::string_view::npos)
               ? std::errc::result_out_of_range
               : std::errc();
#endif
}

template<class T> static bool ReadAs(std::string_view text, T& value) {
    const size_t first = text.starts_with('-') ? 1 : 0;
    // Rejects "inf" and "nan".
    if (first == text.size() || (text[first] != '.' && (text[first] < '0' || text[first] > '9'))) return false;
    T read = 0;
    const std::errc error = ReadWhole(text, read);
    if (error == std::errc::result_out_of_range && IsTiny(text)) read = first ? -T(0) : T(0);
    else if (error != std::errc()) return false;
    value = read;
    return true;
}
bool Read(std::string_view text, double& value) { return ReadAs(text, value); }
bool Read(std::string_view text, float& value) { return ReadAs(text, value); }

}
