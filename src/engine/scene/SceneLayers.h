#pragma once
#include <string_view>

// Layers have names in templates and bits in masks. A camera's or ray's mask contains the layers that it draws or can hit.
namespace Layers {

int Number(std::string_view name); // a new name gets the next free number; "" and "Default" are 0
constexpr int all = -1;
inline int Mask(std::string_view name) { return 1 << Number(name); }

}
