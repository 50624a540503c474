#pragma once
#include <cstdint>
#include <string_view>

// Decides which made-up name and face a stranger gets. The function must never change, because all rivals would then get other
// names and faces.
int32_t StringHash(std::string_view text);
