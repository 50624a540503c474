#pragma once
#include "match3/board/GameCore.h"

// Two bonuses swapped with each other don't go off separately. They have a greater common effect, in the cell to which the player has
// moved the first one.
class MergeBonuses_LogicProcess : public LogicProcessTimedBase {
public:
    MergeBonuses_LogicProcess(GameCore& core, Cell& cell1, Cell& cell2)
        : LogicProcessTimedBase(core, Constants::Timing_SwapChipProcess),
          cell1(cell1),
          cell2(cell2) {}
    bool CheckPreconditions() override { return cell1.Chip && cell1.Chip->IsBonus() && cell2.Chip && cell2.Chip->IsBonus(); }
    void DoOnEnter() override;
    void DoOnExit() override;
    void Show(BoardViews& views) const override;

private:
    void Combine(BonusType b1, BonusType b2, ChipModelBase& m1, ChipModelBase& m2);
    void Lines(Orientation dir, int reach); // clears the target's row or column, and `reach` more on each side
    Cell &cell1, &cell2;
    Chip *chip1 = nullptr, *chip2 = nullptr;
};
