#pragma once
#include "match3/board/Cell.h"
#include "match3/board/LogicProcess.h"
#include "match3/pieces/Layers.h"

// Removes the top layer of a piece, and the whole piece if that was its last layer. Does nothing while the piece is falling or
// being born.
class DestroyChipModel_LogicProcess : public LogicProcessTimedBase {
public:
    // fx: template of the effect to show; if empty, the layer's own template names the effect
    DestroyChipModel_LogicProcess(GameCore& core, ChipModelBase& model, DestroyVisualType type = DestroyVisualType::IMMIDIATE,
                                  const char* fx = "")
        : LogicProcessTimedBase(core),
          model(model),
          type(type),
          fx(fx) {}
    bool CheckPreconditions() override { return !model.rootChip.Is(ChipState::FALLING) && !model.rootChip.Is(ChipState::BORNING); }
    void DoOnEnter() override;
    void DoOnExit() override;
    void Show(BoardViews& views) const override;

protected:
    void RemoveTopLayer();
    ChipModelBase& model;
    DestroyVisualType type;
    const char* const fx;
    bool chipDestroyed = false;
    const ChipModelBase* removed = nullptr;
};

// Removes the piece from a cell. For a while nothing falls into the cell, but jam can still spread to it.
class DestroyChip_LogicProcess : public LogicProcessTimedBase {
public:
    DestroyChip_LogicProcess(GameCore& core, Cell& cell);
    bool CheckPreconditions() override { return cell.Chip != nullptr; }
    void DoOnEnter() override;
    void DoOnExit() override;
    void Show(BoardViews& views) const override;

private:
    Cell& cell;
    const Chip* chip = nullptr;
};

class DecrementModelLevel_LogicProcess : public LogicProcessTimedBase {
public:
    explicit DecrementModelLevel_LogicProcess(GameCore& core, ChipModelMultiLevelBase& model, float duration = 0.5f)
        : LogicProcessTimedBase(core, duration),
          model(model) {}
    void DoOnEnter() override { model.DecrementLevel(); }
    void DoOnExit() override;
    void Show(BoardViews& views) const override;

private:
    ChipModelMultiLevelBase& model;
};

struct IncrementModelLevel_LogicProcess : LogicProcessTimedBase {
    IncrementModelLevel_LogicProcess(GameCore& core, ChipModelMultiLevelBase& model) : LogicProcessTimedBase(core, 0.5f), model(model) {}
    void DoOnEnter() override { model.IncrementLevel(); }
    void Show(BoardViews& views) const override;
    ChipModelMultiLevelBase& model;
};

// Replaces a piece by a new bonus: one made by a rainbow, a booster, or a move that was left at the end of the level.
class ReplaceChipProcess_LogicProcess : public LogicProcessTimedBase {
public:
    ReplaceChipProcess_LogicProcess(GameCore& core, Cell& cell, Chip& newChip)
        : LogicProcessTimedBase(core, 0.5f),
          cell(cell),
          newChip(newChip) {}
    void DoOnEnter() override;
    void DoOnExit() override;
    void Show(BoardViews& views) const override;

private:
    Cell& cell;
    Chip& newChip;
    int oldNumber = 0;
};
