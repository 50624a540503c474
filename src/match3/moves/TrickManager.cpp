#include "match3/moves/TrickManager.h"
#include "match3/board/BoardProcesses.h"
#include "match3/mechanics/Birds.h"
#include "match3/mechanics/Walls.h"
#include "match3/moves/Explosions.h"
#include "match3/moves/HitCell.h"
#include "match3/moves/Swap.h"

namespace {

struct UseTrickHammer_LogicProcess : LogicProcessTimedBase {
    UseTrickHammer_LogicProcess(GameCore& core, Point pos) : LogicProcessTimedBase(core, 1), pos(pos) {}
    void DoOnEnter() override { core.Start<DisableInput_LogicProcess>(); }
    void DoOnExit() override {
        core.PlaySound(BoardSound::hammer);
        AddChildProcess(core.Make<ExplodeBomb_LogicProcess>(pos, Constants::PlaneActivateRadius, "Prefabs/Match3Fx/PREF_FX_ActivatePlane",
                                                            false, HitReasonType::UseHammerBombExplodeWave));
    }
    void Show(BoardViews& views) const override {
        views.Show({.kind = Visual::Kind::strike, .frames = DurationFrames(), .to = pos, .tool = TrickId::hammer});
    }
    const Point pos;
};

struct UseTrickPick_LogicProcess : LogicProcessTimedBase {
    UseTrickPick_LogicProcess(GameCore& core, Cell& cell) : LogicProcessTimedBase(core, 1.5f), cell(cell) {}
    void DoOnEnter() override { core.Start<DisableInput_LogicProcess>(); }
    void DoOnExit() override {
        core.Start<HitCell_LogicProcess>(cell, HitReasons::Plain(core, HitReasonType::TrickPick, cell.Pos));
        core.Start<EnableInput_LogicProcess>();
    }
    void Show(BoardViews& views) const override {
        views.Show({.kind = Visual::Kind::strike, .frames = DurationFrames(), .to = cell.Pos, .tool = TrickId::pick});
    }
    Cell& cell;
};

struct DestroyHandProcess : LogicProcessTimedBase {
    explicit DestroyHandProcess(GameCore& core) : LogicProcessTimedBase(core, 0.7f) {}
    void Show(BoardViews& views) const override { views.Show({.kind = Visual::Kind::releaseHand, .frames = DurationFrames()}); }
};

// Swaps two pieces with the trick "hand". They stay swapped even if that makes no match.
struct UseTrickHand_LogicProcess : LogicProcessTimedBase {
    UseTrickHand_LogicProcess(GameCore& core, Cell& cell1, Cell& cell2, bool singleAction)
        : LogicProcessTimedBase(core, singleAction ? 1 : Constants::Timing_SwapChipProcess),
          cell1(cell1),
          cell2(cell2),
          singleAction(singleAction) {}
    bool CheckPreconditions() override { return cell1.Chip && cell2.Chip; }
    void DoOnEnter() override {
        cell1.AddState(CellState::LOCK_FROM_FALL_IN_ME);
        cell2.AddState(CellState::LOCK_FROM_FALL_IN_ME);
        swapped.Exchange(cell1, cell2);
        core.InputManager.SetIsSwapping(true);
    }
    void DoOnExit() override {
        core.MatchManager.RequestCheck();
        swapped.Release();
        core.InputManager.SetIsSwapping(false);
        cell1.RemoveState(CellState::LOCK_FROM_FALL_IN_ME);
        cell2.RemoveState(CellState::LOCK_FROM_FALL_IN_ME);
        core.FallManager.FallFlag = true; // one of the pieces may be above an empty cell now
        core.OnGridStableManagers.BirdManager.RunDestroyIfNeeded(*this, cell1, cell2);
        EnqueueAsNextSerialAfterThis(core.Make<DestroyHandProcess>());
    }
    void Show(BoardViews& views) const override {
        views.Show(
            {.kind = Visual::Kind::swapByHand, .frames = DurationFrames(), .from = cell1.Pos, .to = cell2.Pos, .isDragged = singleAction});
    }
    Cell &cell1, &cell2;
    SwappedChips swapped;
    const bool singleAction;
};

}

void TrickManager::OnTrickClicked(TrickId id) {
    if (core.OnGridStableManagers.IsWaitingForStable || !core.InputManager.IsInputAllowed()) return;
    if (state == State::HINT) return CancelUseTrickMode();
    if (core.Context.player->TrickCount(id) == 0) {
        core.Context.screens->OfferTrick(id);
        core.InputManager.SetInputStateCommon(); // so that no piece stays selected behind the offer
        Match3EventManager::OnEvent({.kind = Match3Event::TrickUsed});
        return core.HintManager.RenewHint();
    }
    if (state != State::NONE) return;
    state = State::HINT;
    core.Context.screens->ShowTrickHint(id);
    core.Context.screens->ShadeBackground();
    if (id == TrickId::hand) core.InputManager.SetInputStateUseHandTrick1();
    else core.InputManager.SetInputStateUseSimpleTrick(id);
    Match3EventManager::OnEvent({.kind = Match3Event::TrickClicked});
}

void TrickManager::CancelUseTrickMode() { Leave(false); }
void TrickManager::Leave(bool keepHand) {
    if (state == State::HINT) {
        Match3EventManager::OnEvent({.kind = Match3Event::TrickUsed});
        state = State::CANCELLING;
        core.InputManager.SetInputStateCommon();
        core.Context.screens->HideTrickHint();
        core.Context.screens->UnShadeBackground([this] { state = State::NONE; });
    }
    core.HintManager.RenewHint();
    if (!std::exchange(hand, Point::NaN()).IsNaN() && !keepHand) core.Start<DestroyHandProcess>();
}

// ---- targets

static const Chip* ChipAt(GameCore& core, Point pos) {
    const Cell* cell = core.Grid.GetCellSafe(pos);
    return cell ? cell->Chip : nullptr;
}
bool TrickManager::CanUseTrickHammerOnPos(Point pos) const { return ChipAt(core, pos) && ChipAt(core, pos)->AllHave(Trait::Hammer); }
bool TrickManager::CanUseTrickPickOnPos(Point pos) const { return ChipAt(core, pos) && ChipAt(core, pos)->AllHave(Trait::Pick); }
bool TrickManager::CanUseTrickHandOnPos(Point pos) const { return ChipAt(core, pos) && ChipAt(core, pos)->AllHave(Trait::Hand); }
bool TrickManager::CanUseTrickHandBetween(Point pos, Point neighbour) const {
    return CanUseTrickHandOnPos(neighbour) && !core.WallManager.HasWallBetweenCells(pos, neighbour);
}

// ---- use

bool TrickManager::Spend(TrickId id) {
    if (!core.Context.commands->SpendTrick(id)) return false;
    core.Context.reports->TrickSpent(id);
    core.HintManager.HideHint();
    core.OnGridStableManagers.IsWaitingForStable = true;
    return true;
}

void TrickManager::UseSimpleTrick(TrickId id, Point pos) {
    CancelUseTrickMode();
    if (id == TrickId::pick && CanUseTrickPickOnPos(pos) && Spend(id)) core.Start<UseTrickPick_LogicProcess>(core.Grid.GetCell(pos));
    if (id == TrickId::hammer && CanUseTrickHammerOnPos(pos) && Spend(id)) core.Start<UseTrickHammer_LogicProcess>(pos);
}

void TrickManager::TrickHand_OnFirstClick(Point pos) {
    Match3EventManager::OnEvent({.kind = Match3Event::TrickUsed});
    if (!CanUseTrickHandOnPos(pos)) return;
    hand = pos;
    auto can = [&](Direction dir) { return CanUseTrickHandBetween(pos, pos + Offset(dir)); };
    core.InputManager.SetInputStateUseHandTrick2(pos,
                                                 {can(Direction::LEFT), can(Direction::TOP), can(Direction::RIGHT), can(Direction::DOWN)});
}
void TrickManager::TrickHand_OnSecondClick(Point pos1, Point pos2) {
    const float distance = Point::Distance(pos1, pos2);
    if (distance >= 0.01f && distance <= 1 && CanUseTrickHandBetween(pos1, pos2)) UseTrickHand(pos1, pos2, false);
}
void TrickManager::TrickHand_OnSwap(Point pos1, Point pos2) {
    const float distance = Point::Distance(pos1, pos2);
    if (distance >= 0.01f && distance <= 1 && CanUseTrickHandBetween(pos1, pos2) && CanUseTrickHandOnPos(pos1))
        UseTrickHand(pos1, pos2, true);
}
void TrickManager::UseTrickHand(Point pos1, Point pos2, bool singleAction) {
    Leave(true);
    if (Spend(TrickId::hand)) core.Start<UseTrickHand_LogicProcess>(core.Grid.GetCell(pos1), core.Grid.GetCell(pos2), singleAction);
}
