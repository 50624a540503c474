#pragma once
#include <ranges>
#include "foundation/text/TextParser.h"

// Convert cells of data files to values. If that fails, the plain functions throw "Can't parse: "x" to int", and the safe ones return
// defaultVal.
namespace ParseUtils {

int ParseInt(std::string_view text); // "NaN" is 0
inline int ParseIntSafe(std::string_view text, int defaultVal) { return TextParser::Int(text).value_or(defaultVal); }
inline std::optional<int> ParseIntOptional(std::string_view text) { return TextParser::Int(text); }
inline int64_t ParseLongSafe(std::string_view text, int64_t defaultVal) { return TextParser::Long(text).value_or(defaultVal); }
inline bool ParseBool(std::string_view text) { return text == "1" || text == "YES"; }
float ParseFloat(std::string_view text);
double ParseDouble(std::string_view text);
Decimal ParseDecimal(std::string_view text);

// Splits the text at the separators and returns the pieces that are numbers; others are skipped. Lazy: the text must outlive the result.
template<auto Parse> auto ParseList(std::string_view str, char elemSeparator) {
    return str | std::views::split(elemSeparator) |
           std::views::transform([](auto piece) { return Parse(std::string_view(piece.begin(), piece.end())); }) |
           std::views::filter([](const auto& value) { return value.has_value(); }) |
           std::views::transform([](const auto& value) { return *value; });
}
inline auto ParseToListInt(std::string_view str, char elemSeparator) { return ParseList<TextParser::Int>(str, elemSeparator); }
inline auto ParseToListDouble(std::string_view str, char elemSeparator) { return ParseList<TextParser::Double>(str, elemSeparator); }

}
