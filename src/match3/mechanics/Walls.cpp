#include "match3/mechanics/Walls.h"
#include "match3/board/BoardHash.h"
#include "match3/board/GameCore.h"

float Wall::DistanceToNearerCorner(Point from) const {
    const float x = static_cast<float>(Pos1.X + Pos2.X) / 2, y = static_cast<float>(Pos1.Y + Pos2.Y) / 2;
    const float dx = Pos1.Y == Pos2.Y ? 0 : 0.5f, dy = 0.5f - dx;
    auto distance = [&](float sign) {
        const float a = x + sign * dx - static_cast<float>(from.X), b = y + sign * dy - static_cast<float>(from.Y);
        return std::sqrt(a * a + b * b);
    };
    return std::min(distance(1), distance(-1));
}

WallManager::WallManager(const LevelStructure& level)
    : below(level.GetWidth(), level.GetHeight()),
      right(level.GetWidth(), level.GetHeight()) {
    for (int x = 0; x < level.GetWidth(); ++x)
        for (int y = 0; y < level.GetHeight(); ++y) {
            auto info = level.GetWallInfo(x, y);
            if (!info) continue;
            if (info->Orientation != WallOrientation::VERTICAL) Add({x, y}, {x, y + 1}, info->Level);
            if (info->Orientation != WallOrientation::HORIZONTAL) Add({x, y}, {x + 1, y}, info->Level);
        }
}
void WallManager::Add(Point a, Point b, int level) {
    walls.push_back({a, b, std::max(level, 1)}); // at least 1, because a wall with level 0 counts as broken
    (a.X == b.X ? below : right)[a] = static_cast<int>(walls.size());
}
const Wall* WallManager::GetWallBetween(Point a, Point b) const {
    if (a.X > b.X || a.Y > b.Y) std::swap(a, b);
    int index = 0;
    if (a.X == b.X && a.Y + 1 == b.Y) index = below.Get(a);
    else if (a.Y == b.Y && a.X + 1 == b.X) index = right.Get(a);
    return index ? &walls[static_cast<size_t>(index) - 1] : nullptr;
}
void WallManager::Remove(const Wall& wall) {
    (wall.Pos1.X == wall.Pos2.X ? below : right)[wall.Pos1] = 0;
    ++version;
}
void WallManager::AddTo(BoardHash& hash) const {
    for (auto& wall : walls) {
        hash.Add(wall.Level);
        hash.Add(wall.IsHittingNow);
    }
}

void HitWall_LogicProcess::DoOnEnter() {
    --wall.Level;
    if (wall.Level < 1) core.WallManager.Remove(wall);
    else wall.IsHittingNow = true;
}
void HitWall_LogicProcess::DoOnExit() {
    if (wall.Level < 1) core.FallManager.FallFlag = true;
    else wall.IsHittingNow = false;
}
void HitWall_LogicProcess::Show(BoardViews& views) const { views.Show({.kind = Visual::Kind::wall, .from = wall.Pos1, .to = wall.Pos2}); }
