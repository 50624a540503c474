#pragma once
#include "match3/board/Cell.h"
#include "match3/board/HitReason.h"
#include "match3/board/LogicProcess.h"

// A hit on a cell. All damage on the board begins here: to the walls around the cell, to its jam, turf and ivy, to the top layer
// of its piece, and to the neighbours. Other processes then carry out the changes.
class HitCell_LogicProcess : public ImmidiateProcessBase {
public:
    HitCell_LogicProcess(GameCore& core, Cell& cell, const HitReason& reason) : ImmidiateProcessBase(core), cell(cell), reason(reason) {}
    void DoOnEnter() override;
    void Show(BoardViews& views) const override;

private:
    void HitWalls();
    void HitWall(Direction dir);
    void CreateJam();
    void TryHitTile();
    void HitNeighbours(ChipColor color);

    Cell& cell;
    const HitReason& reason;
};
