#pragma once
#include <string>
#include <vector>
#include "match3/board/LevelStructure.h"

// levelNum is the number of levels in the campaign. They are stored in packs of ten.
struct AppLevelsMeta {
    static constexpr int levelNum = 2100;
};

namespace LevelPackTools {

constexpr int levelsPerPack = 10, firstPackNum = 1;
constexpr const char* packResourceDir = "Match3Levels";

constexpr int GetPackNum(int levelNum) { return (levelNum - 1) / levelsPerPack + 1; }
constexpr int GetFirstLevelNum(int packNum) { return packNum * levelsPerPack - 9; }
std::string GetPackFileName(const std::string& baseDir, int packNum, bool withExt);

std::string WritePack(const std::vector<LevelStructure>& levels); // returns the bytes of the file
std::vector<LevelStructure> ReadPack(const std::string& inResourceDir, int packNum);

}
