#pragma once
#include <span>
#include "match3/board/LevelStructure.h"
#include "match3/board/LogicProcess.h"

class Cell;

// Jam lies on the ground and stays there. Hits that start on jam spread it to the cells that they clear.
class JamManager {
public:
    explicit JamManager(const LevelStructure& level);
    bool JamExists(Point pos) const { return jam.Get(pos); }
    void CreateJam(Point pos);
    void CheatRemoveJam(Point pos);
    int GetJamAmountForLevelTask() const { return count; }
    bool HasChipThatCanSpreadJamOnHit(const Cell& cell) const;
    bool CanCurrentMatchMakeSpeadJam(std::span<Cell* const> cells) const;

private:
    PointGrid<bool> jam;
    int count = 0;
};

// Spreads jam to a cell, but not into holes and not under turf.
struct CreateJam_LogicProcess : ImmidiateProcessBase {
    CreateJam_LogicProcess(GameCore& core, Point pos, float visualDelay = 0)
        : ImmidiateProcessBase(core),
          pos(pos),
          visualDelay(visualDelay) {}
    bool CheckPreconditions() override;
    void DoOnEnter() override;
    void Show(BoardViews& views) const override;
    const Point pos;
    const float visualDelay;
};
