#pragma once
#include "match3/board/HitReason.h"
#include "match3/board/LogicProcess.h"
#include "match3/board/Cell.h"

// Every piece of damage on the board: what a hit does to the walls around a cell, its jam, tile and ivy, the top layer of its
// piece, and the neighbours. Its successors and children do what it decides.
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
