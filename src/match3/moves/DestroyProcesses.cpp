#include "match3/moves/DestroyProcesses.h"
#include "match3/board/GameCore.h"

void DestroyChipModel_LogicProcess::DoOnEnter() {
    SetTimer(Constants::Timing_SimpleMatchDestroyingChip);
    const bool fliesToGoal = core.LevelTasksProgress.OnChipModelDestroyed(*model.rootChip.TopModel);
    if (fliesToGoal) type = DestroyVisualType::IMMIDIATE;
    RemoveTopLayer();
}
void DestroyChipModel_LogicProcess::RemoveTopLayer() {
    Chip& chip = model.rootChip;
    removed = chip.TopModel;
    Match3EventManager::OnEvent({.kind = Match3Event::ChipModelDestroyed, .ChipModel = removed});
    chip.RemoveTopModel();
    chipDestroyed = chip.Models.empty();
    if (chipDestroyed) core.Start<DestroyChip_LogicProcess>(core.Grid.GetCell(chip.Pos));
    else chip.AddState(ChipState::BORNING);
}
void DestroyChipModel_LogicProcess::DoOnExit() {
    Chip& chip = model.rootChip;
    if (!chipDestroyed) {
        chip.RemoveState(ChipState::BORNING);
        if (chip.TopModel) chip.TopModel->OnBecameTopModel();
    }
    core.FallManager.FallFlag = true;
    core.MatchManager.RequestCheck();
}
void DestroyChipModel_LogicProcess::Show(BoardViews& views) const {
    views.Show({.kind = Visual::Kind::destroyLayer,
                .chip = model.rootChip.number,
                .layer = removed->number,
                .to = model.rootChip.Pos,
                .effect = fx,
                .destroyType = type});
}

DestroyChip_LogicProcess::DestroyChip_LogicProcess(GameCore& core, Cell& cell)
    : LogicProcessTimedBase(core, Constants::Timing_SimpleMatchDestroyingChip),
      cell(cell) {}
void DestroyChip_LogicProcess::DoOnEnter() {
    chip = std::exchange(cell.Chip, nullptr);
    cell.AddState(CellState::LOCK_FROM_FALL_IN_ME);
    cell.AddState(CellState::VALID_FOR_JAM_SPREAD);
}
void DestroyChip_LogicProcess::DoOnExit() {
    cell.RemoveState(CellState::LOCK_FROM_FALL_IN_ME);
    cell.RemoveState(CellState::VALID_FOR_JAM_SPREAD);
    core.FallManager.FallFlag = true;
}
void DestroyChip_LogicProcess::Show(BoardViews& views) const { views.Show({.kind = Visual::Kind::removeChip, .chip = chip->number}); }

void DecrementModelLevel_LogicProcess::DoOnExit() { core.MatchManager.RequestCheck(); }
void DecrementModelLevel_LogicProcess::Show(BoardViews& views) const {
    views.Show({.kind = Visual::Kind::weakenLayer, .chip = model.rootChip.number, .layer = model.number, .to = model.rootChip.Pos});
}
void IncrementModelLevel_LogicProcess::Show(BoardViews& views) const {
    views.Show({.kind = Visual::Kind::squash, .chip = model.rootChip.number});
}

void ReplaceChipProcess_LogicProcess::DoOnEnter() {
    if (cell.Chip) oldNumber = cell.Chip->number;
    cell.Chip = &newChip;
    newChip.Pos = cell.Pos;
    newChip.AddState(ChipState::FREEZED);
    newChip.AddState(ChipState::PROTECTED_FROM_HIT);
    Match3EventManager::OnEvent({.kind = Match3Event::BonusCreated, .ChipModel = newChip.TopModel});
}
void ReplaceChipProcess_LogicProcess::DoOnExit() {
    newChip.RemoveState(ChipState::FREEZED);
    newChip.RemoveState(ChipState::PROTECTED_FROM_HIT);
    core.FallManager.FallFlag = true; // the new piece may be above an empty cell
    core.HintManager.RenewHint();
}
void ReplaceChipProcess_LogicProcess::Show(BoardViews& views) const {
    views.Show({.kind = Visual::Kind::replace, .otherChip = oldNumber, .to = cell.Pos});
}
