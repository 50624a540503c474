#pragma once
#include <array>
#include "match3/board/LevelStructure.h"
#include "match3/board/LogicProcess.h"

// Water is only decoration: it isn't a cell, but shows a wave when it is tapped.
class WaterManager {
public:
    explicit WaterManager(const LevelStructure& level) : level(level) {}
    bool WaterExists(Point pos) const { return level.GetTunerWater(pos.X, pos.Y); }

    // Return one value for each of the 8 neighbours, clockwise from the one above.
    std::array<bool, 8> GetNeighboursFor(Point pos) const;     // whether they are water too; decides which shores are drawn
    std::array<bool, 8> GetCellNeighboursFor(Point pos) const; // whether they are part of the board

private:
    const LevelStructure& level;
};

struct WaterWave_LogicProcess : LogicProcessTimedBase {
    WaterWave_LogicProcess(GameCore& core, Point pos) : LogicProcessTimedBase(core, 3), pos(pos) {}
    void Show(BoardViews& views) const override;
    const Point pos;
};
