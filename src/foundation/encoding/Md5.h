#pragma once
#include <string>
#include <string_view>

// The MD5 hash as 32 lower-case hexadecimal digits. It detects changes, but is no protection against forgery.
std::string Md5(std::string_view bytes);
