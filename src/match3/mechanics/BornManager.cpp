#include "match3/mechanics/BornManager.h"

BornManager::BornManager(const LevelStructure& level) : isBorn(level.GetWidth(), level.GetHeight()) {
    if (!level.BornPoints) return;
    for (int x = 0; x < level.GetWidth(); ++x)
        for (int y = 0; y < level.GetHeight(); ++y)
            if ((*level.BornPoints)[static_cast<size_t>(x)][static_cast<size_t>(y)]) {
                isBorn[{x, y}] = true;
                borns.emplace_back(x, y);
            }
}

TeleportManager::TeleportManager(const LevelStructure& level)
    : byIn(level.GetWidth(), level.GetHeight()),
      byOut(level.GetWidth(), level.GetHeight()) {
    if (level.Teleports)
        for (auto& teleport : *level.Teleports) Add({teleport.In, teleport.Out});
    if (level.BlockingHoles) return;
    auto isCell = [&](int x, int y) { return level.GetFieldValue(x, y) && !level.GetTunerWater(x, y); };
    const int height = level.GetHeight();
    for (int x = 0; x < level.GetWidth(); ++x)
        for (int y = 0; y + 1 < height;) {
            int out = y + 1;
            if (isCell(x, y) && !isCell(x, y + 1))
                while (out < height && !isCell(x, out)) ++out;
            if (out > y + 1 && out < height) Add({{x, y}, {x, out}, true});
            else out = y + 1;
            y = out;
        }
}
void TeleportManager::Add(const Teleport& teleport) {
    teleports.push_back(teleport);
    byIn[teleport.In] = byOut[teleport.Out] = static_cast<int>(teleports.size());
}
