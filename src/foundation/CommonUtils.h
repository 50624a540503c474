#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>
#include <fmt/format.h>
#include "engine/Errors.h"
#include "foundation/DateTime.h"
#include "foundation/TextParser.h"

// Small helpers that everybody needs: loose texts as values, nulls for what stands at its default, maps, rounding.
// Other folders add those that belong to their types.
namespace CommonUtils {

// Texts as values. The plain forms throw "Can't parse: … to int!", the safe ones fall back.
bool GetBool(std::string_view text);                                    // "True", "false"
int GetInt(std::string_view text);                                      // "NaN" is 0
int64_t GetLong(std::string_view text);
float GetFloat(std::string_view text);
double GetDouble(std::string_view text);
Decimal GetDecimal(std::string_view text);
bool GetBoolSafe(std::string_view text, bool defaultVal);
inline int GetIntSafe(std::string_view text, int defaultVal) { return TextParser::Int(text).value_or(defaultVal); }
inline int64_t GetLongSafe(std::string_view text, int64_t defaultVal) { return TextParser::Long(text).value_or(defaultVal); }
inline float GetFloatSafe(std::string_view text, float defaultVal) { return TextParser::Float(text).value_or(defaultVal); }
inline double GetDoubleSafe(std::string_view text, double defaultVal) { return TextParser::Double(text).value_or(defaultVal); }
template<NamedEnum E> E GetEnumFromString(std::string_view value) {     // in any letter case
    if (auto member = TextParser::Enum<E>(value)) return *member;
    throw ArgumentError(fmt::format("Requested value '{}' was not found.", value));
}
std::vector<std::string> Split(std::string_view text, std::string_view separator);     // without blanks and empty pieces

// What stands at its default is left out of the player's saved state.
inline std::optional<bool> TrueOrNull(bool value) { return value ? std::optional(true) : std::nullopt; }
inline std::optional<int> IntOrNull(int value, int nullValue = 0) { return value != nullValue ? std::optional(value) : std::nullopt; }
inline std::optional<int64_t> LongOrNull(int64_t value) { return value ? std::optional(value) : std::nullopt; }
inline std::optional<DateTime> DateTimeFromNullableTicks(std::optional<int64_t> ticks) {
    return ticks ? std::optional(DateTime(*ticks)) : std::nullopt;
}
inline std::optional<DateTime> DateTimeOffsetFromNullableUnixSeconds(std::optional<int64_t> seconds) {
    return seconds ? std::optional(DateTime::FromUnixSeconds(*seconds)) : std::nullopt;
}

// Maps of any kind.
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
template<class Map> std::string DictionaryToString(const Map& map) {    // {a: 1, b: null}
    std::string text = "{";
    for (auto& [key, value] : map) text += (text.size() > 1 ? ", " : "") + TextOf(key) + ": " + TextOf(value);
    return text + "}";
}

// Up to the next multiple of f, unless orig is on one (within 0.0001 above it).
float RoundToCeilRemValue(float orig, float f);
std::vector<int> IntToSeperateDigits(int val);                          // 407 → 4 0 7; nothing for 0 and below
std::string GetMD5OfString(std::string_view text);                      // 32 hexadecimal digits, of its ASCII form

}
