#include "match3/moves/Swap.h"
#include "match3/mechanics/Birds.h"
#include "match3/mechanics/JamManager.h"
#include "match3/moves/HitCell.h"
#include "match3/pieces/Layers.h"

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

static bool IsBonus(const Chip* chip) { return chip && chip->IsBonus(); }
bool SwapChip_LogicProcess::IsPlain() const { return !IsBonus(cell1.Chip) && !IsBonus(cell2.Chip); }
bool SwapChip_LogicProcess::CheckIsCompleteSelf() {
    auto waits = [this] { return reason == SwapReason::PLAYER && IsPlain() && core.MatchManager.SwapWaits(cell1.Pos, cell2.Pos); };
    return isCompleteSelf = LogicProcessTimedBase::CheckIsCompleteSelf() && !waits();
}

void SwapChip_LogicProcess::DoOnExit() {
    core.MatchManager.RequestCheck();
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

static bool IsLightning(const Chip* chip) { return chip && chip->GetBonusType() == BonusType::LIGHTNING; }
static bool IsSimpleBonus(const Chip* chip) { return IsBonus(chip) && !IsLightning(chip); }
static bool Allows(const Chip* partner, uint64_t trait) { return partner && partner->TopHas(trait); }

// The first rule that applies decides. Two bonuses never get here: they merge.
void SwapChip_LogicProcess::HandleResult() {
    const Chip* moved = cell2.Chip; // the piece that the player has moved
    const Chip* other = cell1.Chip; // the piece that changed places with `moved`; null if there was none

    // A simple bonus goes off in its new cell, whichever of the two pieces it is.
    if (IsSimpleBonus(other) && Allows(moved, Trait::ActivateBonusBySwap)) return SetOff(cell1, cell1.Pos, moved);
    if (IsSimpleBonus(moved) && (!other || Allows(other, Trait::ActivateBonusBySwap))) return SetOff(cell2, cell2.Pos, other);

    // A rainbow ("lightning" in the code) hits all pieces of its partner's colour. A partner without a colour is hit itself.
    if (IsLightning(other) && Allows(moved, Trait::ActivateLightningBySwap))
        return SetOff(moved->Color != ChipColor::NONE ? cell1 : cell2, cell1.Pos, moved);
    if (IsLightning(moved) && Allows(other, Trait::ActivateLightningBySwap)) return SetOff(cell2, cell2.Pos, other);

    // Plain pieces stay if they make a match. Any other swap is undone.
    if (IsPlain() && core.MatchManager.FindSwapMatches(cell1.Pos, cell2.Pos)) core.OnMoveMade(cell1.Pos, cell2.Pos);
    else SwapBack();
}

void SwapChip_LogicProcess::SetOff(Cell& cell, Point source, const Chip* partner) {
    SpreadJamByMoveBonus();
    const HitReason& reason = HitReasons::Swap(core, source, partner ? partner->TopModel : nullptr, IsSimpleBonus(cell.Chip));
    AddChildProcess(core.Make<HitCell_LogicProcess>(cell, reason));
    core.OnMoveMade(cell1.Pos, cell2.Pos);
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
    views.Show({.kind = Visual::Kind::swap,
                .frames = DurationFrames(),
                .chip = chip2 ? chip2->number : 0,
                .otherChip = chip1 ? chip1->number : 0,
                .from = cell1.Pos,
                .to = cell2.Pos});
}
void SetSelectedChip_LogicProcess::Show(BoardViews& views) const { views.Show({.kind = Visual::Kind::select, .to = pos}); }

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
    // Falls and match checks ignored this piece while it bounced, so those that ran in the meantime are repeated.
    if (core.FallManager.PassesMade() != passesBefore) core.FallManager.FallFlag = true;
    if (core.MatchManager.ChecksMade() != checksBefore) core.MatchManager.RequestCheck();
}
void BounceChip_LogicProcess::Show(BoardViews& views) const {
    views.Show({.kind = Visual::Kind::bounce, .frames = DurationFrames(), .chip = chip->number, .from = cell.Pos, .to = target});
}
