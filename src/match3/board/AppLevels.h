#pragma once
#include <map>
#include <memory>
#include <ranges>
#include "match3/board/LevelPackTools.h"

// The campaign's levels by number. A pack is read when one of its levels is asked for first, and kept. Packs are made from the
// designers' texts: a text that has changed since then, or has no pack, is read itself.
class AppLevels {
public:
    std::shared_ptr<const LevelStructure> GetLevelStructure(int levelNum);          // throws when there is no such level
    void Forget(int levelNum) { unpackedLevels.erase(levelNum); }                   // its text has changed
    static std::string TextFile(int levelNum);                                      // below a content folder
    static auto LevelNums() { return std::views::iota(1, AppLevelsMeta::levelNum + 1); }

private:
    std::map<int, std::shared_ptr<const LevelStructure>> unpackedLevels;
};
