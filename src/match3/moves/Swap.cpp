#include "match3/moves/Swap.h"
#include "match3/board/Layers.h"
#include "match3/moves/HitCell.h"

void SwappedChips::Exchange(Cell& cell1, Cell& cell2) {
    std::swap(cell1.Chip, cell2.Chip);
    chip1 = cell1.Chip;
    chip2 = cell2.Chip;
    for (Cell* cell : {&cell1, &cell2}) {
        if (!cell->Chip) continue;
        ++cell->Chip->core.PiecesVersion;
        cell->Chip->Pos = cell->Pos;
        cell->Chip->AddState(ChipState::SWAPING);
    }
}
void SwappedChips::Release() {
    for (Chip* chip : {chip1, chip2}) {
        if (!chip) continue;
        chip->RemoveState(ChipState::SWAPING);
        chip->OnChangedPosition();
    }
}

void SwapChip_LogicProcess::DoOnEnter() {
    cell1.AddState(CellState::LOCK_FROM_FALL_IN_ME);
    cell2.AddState(CellState::LOCK_FROM_FALL_IN_ME);
    SwappedChips swapped;
    swapped.Exchange(cell1, cell2);
    chip1 = swapped.chip1;
    chip2 = swapped.chip2;
    if (reason == SwapReason::PLAYER) core.InputManager.SetIsSwapping(true);
}

void SwapChip_LogicProcess::DoOnExit() {
    core.MatchManager.Ask();
    SwappedChips swapped;
    swapped.chip1 = chip1;
    swapped.chip2 = chip2;
    swapped.Release();
    if (reason == SwapReason::PLAYER) {
        HandleResult();
        core.InputManager.SetIsSwapping(false);
    } else {
        core.FallManager.FallFlag = true;
    }
    cell1.RemoveState(CellState::LOCK_FROM_FALL_IN_ME);
    cell2.RemoveState(CellState::LOCK_FROM_FALL_IN_ME);
    core.OnGridStableManagers.BirdManager.RunDestroyIfNeeded(*this, cell1, cell2);
}

void SwapChip_LogicProcess::HandleResult() {
    Chip *x1 = cell1.Chip, *x2 = cell2.Chip;                // x2: the piece that the player moved
    auto bonusOf = [](const Chip* chip) { return chip ? chip->GetBonusType() : BonusType::NONE; };
    const BonusType b1 = bonusOf(x1), b2 = bonusOf(x2);
    auto isSimple = [](BonusType type) { return type != BonusType::NONE && type != BonusType::LIGHTNING; };
    auto says = [](const Chip* chip, uint64_t answer) { return chip && chip->TopSays(answer); };
    auto top = [](const Chip* chip) { return chip ? chip->TopModel : nullptr; };

    auto activate = [&](Cell& hit, Point target, const Chip* partner, bool isBonus) {
        SpreadJamByMoveBonus();
        AddChildProcess(core.Make<HitCell_LogicProcess>(hit, HitReasons::Swap(core, target, top(partner), isBonus)));
        core.OnMoveMade(cell1.Pos, cell2.Pos);
    };
    if (isSimple(b1) && says(x2, Answer::ActivateBonusBySwap)) activate(cell1, cell1.Pos, x2, true);
    else if (isSimple(b2) && (!x1 || says(x1, Answer::ActivateBonusBySwap))) activate(cell2, cell2.Pos, x1, true);
    else if (b1 == BonusType::LIGHTNING && x2 && x2->Color != ChipColor::NONE && says(x2, Answer::ActivateLightningBySwap))
        activate(cell1, cell1.Pos, x2, false);
    else if (b2 == BonusType::LIGHTNING && says(x1, Answer::ActivateLightningBySwap)) activate(cell2, cell2.Pos, x1, false);
    else if (b1 == BonusType::LIGHTNING && says(x2, Answer::ActivateLightningBySwap)) activate(cell2, cell1.Pos, x2, false);
    else if (b1 == BonusType::NONE && b2 == BonusType::NONE && core.MatchManager.HasAnyMatchWithCell(cell1.Pos, cell2.Pos))
        core.OnMoveMade(cell1.Pos, cell2.Pos);
    else SwapBack();
}

void SwapChip_LogicProcess::SpreadJamByMoveBonus() {
    const bool jam1 = core.JamManager.JamExists(cell1.Pos), jam2 = core.JamManager.JamExists(cell2.Pos);
    if (jam1 && !jam2) AddChildProcess(core.Make<CreateJam_LogicProcess>(cell2.Pos));
    if (jam2 && cell1.Chip && !jam1) AddChildProcess(core.Make<CreateJam_LogicProcess>(cell1.Pos));
}

void SwapChip_LogicProcess::SwapBack() {
    core.PlaySound(BoardSound::swapWrong);
    core.DoSwap(cell1, cell2, SwapReason::SWAP_BACK);
    Match3EventManager::OnEvent({.kind = Match3Event::TutorSwapBack});
}

void SwapChip_LogicProcess::Show(BoardViews& views) const {
    views.Tell({.kind = Visual::Kind::swap,
                .frames = DurationFrames(),
                .chip = chip2 ? chip2->number : 0,
                .otherChip = chip1 ? chip1->number : 0,
                .from = cell1.Pos,
                .to = cell2.Pos});
}
void SetSelectedChip_LogicProcess::Show(BoardViews& views) const { views.Tell({.kind = Visual::Kind::select, .to = pos}); }

void BounceChip_LogicProcess::DoOnEnter() {
    chip = cell.Chip;
    cell.AddState(CellState::LOCK_FROM_FALL_IN_ME);
    chip->AddState(ChipState::SWAPING);
    passesBefore = core.FallManager.PassesMade();
    checksBefore = core.MatchManager.ChecksMade();
}
void BounceChip_LogicProcess::DoOnExit() {
    cell.RemoveState(CellState::LOCK_FROM_FALL_IN_ME);
    chip->RemoveState(ChipState::SWAPING);
    // A fall or a match check that ran in the meantime has left this piece out.
    if (core.FallManager.PassesMade() != passesBefore) core.FallManager.FallFlag = true;
    if (core.MatchManager.ChecksMade() != checksBefore) core.MatchManager.Ask();
}
void BounceChip_LogicProcess::Show(BoardViews& views) const {
    views.Tell({.kind = Visual::Kind::bounce, .frames = DurationFrames(), .chip = chip->number, .from = cell.Pos, .to = target});
}
