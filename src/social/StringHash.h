#pragma once
#include <cstdint>
#include <string_view>

// The number by which a stranger gets his name and face. It may never change, or every rival would be somebody else tomorrow.
int32_t StringHash(std::string_view text);
