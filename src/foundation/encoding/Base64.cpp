#include "foundation/encoding/Base64.h"

static constexpr std::string_view signs = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string ToBase64(std::string_view bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t i = 0; i < bytes.size(); i += 3) {
        uint32_t group = 0;
        for (size_t j = i; j < i + 3; ++j) group = group << 8 | (j < bytes.size() ? static_cast<unsigned char>(bytes[j]) : 0);
        for (size_t j = 0; j < 4; ++j) text += i + j > bytes.size() ? '=' : signs[group >> (18 - 6 * j) & 63];
    }
    return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
    if (text.size() % 4 != 0) return std::nullopt;
    const size_t rest = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
    std::string bytes;
    bytes.reserve(text.size() / 4 * 3);
    for (size_t i = 0; i < text.size(); i += 4) {
        uint32_t group = 0;
        for (size_t j = i; j < i + 4; ++j) {
            const size_t sign = j >= text.size() - rest ? 0 : signs.find(text[j]);
            if (sign == std::string_view::npos) return std::nullopt;
            group = group << 6 | static_cast<uint32_t>(sign);
        }
        for (int shift : {16, 8, 0}) bytes += static_cast<char>(group >> shift & 255);
    }
    bytes.resize(bytes.size() - rest);
    return bytes;
}
