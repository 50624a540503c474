#pragma once
#include <map>
#include <memory>
#include <ranges>
#include "match3/levelfiles/LevelPackTools.h"

// The campaign's levels by number. A pack is read on the first request for one of its levels, and its levels are kept. Packs are
// built from the designers' text files. If a level's text has changed since then, or the level has no pack, the text is read instead.
class AppLevels {
public:
    std::shared_ptr<const LevelStructure> GetLevelStructure(int levelNum); // throws if there is no such level
    void Forget(int levelNum) { unpackedLevels.erase(levelNum); }          // call it after the level's text has changed
    static std::string TextFile(int levelNum);                             // relative to a content folder
    static auto LevelNums() { return std::views::iota(1, AppLevelsMeta::levelNum + 1); }

private:
    std::map<int, std::shared_ptr<const LevelStructure>> unpackedLevels;
};
