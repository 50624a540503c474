#include "foundation/encoding/EncryptHelper.h"
#include <algorithm>
#include <fmt/format.h>
#include "BuildConstants.h"
#include "engine/Errors.h"

static constexpr char methodTag = 1;

std::string Crypto1::EncryptOrDecrypt(std::string_view data, std::string_view key) {
    std::string keys; // the key, repeated so that larger blocks are mixed in one loop
    while (!key.empty() && keys.size() < 1024) keys += key;
    std::string mixed(data);
    for (size_t start = 0; start < mixed.size() && !keys.empty(); start += keys.size()) {
        char* block = mixed.data() + start;
        const size_t size = std::min(keys.size(), mixed.size() - start);
        for (size_t i = 0; i < size; ++i) block[i] = static_cast<char>(block[i] ^ keys[i]);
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
