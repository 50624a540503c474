#include "foundation/Version.h"
#include <charconv>
#include <fmt/format.h>
#include "engine/Errors.h"

Version Version::Parse(std::string_view text) {
    int parts[4] = {0, 0, -1, -1};
    const char *at = text.data(), *end = at + text.size();
    int count = 0;
    for (; count < 4; ++count) {
        auto [next, error] = std::from_chars(at, end, parts[count]);
        if (error != std::errc() || parts[count] < 0) break;
        at = next;
        if (at == end) {
            if (count == 0) break;
            return {parts[0], parts[1], parts[2], parts[3]};
        }
        if (*at++ != '.') break;
    }
    throw ArgumentError(fmt::format("\"{}\" is no version", text));
}

std::string Version::ToString() const {
    std::string text = fmt::format("{}.{}", major, minor);
    if (build >= 0) text += fmt::format(".{}", build);
    if (build >= 0 && revision >= 0) text += fmt::format(".{}", revision);
    return text;
}
