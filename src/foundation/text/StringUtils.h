#pragma once
#include <string>
#include <string_view>

namespace StringUtils {

inline bool IsNullOrEmpty(std::string_view text) { return text.empty(); }
inline std::string StripEnding(std::string_view text, std::string_view ending) {
    return std::string(text.ends_with(ending) ? text.substr(0, text.size() - ending.size()) : text);
}
// 1000000 → "1 000 000". Texts shorter than five characters stay as they are: 9999.
std::string GetGroupedString(std::string_view input);

}
