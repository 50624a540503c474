#pragma once
#include "match3/board/GameCore.h"

// A rainbow ("lightning" in the code) goes off. It hits all pieces of a colour or, if it was swapped with another bonus, turns them
// into bonuses of that kind.
class ActivateLightning_LogicProcess : public LogicProcessTimedBase {
public:
    ActivateLightning_LogicProcess(GameCore& core, Point pos, const HitReason& reason);
    void DoOnEnter() override;
    void DoOnExit() override;
    void Show(BoardViews& views) const override;

private:
    // The pieces of this colour that the rainbow can hit or, with makesBonuses, turn into bonuses.
    std::vector<Cell*> TargetsOf(ChipColor color, bool makesBonuses) const;
    ChipColor GetRandomColorForLightning(bool makesBonuses) const; // NONE if the board has no coloured piece
    void DestroyChipsOfColor(ChipColor color);
    void GenerateBonusesOfTypeAndActivate(BonusType type, size_t countMax);
    Cell& main;
    const HitReason& reason;
};

// A beam from the rainbow to a piece. The piece is frozen immediately, and hit when all beams have arrived.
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
    const float delay; // seconds until the beam becomes visible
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

// Removes the rainbow itself.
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
