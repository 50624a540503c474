#include "engine/WebRequest.h"
#include <cctype>
#include <fmt/format.h>

bool IsSafeAddress(std::string_view url) {
    if (url.starts_with("https://")) return true;
    if (url.contains('@')) return false; // the text before "@" would be a user name, not the host
    for (std::string_view thisMachine : {"http://127.0.0.1", "http://localhost", "http://[::1]"})
        if (url.starts_with(thisMachine) &&
            (url.size() == thisMachine.size() || url[thisMachine.size()] == ':' || url[thisMachine.size()] == '/'))
            return true;
    return false;
}

std::string EscapeForUrl(std::string_view value) {
    std::string escaped;
    for (const char letter : value) {
        const auto byte = static_cast<unsigned char>(letter);
        if (byte < 128 && (std::isalnum(byte) || byte == '-' || byte == '_' || byte == '.' || byte == '~')) escaped += letter;
        else escaped += fmt::format("%{:02X}", byte);
    }
    return escaped;
}

static Web* replacement = nullptr;

Web& Web::Instance() { return replacement ? *replacement : RealWeb(); }
Web* Web::Replace(Web* other) { return std::exchange(replacement, other); }
