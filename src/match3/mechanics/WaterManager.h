#pragma once
#include <array>
#include "match3/board/LevelStructure.h"
#include "match3/board/LogicProcess.h"

// Water is for the eye: no cell, but a wave when it is tapped.
class WaterManager {
public:
    explicit WaterManager(const LevelStructure& level) : level(level) {}
    bool WaterExists(Point pos) const { return level.GetTunerWater(pos.X, pos.Y); }

    // From above, clockwise: for the shape of a puddle's shores.
    std::array<bool, 8> GetNeighboursFor(Point pos) const;              // water too
    std::array<bool, 8> GetCellNeighboursFor(Point pos) const;          // part of the board

private:
    const LevelStructure& level;
};

struct WaterWave_LogicProcess : LogicProcessTimedBase {
    WaterWave_LogicProcess(GameCore& core, Point pos) : LogicProcessTimedBase(core, 3), pos(pos) {}
    void Show(BoardViews& views) const override;
    const Point pos;
};
