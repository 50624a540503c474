#include "foundation/EncryptHelper.h"
#include <fmt/format.h>
#include "BuildConstants.h"
#include "engine/Errors.h"

static constexpr char methodTag = 1;

std::string Crypto1::EncryptOrDecrypt(std::string_view data, std::string_view key) {
    std::string mixed(data);
    size_t next = 0;
    for (char& c : mixed) {
        c = static_cast<char>(c ^ key[next]);
        if (++next == key.size()) next = 0;
    }
    return mixed;
}

std::string EncryptHelper::Encrypt(std::string_view data) {
    return methodTag + Crypto1::EncryptOrDecrypt(data, BuildConstants::scramblerKey);
}

std::string EncryptHelper::DecryptOrFail(std::string_view blob) {
    const int tag = blob.empty() ? -1 : static_cast<unsigned char>(blob[0]);
    if (tag != methodTag) throw Error(fmt::format("Unknown ctype: {}", tag));
    return Crypto1::EncryptOrDecrypt(blob.substr(1), BuildConstants::scramblerKey);
}

std::string EncryptHelper::DecryptJson(std::string_view maybeEncryptedJson) {
    const bool plain = maybeEncryptedJson.empty() || maybeEncryptedJson.front() == '{';
    return plain ? std::string(maybeEncryptedJson) : DecryptOrFail(maybeEncryptedJson);
}
