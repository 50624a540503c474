#pragma once
#include "match3/board/GameCore.h"

// Swaps two pieces. They change cells immediately, and are seen sliding for 6 frames. Then a player's swap triggers a bonus,
// makes a match, or is reversed. If a piece that still falls can complete the match, the swap lasts until it has landed.
class SwapChip_LogicProcess : public LogicProcessTimedBase {
public:
    SwapChip_LogicProcess(GameCore& core, Cell& cell1, Cell& cell2, SwapReason reason)
        : LogicProcessTimedBase(core, Constants::Timing_SwapChipProcess),
          cell1(cell1),
          cell2(cell2),
          reason(reason) {}
    bool CheckPreconditions() override { return cell1.Chip || cell2.Chip; }
    bool CheckIsCompleteSelf() override;
    void DoOnEnter() override;
    void DoOnExit() override;
    void Show(BoardViews& views) const override;

private:
    bool IsPlain() const; // neither piece is a bonus
    void HandleResult();
    void SetOff(Cell& cell, Point source, const Chip* partner); // hits the cell, and counts the move
    void SpreadJamByMoveBonus();
    void SwapBack();
    Cell &cell1, &cell2;                     // the cell of the piece that was moved, and the target cell
    Chip *chip1 = nullptr, *chip2 = nullptr; // the pieces in cell1 and cell2 after the exchange
    const SwapReason reason;
};

// Puts two pieces into each other's cell and marks them as swapping. One of them can be missing.
class SwappedChips {
public:
    void Exchange(Cell& cell1, Cell& cell2);
    void Release(); // removes the mark, and notifies both pieces that they have moved
    Chip *chip1 = nullptr, *chip2 = nullptr;
};

struct SetSelectedChip_LogicProcess : ImmidiateProcessBase {
    SetSelectedChip_LogicProcess(GameCore& core, Point pos) : ImmidiateProcessBase(core), pos(pos) {}
    void DoOnEnter() override { core.InputManager.SetSelectedChip(pos); }
    void Show(BoardViews& views) const override;
    const Point pos; // Point::NaN(): no piece will be selected
};

// A piece bounces towards a cell that it can't move to.
class BounceChip_LogicProcess : public LogicProcessTimedBase {
public:
    BounceChip_LogicProcess(GameCore& core, Cell& cell, Point target) : LogicProcessTimedBase(core, 0.16f), cell(cell), target(target) {}
    bool CheckPreconditions() override { return cell.Chip != nullptr; }
    void DoOnEnter() override;
    void DoOnExit() override;
    void Show(BoardViews& views) const override;

private:
    Cell& cell;
    Chip* chip = nullptr;
    const Point target; // the cell that the piece bounces towards; may be off the board
    int passesBefore = 0, checksBefore = 0;
};
