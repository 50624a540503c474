#pragma once
#include "match3/board/GameCore.h"

// Small processes that serve the whole board.

// Does nothing. It is the head of a chain of processes, so that the chain can also be empty.
struct EmptyProcess : ImmidiateProcessBase {
    using ImmidiateProcessBase::ImmidiateProcessBase;
};

// Sets a state on one or two cells for some time, and then lets pieces fall again.
struct SetCellStateProcess : LogicProcessTimedBase {
    SetCellStateProcess(GameCore& core, Cell& cell, Cell* another, CellState state, float duration)
        : LogicProcessTimedBase(core, duration),
          cell(cell),
          another(another),
          state(state) {}
    void DoOnEnter() override {
        cell.AddState(state);
        if (another) another->AddState(state);
    }
    void DoOnExit() override {
        cell.RemoveState(state);
        if (another) another->RemoveState(state);
        core.FallManager.FallFlag = true;
    }
    Cell& cell;
    Cell* const another;
    const CellState state;
};

// Sets a state on a piece for some time, even if the piece moves, and then lets pieces fall again.
struct SetChipStateProcess : LogicProcessTimedBase {
    SetChipStateProcess(GameCore& core, Chip& chip, ChipState state, float duration, bool alsoFrozen = false)
        : LogicProcessTimedBase(core, duration),
          chip(chip),
          state(state),
          alsoFrozen(alsoFrozen) {}
    void DoOnEnter() override {
        if (alsoFrozen) chip.AddState(ChipState::FREEZED);
        chip.AddState(state);
    }
    void DoOnExit() override {
        if (alsoFrozen) chip.RemoveState(ChipState::FREEZED);
        chip.RemoveState(state);
        core.FallManager.FallFlag = true;
    }
    Chip& chip;
    const ChipState state;
    const bool alsoFrozen;
};

struct EnableInput_LogicProcess : ImmidiateProcessBase {
    EnableInput_LogicProcess(GameCore& core, bool on = true) : ImmidiateProcessBase(core), on(on) {}
    void DoOnEnter() override { core.InputManager.IsActive = on; }
    const bool on;
};
struct DisableInput_LogicProcess : EnableInput_LogicProcess {
    explicit DisableInput_LogicProcess(GameCore& core) : EnableInput_LogicProcess(core, false) {}
};

// Ends as soon as nothing else moves on the board. Use it as the successor of another process, never as a child.
struct WaitForFieldStable_LogicProcess : LogicProcessConditionBase {
    using LogicProcessConditionBase::LogicProcessConditionBase;
    bool IsComplete() override { return core.ProcessManager.FieldIsStable(this); }
};
