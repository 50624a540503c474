#pragma once
#include <string>
#include <string_view>
#include "engine/json/Json.h"

// Prevents stored data from being read or edited as plain text. It doesn't protect against anyone who has the program.
// A scrambled blob is the byte 1 followed by the data, XORed with a fixed key that is repeated.

namespace Crypto1 {

// The same function scrambles and unscrambles.
std::string EncryptOrDecrypt(std::string_view data, std::string_view key);

}

namespace EncryptHelper {

std::string Encrypt(std::string_view data);
std::string DecryptOrFail(std::string_view blob);             // throws "Unknown ctype: …" if it isn't a scrambled blob
std::string DecryptJson(std::string_view maybeEncryptedJson); // returns plain JSON unchanged

template<class T> std::string Serialize(const T& value) { return Encrypt(JsonHelper::ToJson(value)); }
template<class T> T Deserialize(std::string_view maybeEncryptedJson) { return JsonHelper::FromJson<T>(DecryptJson(maybeEncryptedJson)); }

}
