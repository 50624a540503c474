#include "foundation/CommonUtils.h"
#include <algorithm>
#include <cmath>
#include "foundation/encoding/Md5.h"

namespace CommonUtils {

template<class T> static T Need(const std::optional<T>& value, std::string_view text, const char* type) {
    if (!value) throw Error(fmt::format("Can't parse: {} to {}!", text, type));
    return *value;
}
template<class T> static T NeedQuoted(const std::optional<T>& value, std::string_view text, const char* type) {
    return Need(value, value ? text : fmt::format("\"{}\"", text), type);
}

static std::optional<bool> Bool(std::string_view text) {
    text = TextParser::Trim(text);
    if (TextParser::EqualIgnoringCase(text, "true")) return true;
    if (TextParser::EqualIgnoringCase(text, "false")) return false;
    return std::nullopt;
}
bool GetBool(std::string_view text) { return Need(Bool(text), text, "bool"); }
bool GetBoolSafe(std::string_view text, bool defaultVal) { return Bool(text).value_or(defaultVal); }
int GetInt(std::string_view text) { return text == "NaN" ? 0 : Need(TextParser::Int(text), text, "int"); }
int64_t GetLong(std::string_view text) { return text == "NaN" ? 0 : Need(TextParser::Long(text), text, "long"); }
float GetFloat(std::string_view text) { return NeedQuoted(TextParser::Float(text), text, "float"); }
double GetDouble(std::string_view text) { return NeedQuoted(TextParser::Double(text), text, "double"); }
Decimal GetDecimal(std::string_view text) { return NeedQuoted(TextParser::Exact(text), text, "decimal"); }

std::vector<std::string> Split(std::string_view text, std::string_view separator) {
    std::string rest(text);
    std::erase(rest, ' ');
    std::vector<std::string> pieces;
    for (size_t from = 0; from < rest.size();) {
        const size_t to = separator.empty() ? rest.size() : std::min(rest.find(separator, from), rest.size());
        if (to > from) pieces.push_back(rest.substr(from, to - from));
        from = to + separator.size();
    }
    return pieces;
}

float RoundToCeilRemValue(float orig, float f) {
    const float remainder = std::fmod(orig, f);
    const float base = orig - remainder;
    return std::abs(static_cast<double>(remainder)) > 0.0001 ? base + f : base;
}

std::vector<int> IntToSeperateDigits(int val) {
    std::vector<int> digits;
    for (; val > 0; val /= 10) digits.insert(digits.begin(), val % 10);
    return digits;
}

std::string GetMD5OfString(std::string_view text) {
    std::string ascii;
    for (char c : text) {
        const auto byte = static_cast<unsigned char>(c);
        if (byte < 0x80) ascii += c;
        else if (byte >= 0xC0) ascii += '?'; // one "?" for each letter beyond ASCII
    }
    return Md5(ascii);
}

}
