#pragma once
#include <cstdint>
#include <optional>
#include <string_view>
#include <utility>
#include "engine/Decimal.h"
#include "engine/Enums.h"

// Reads numbers in table cells, editor fields and texts from servers. CommonUtils and ParseUtils use these functions, but have
// their own error messages. Whitespace around a value is allowed. The result doesn't depend on the language of the device.
namespace TextParser {

std::string_view Trim(std::string_view text);
bool EqualIgnoringCase(std::string_view a, std::string_view b); // only the case of A to Z is ignored

// Accept only a sign and digits.
std::optional<int> Int(std::string_view text);
std::optional<int64_t> Long(std::string_view text);

// Accept a sign, digits with commas between thousands ("2,5" is 25), a decimal point and an exponent. Float and Double also read
// "NaN", "Infinity".
std::optional<float> Float(std::string_view text);
std::optional<double> Double(std::string_view text);
std::optional<Decimal> Exact(std::string_view text);

// Accepts the name of one of the enum's values, in any letter case, or its number.
template<NamedEnum E> std::optional<E> Enum(std::string_view text) {
    text = Trim(text);
    for (auto& row : EnumRows<E>())
        if (EqualIgnoringCase(row.name, text)) return static_cast<E>(row.value);
    auto number = Long(text);
    if (!number || !std::in_range<std::underlying_type_t<E>>(*number)) return std::nullopt;
    return static_cast<E>(*number);
}

}
