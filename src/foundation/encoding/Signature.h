#pragma once
#include <string>
#include <string_view>

// Proves to a server that a message comes from this game and is unchanged: HMAC-SHA256 with a key that both know, in Base64.
std::string Sign(std::string_view key, std::string_view message);

std::string BytesOfHex(std::string_view digits); // empty if these aren't hexadecimal digits
