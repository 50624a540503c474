#pragma once
#include <string>
#include <string_view>
#include "foundation/Json.h"

// Keeps stored data from being read or edited as plain text. No protection against anybody who has the program.
// A scrambled blob is the byte 1 and the data, each byte mixed with the next one of a fixed key.

namespace Crypto1 {

// The same call scrambles and unscrambles.
std::string EncryptOrDecrypt(std::string_view data, std::string_view key);

}

namespace EncryptHelper {

std::string Encrypt(std::string_view data);
std::string DecryptOrFail(std::string_view blob);       // throws "Unknown ctype: " for what is no such blob
std::string DecryptJson(std::string_view maybeEncryptedJson);       // plain JSON is answered as it is

template<class T> std::string Serialize(const T& value) { return Encrypt(JsonHelper::ToJson(value)); }
template<class T> T Deserialize(std::string_view maybeEncryptedJson) { return JsonHelper::FromJson<T>(DecryptJson(maybeEncryptedJson)); }

}
