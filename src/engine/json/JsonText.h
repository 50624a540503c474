#pragma once
#include <charconv>
#include <string>
#include <string_view>
#include <type_traits>

// Writes single JSON values. Shared by all code that writes JSON.
namespace JsonText {

void AppendText(std::string& out, std::string_view text); // adds quotes; invalid UTF-8 becomes U+FFFD
void AppendNumber(std::string& out, double value);        // the shortest text that is read as the same value; 2 is "2.0"
void AppendNumber(std::string& out, float value);         // both functions write NaN and infinity as null
template<class T> void AppendInteger(std::string& out, T value) {
    char digits[24];
    out.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
}

bool IsUtf8(std::string_view text);
int Utf8Length(const char* at, const char* end); // bytes of the UTF-8 character at `at`; 0 if they are invalid

// The name of the JSON member that stores this key of a map.
template<class K> std::string FromKey(const K& key) {
    if constexpr (std::is_enum_v<K>) return std::to_string(static_cast<std::underlying_type_t<K>>(key));
    else if constexpr (std::is_integral_v<K>) return std::to_string(key);
    else return std::string(key);
}

}
