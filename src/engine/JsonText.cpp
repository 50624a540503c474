#include "engine/JsonText.h"
#include <charconv>
#include <cstring>
#include "engine/NumberText.h"

namespace JsonText {

// Length of the valid UTF-8 sequence at p, 0 for a stray byte.
static int Utf8Length(const unsigned char* p, const unsigned char* end) {
    auto follows = [&](int count) {
        if (end - p <= count) return false;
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
    auto at = reinterpret_cast<const unsigned char*>(text.data()), end = at + text.size();
    while (at < end) {
        const int length = Utf8Length(at, end);
        if (length == 0) return false;
        at += length;
    }
    return true;
}

static void AppendUtf8(std::string& out, uint32_t c) {
    if (c < 0x80) {
        out += static_cast<char>(c);
    } else if (c < 0x800) {
        out += static_cast<char>(0xC0 | c >> 6);
        out += static_cast<char>(0x80 | (c & 0x3F));
    } else if (c < 0x10000) {
        out += static_cast<char>(0xE0 | c >> 12);
        out += static_cast<char>(0x80 | (c >> 6 & 0x3F));
        out += static_cast<char>(0x80 | (c & 0x3F));
    } else {
        out += static_cast<char>(0xF0 | c >> 18);
        out += static_cast<char>(0x80 | (c >> 12 & 0x3F));
        out += static_cast<char>(0x80 | (c >> 6 & 0x3F));
        out += static_cast<char>(0x80 | (c & 0x3F));
    }
}

void AppendText(std::string& out, std::string_view text) {
    auto at = reinterpret_cast<const unsigned char*>(text.data()), end = at + text.size(), from = at;
    auto copyPlain = [&] { out.append(reinterpret_cast<const char*>(from), at - from); };
    out += '"';
    while (at < end) {
        unsigned char c = *at;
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

template<class T> static void AppendWhole(std::string& out, T value) {
    char buffer[24];
    out.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr - buffer);
}
void AppendInteger(std::string& out, int64_t value) { AppendWhole(out, value); }
void AppendInteger(std::string& out, uint64_t value) { AppendWhole(out, value); }

static uint32_t ReadHex4(const char*& at, const char* end) {
    if (end - at < 4) throw "an escape is cut off";
    uint32_t value = 0;
    auto result = std::from_chars(at, at + 4, value, 16);
    if (result.ptr != at + 4) throw "an escape needs four hexadecimal digits";
    at += 4;
    return value;
}

static void ReadEscape(const char*& at, const char* end, std::string& store) {
    if (at == end) throw "text is not closed";
    switch (char c = *at++) {
    case '"':
    case '\\':
    case '/': store += c; return;
    case 'n': store += '\n'; return;
    case 't': store += '\t'; return;
    case 'r': store += '\r'; return;
    case 'b': store += '\b'; return;
    case 'f': store += '\f'; return;
    case 'u': break;
    default: throw "unknown escape";
    }
    uint32_t c = ReadHex4(at, end);
    if (c >= 0xD800 && c < 0xDC00 && end - at >= 6 && at[0] == '\\' && at[1] == 'u') {
        const char* second = at + 2;
        uint32_t low = ReadHex4(second, end);
        if (low >= 0xDC00 && low < 0xE000) {
            at = second;
            c = 0x10000 + ((c - 0xD800) << 10) + (low - 0xDC00);
        }
    }
    AppendUtf8(store, c >= 0xD800 && c < 0xE000 ? 0xFFFD : c);      // a single half of a surrogate pair
}

std::string_view ReadText(const char*& at, const char* end, std::string& store) {
    const char* from = at;
    bool copied = false;
    auto keep = [&](const char* to) {
        if (!copied) store.clear();
        copied = true;
        store.append(from, to - from);
    };
    while (at < end) {
        auto c = static_cast<unsigned char>(*at);
        if (c == '"') {
            if (!copied) return {from, static_cast<size_t>(at++ - from)};
            keep(at++);
            return store;
        }
        if (c == '\\') {
            keep(at++);
            ReadEscape(at, end, store);
            from = at;
        } else if (c < 0x20) {
            throw "a text holds a control character";
        } else if (c < 0x80) {
            ++at;
        } else if (int length = Utf8Length(reinterpret_cast<const unsigned char*>(at), reinterpret_cast<const unsigned char*>(end))) {
            at += length;
        } else {
            keep(at++);
            store += "\xEF\xBF\xBD";
            from = at;
        }
    }
    throw "text is not closed";
}

std::string_view ReadNumberText(const char*& at, const char* end, bool& whole) {
    const char* from = at;
    const char* p = at;
    auto digits = [&] {
        const char* first = p;
        while (p < end && *p >= '0' && *p <= '9') ++p;
        if (p == first) throw "a value was expected";
    };
    if (p < end && *p == '-') ++p;
    if (p + 1 < end && *p == '0' && p[1] >= '0' && p[1] <= '9') throw "a number can't begin with 0";
    digits();
    whole = true;
    if (p < end && *p == '.') {
        ++p;
        whole = false;
        digits();
    }
    if (p < end && (*p == 'e' || *p == 'E')) {
        ++p;
        whole = false;
        if (p < end && (*p == '+' || *p == '-')) ++p;
        digits();
    }
    at = p;
    return {from, static_cast<size_t>(p - from)};
}

bool ReadNumber(const char*& at, const char* end, int64_t& integer, double& number) {
    bool whole;
    const std::string_view text = ReadNumberText(at, end, whole);
    if (whole && std::from_chars(text.data(), text.data() + text.size(), integer).ec == std::errc()) {
        number = static_cast<double>(integer);
        return true;
    }
    if (!NumberText::Read(text, number)) throw "a number is out of range";
    return false;
}

}
