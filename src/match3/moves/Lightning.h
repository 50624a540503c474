#pragma once
#include "match3/board/GameCore.h"

// A lightning goes off: it strikes all pieces of a colour, or, swapped with another bonus, turns them into such bonuses.
class ActivateLightning_LogicProcess : public LogicProcessTimedBase {
public:
    ActivateLightning_LogicProcess(GameCore& core, Point pos, const HitReason& reason);
    void DoOnEnter() override;
    void DoOnExit() override;
    void Show(BoardViews& views) const override;

private:
    ChipColor GetRandomColorForLightning() const;               // NONE when the board has no colour
    void DestroyChipsOfColor(ChipColor color);
    void GenerateBonusesOfTypeAndActivate(BonusType type, size_t countMax);
    Cell& main;
    const HitReason& reason;
};

// A beam: its piece is frozen at once and struck when all beams have landed.
class FreezeAndDestroyCellByLightning_LogicProcess : public LogicProcessTimedBase {
public:
    FreezeAndDestroyCellByLightning_LogicProcess(GameCore& core, Point lightningPos, Cell& cell, float delay);
    void DoOnEnter() override;
    void DoOnExit() override;
    void Show(BoardViews& views) const override;
    ChipColor GetColor() const { return cell.Chip ? cell.Chip->Color : ChipColor::NONE; }

private:
    const Point lightningPos;
    Cell& cell;
    Chip* chip = nullptr;
    const float delay;                                          // of what is seen
};

// Turns a piece into a bonus, which goes off after a while.
class CreateBonusByLightning_LogicProcess : public LogicProcessTimedBase {
public:
    CreateBonusByLightning_LogicProcess(GameCore& core, Point lightningPos, Cell& cell, BonusType type, float remainTime);
    void DoOnExit() override;
    void Show(BoardViews& views) const override;

private:
    const Point lightningPos;
    Cell& cell;
    Chip* const chip;
    const bool spreadJam;
};

// The lightning's own end.
class DestroyLightningChipModelLogicProcess : public LogicProcessTimedBase {
public:
    DestroyLightningChipModelLogicProcess(GameCore& core, ChipModelBase& model);
    bool CheckPreconditions() override;
    void DoOnEnter() override;
    void DoOnExit() override;
    void Show(BoardViews& views) const override;

private:
    ChipModelBase& model;
};
