#pragma once
#include <fmt/format.h>
#include "match3/board/BoardHash.h"

// Hashes of the designers' texts from which the packs were built. File dates aren't reliable: a copied file may keep its old one.
namespace PackedTexts {

constexpr const char* file = "made-from";               // a file next to the packs, with one line for each text
inline std::string LineOf(int levelNum, std::string_view text) {
    BoardHash mark;
    mark.Add(text);
    return fmt::format("level {} {:016x}\n", levelNum, mark.Value());
}

}
