#include "match3/mechanics/WaterManager.h"
#include "match3/board/Visuals.h"

static constexpr Direction clockwise[] = {Direction::TOP,  Direction::TOPRIGHT, Direction::RIGHT, Direction::DOWNRIGHT,
                                          Direction::DOWN, Direction::DOWNLEFT, Direction::LEFT,  Direction::TOPLEFT};

std::array<bool, 8> WaterManager::GetNeighboursFor(Point pos) const {
    std::array<bool, 8> there{};
    for (size_t i = 0; i < 8; ++i) there[i] = WaterExists(pos + Offset(clockwise[i]));
    return there;
}
std::array<bool, 8> WaterManager::GetCellNeighboursFor(Point pos) const {
    std::array<bool, 8> there{};
    for (size_t i = 0; i < 8; ++i) {
        const Point p = pos + Offset(clockwise[i]);
        there[i] = p.X >= 0 && p.Y >= 0 && p.X < level.GetWidth() && p.Y < level.GetHeight() && level.GetFieldValue(p.X, p.Y);
    }
    return there;
}
void WaterWave_LogicProcess::Show(BoardViews& views) const { views.Show({.kind = Visual::Kind::water, .to = pos}); }
