#pragma once
#include <fmt/format.h>
#include "match3/board/BoardHash.h"

// What the designers' texts were like when the packs were made from them. Dates can't tell: a copied file may keep its old one.
namespace PackedTexts {

constexpr const char* file = "made-from";               // beside the packs, a line for each text
inline std::string LineOf(int levelNum, std::string_view text) {
    BoardHash mark;
    mark.Add(text);
    return fmt::format("level {} {:016x}\n", levelNum, mark.Value());
}

}
