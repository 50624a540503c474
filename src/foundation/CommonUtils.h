#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>
#include <fmt/format.h>
#include "engine/Errors.h"
#include "foundation/text/TextParser.h"
#include "foundation/time/DateTime.h"

// Small helpers for all folders: converting texts to values and default values to nulls, maps, rounding. Other folders add helpers for
// their own types.
namespace CommonUtils {

// Convert a text to a value. If that fails, the plain functions throw "Can't parse: … to int!", and the safe ones return defaultVal.
bool GetBool(std::string_view text); // accepts "true" and "false" in any letter case
int GetInt(std::string_view text);   // "NaN" is 0
int64_t GetLong(std::string_view text);
float GetFloat(std::string_view text);
double GetDouble(std::string_view text);
Decimal GetDecimal(std::string_view text);
bool GetBoolSafe(std::string_view text, bool defaultVal);
inline int GetIntSafe(std::string_view text, int defaultVal) { return TextParser::Int(text).value_or(defaultVal); }
inline int64_t GetLongSafe(std::string_view text, int64_t defaultVal) { return TextParser::Long(text).value_or(defaultVal); }
inline float GetFloatSafe(std::string_view text, float defaultVal) { return TextParser::Float(text).value_or(defaultVal); }
inline double GetDoubleSafe(std::string_view text, double defaultVal) { return TextParser::Double(text).value_or(defaultVal); }
template<NamedEnum E> E GetEnumFromString(std::string_view value) { // accepts any letter case
    if (auto member = TextParser::Enum<E>(value)) return *member;
    throw ArgumentError(fmt::format("Requested value '{}' was not found.", value));
}
std::vector<std::string> Split(std::string_view text, std::string_view separator); // removes all spaces and empty pieces

// Default values become nullopt, so that they are left out of the player's saved state.
inline std::optional<bool> TrueOrNull(bool value) { return value ? std::optional(true) : std::nullopt; }
inline std::optional<int> IntOrNull(int value, int nullValue = 0) { return value != nullValue ? std::optional(value) : std::nullopt; }
inline std::optional<int64_t> LongOrNull(int64_t value) { return value ? std::optional(value) : std::nullopt; }
inline std::optional<DateTime> DateTimeFromNullableTicks(std::optional<int64_t> ticks) {
    return ticks ? std::optional(DateTime(*ticks)) : std::nullopt;
}
inline std::optional<DateTime> DateTimeOffsetFromNullableUnixSeconds(std::optional<int64_t> seconds) {
    return seconds ? std::optional(DateTime::FromUnixSeconds(*seconds)) : std::nullopt;
}

// Finds the value of a key in a map of any type. Returns null if the map lacks the key.
template<class Map> auto FindIn(const Map& map, const typename Map::key_type& key) -> const typename Map::mapped_type* {
    if constexpr (requires { map.Find(key); }) return map.Find(key);
    else if (auto there = map.find(key); there != map.end()) return &there->second;
    else return nullptr;
}
template<class T> std::string TextOf(const T& value) {
    if constexpr (NamedEnum<T>) return EnumName(value);
    else if constexpr (requires { value.has_value(); }) return value ? TextOf(*value) : "null";
    else return fmt::format("{}", value);
}
template<class Map> typename Map::mapped_type GetOrDefault(const Map& map, const typename Map::key_type& key) {
    auto* there = FindIn(map, key);
    return there ? *there : typename Map::mapped_type{};
}
template<class Map>
const typename Map::mapped_type& GetOrError(const Map& map, const typename Map::key_type& key, std::string_view dictionaryName) {
    if (auto* there = FindIn(map, key)) return *there;
    throw Error(fmt::format("Key {} not found in {}", TextOf(key), dictionaryName));
}
template<class Map> std::string DictionaryToString(const Map& map) { // {a: 1, b: null}
    std::string text = "{";
    for (auto& [key, value] : map) text += (text.size() > 1 ? ", " : "") + TextOf(key) + ": " + TextOf(value);
    return text + "}";
}

// Rounds up to the next multiple of f, but down if orig is at most 0.0001 above a multiple.
float RoundToCeilRemValue(float orig, float f);
std::vector<int> IntToSeperateDigits(int val);     // 407 → 4 0 7; empty for 0 and below
std::string GetMD5OfString(std::string_view text); // 32 hexadecimal digits; letters beyond ASCII count as "?"

}
