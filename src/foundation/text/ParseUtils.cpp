#include "foundation/text/ParseUtils.h"
#include <fmt/format.h>
#include "engine/Errors.h"

namespace ParseUtils {

template<class T> static T Need(const std::optional<T>& value, std::string_view text, const char* type) {
    if (!value) throw Error(fmt::format("Can't parse: \"{}\" to {}", text, type));
    return *value;
}
int ParseInt(std::string_view text) { return text == "NaN" ? 0 : Need(TextParser::Int(text), text, "int"); }
float ParseFloat(std::string_view text) { return Need(TextParser::Float(text), text, "float"); }
double ParseDouble(std::string_view text) { return Need(TextParser::Double(text), text, "double"); }
Decimal ParseDecimal(std::string_view text) { return Need(TextParser::Exact(text), text, "decimal"); }

}
