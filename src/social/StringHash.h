#pragma once
#include <cstdint>
#include <string_view>

// Decides which made-up name and face a stranger gets. It must never change, or every rival would be somebody else tomorrow.
int32_t StringHash(std::string_view text);
