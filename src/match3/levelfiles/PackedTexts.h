#pragma once
#include <fmt/format.h>
#include "match3/board/BoardHash.h"

// Hashes of the level files from which the level packs were built. They show whether a pack is out of date. File dates can't show
// that, because a copied file may keep its old date.
namespace PackedTexts {

constexpr const char* file = "made-from"; // a file next to the packs, with one line for each level
inline std::string LineOf(int levelNum, std::string_view text) {
    BoardHash mark;
    mark.Add(text);
    return fmt::format("level {} {:016x}\n", levelNum, mark.Value());
}

}
