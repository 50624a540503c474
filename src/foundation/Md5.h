#pragma once
#include <string>
#include <string_view>

// The MD5 digest as 32 lower-case hexadecimal digits. Tells texts apart; protects nothing.
std::string Md5(std::string_view bytes);
