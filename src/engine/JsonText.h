#pragma once
#include <charconv>
#include <cmath>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include "engine/Enums.h"

// Reads and writes single JSON values. Shared by all code that handles JSON.
namespace JsonText {

void AppendText(std::string& out, std::string_view text);       // quoted; invalid UTF-8 becomes U+FFFD
bool IsUtf8(std::string_view text);
void AppendNumber(std::string& out, double value);              // the shortest text that is read as the same value; 2 is "2.0"
void AppendNumber(std::string& out, float value);               // in both, NaN and infinity become null
void AppendInteger(std::string& out, int64_t value);
void AppendInteger(std::string& out, uint64_t value);

// Reads a text from just after its opening quote and moves `at` past the closing one. Returns a view of the source, or of `store` if
// the text contains escapes or invalid UTF-8. On errors, throws only the reason ("text is not closed"), as const char*.
std::string_view ReadText(const char*& at, const char* end, std::string& store);

// Returns the JSON number at `at` as text and moves `at` past it. whole: it has neither a decimal point nor an exponent.
std::string_view ReadNumberText(const char*& at, const char* end, bool& whole);
// The same, but reads the value. Returns true if it is whole and fits into 64 bits; `integer` is set only then.
bool ReadNumber(const char*& at, const char* end, int64_t& integer, double& number);

// Converts a number for an integer member: 2.0 becomes 2; one that doesn't fit throws.
template<class T> T ToWhole(int64_t number) {
    if (!std::in_range<T>(number)) throw "a number doesn't fit here";
    return static_cast<T>(number);
}
template<class T> T ToWhole(double number) {
    if (number != std::floor(number) || std::abs(number) >= 0x1p63) throw "a whole number was expected";
    return ToWhole<T>(static_cast<int64_t>(number));
}

// Returns the enum's value with this name; throws if there is none.
template<class E> E ToEnum(std::string_view name) {
    if constexpr (NamedEnum<E>)
        if (auto named = EnumValue<E>(name)) return *named;
    throw "unknown name";
}

// Convert the name of a JSON member to the key of a map, and back.
template<class K> K ToKey(std::string_view name) {
    if constexpr (std::is_enum_v<K>) {
        if constexpr (NamedEnum<K>)
            if (auto named = EnumValue<K>(name)) return *named;
        return static_cast<K>(ToKey<std::underlying_type_t<K>>(name));
    } else if constexpr (std::is_integral_v<K>) {
        K key{};
        auto [next, error] = std::from_chars(name.data(), name.data() + name.size(), key);
        if (error != std::errc() || next != name.data() + name.size()) throw "a whole number was expected as the name";
        return key;
    } else {
        return K(name);
    }
}
template<class K> std::string FromKey(const K& key) {
    if constexpr (std::is_enum_v<K>) return std::to_string(static_cast<std::underlying_type_t<K>>(key));
    else if constexpr (std::is_integral_v<K>) return std::to_string(key);
    else return std::string(key);
}

}
