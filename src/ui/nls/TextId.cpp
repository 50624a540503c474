#include "ui/nls/TextId.h"
#include <set>
#include <fmt/format.h>
#include "ui/nls/NLS.h"

// All text ids are initialized at compile time, so that static tables in other files can use them.
#define TEXT_ID(Type, name, key) constinit const Type TextId::name{key};
#include "TextIds.inc"
#undef TEXT_ID

const char* TextId::Keep(const std::string& key) {
    static std::set<std::string> kept;
    return kept.insert(key).first->c_str();
}
const std::string& TextId::GetRawText() const { return NLS::GetText(key); }

static std::string WithSign(std::string text) {
    std::ranges::replace(text, '.', NLS::Culture().decimalSign);
    return text;
}
std::string TextId::TextForm(double value) { return WithSign(fmt::format("{}", value)); }
std::string TextId::TextForm(float value) { return WithSign(fmt::format("{}", value)); }

std::string TextId::Fill(std::initializer_list<std::string> values) const {
    std::string text = GetRawText();
    int number = 0;
    for (auto& value : values) {
        const std::string place = fmt::format("{{{}}}", ++number);
        for (size_t at = 0; (at = text.find(place, at)) != std::string::npos; at += value.size()) text.replace(at, place.size(), value);
    }
    return text;
}
