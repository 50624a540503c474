#pragma once
#include <charconv>
#include <cmath>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include "engine/Enums.h"

// How single values look in JSON: shared by everything that writes or reads it.
namespace JsonText {

void AppendText(std::string& out, std::string_view text);       // quoted; bytes that are no UTF-8 become U+FFFD
bool IsUtf8(std::string_view text);
void AppendNumber(std::string& out, double value);              // the shortest text that reads back the same; whole: "2.0"
void AppendNumber(std::string& out, float value);               // NaN and the infinities: null
void AppendInteger(std::string& out, int64_t value);
void AppendInteger(std::string& out, uint64_t value);

// Reads a text from behind its opening quote; answers a view of the source when nothing in it is escaped, else of store.
// Moves at behind the closing quote. Throws a plain reason ("text is not closed") as const char*.
std::string_view ReadText(const char*& at, const char* end, std::string& store);

// A JSON number from at, as it stands; moves at behind it. whole: without point and exponent.
std::string_view ReadNumberText(const char*& at, const char* end, bool& whole);
// The same as a value. Answers whether it is whole and fits 64 bits (then integer holds it).
bool ReadNumber(const char*& at, const char* end, int64_t& integer, double& number);

// A number for a whole member: 2.0 is 2; what doesn't fit throws.
template<class T> T ToWhole(int64_t number) {
    if (!std::in_range<T>(number)) throw "a number doesn't fit here";
    return static_cast<T>(number);
}
template<class T> T ToWhole(double number) {
    if (number != std::floor(number) || std::abs(number) >= 0x1p63) throw "a whole number was expected";
    return ToWhole<T>(static_cast<int64_t>(number));
}

// An enum from its name.
template<class E> E ToEnum(std::string_view name) {
    if constexpr (NamedEnum<E>)
        if (auto named = EnumValue<E>(name)) return *named;
    throw "unknown name";
}

// The name of a member as the key of a map, and back.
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
