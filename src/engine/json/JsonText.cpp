#include "engine/json/JsonText.h"
#include <charconv>
#include <cmath>

namespace JsonText {

int Utf8Length(const char* text, const char* end) {
    auto p = reinterpret_cast<const unsigned char*>(text);
    auto follows = [&](int count) {
        if (end - text <= count) return false;
        for (int i = 1; i <= count; ++i)
            if ((p[i] & 0xC0) != 0x80) return false;
        return true;
    };
    unsigned char c = *p;
    if (c < 0x80) return 1;
    if (c >= 0xC2 && c <= 0xDF) return follows(1) ? 2 : 0;
    if ((c & 0xF0) == 0xE0) return follows(2) && !(c == 0xE0 && p[1] < 0xA0) && !(c == 0xED && p[1] >= 0xA0) ? 3 : 0;
    if (c >= 0xF0 && c <= 0xF4) return follows(3) && !(c == 0xF0 && p[1] < 0x90) && !(c == 0xF4 && p[1] >= 0x90) ? 4 : 0;
    return 0;
}

bool IsUtf8(std::string_view text) {
    const char *at = text.data(), *end = at + text.size();
    while (at < end) {
        const int length = Utf8Length(at, end);
        if (length == 0) return false;
        at += length;
    }
    return true;
}

void AppendText(std::string& out, std::string_view text) {
    const char *at = text.data(), *end = at + text.size(), *from = at;
    auto copyPlain = [&] { out.append(from, at); };
    out += '"';
    while (at < end) {
        const auto c = static_cast<unsigned char>(*at);
        if (c >= 0x20 && c < 0x80 && c != '"' && c != '\\') {
            ++at;
            continue;
        }
        if (c >= 0x80) {
            if (int length = Utf8Length(at, end)) {
                at += length;
                continue;
            }
        }
        copyPlain();
        switch (c) {
        case '"': out += "\\\""; break;
        case '\\': out += "\\\\"; break;
        case '\n': out += "\\n"; break;
        case '\r': out += "\\r"; break;
        case '\t': out += "\\t"; break;
        case '\b': out += "\\b"; break;
        case '\f': out += "\\f"; break;
        default:
            if (c >= 0x80) {
                out += "\xEF\xBF\xBD";
            } else {
                static constexpr char digits[] = "0123456789abcdef";
                out += "\\u00";
                out += digits[c >> 4];
                out += digits[c & 15];
            }
        }
        from = ++at;
    }
    copyPlain();
    out += '"';
}

template<class T> static void AppendShortest(std::string& out, T value) {
    if (!std::isfinite(value)) {
        out += "null";
        return;
    }
    char buffer[40];
    auto end = std::to_chars(buffer, buffer + sizeof buffer, value).ptr;
    std::string_view digits(buffer, end - buffer);
    out += digits;
    if (digits.find_first_of(".e") == std::string_view::npos) out += ".0";
}
void AppendNumber(std::string& out, double value) { AppendShortest(out, value); }
void AppendNumber(std::string& out, float value) { AppendShortest(out, value); }

}
