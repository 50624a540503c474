#include "match3/mechanics/FoxRoad.h"
#include "match3/board/BoardHash.h"
#include "match3/board/BoardProcesses.h"
#include "match3/mechanics/Walls.h"
#include "match3/moves/DestroyProcesses.h"
#include "match3/moves/Swap.h"

LAYER_CLASS(ChipModelFox)
LAYER_CLASS(ChipModelFoxMove)

static FoxRoadManager& Road(GameCore& core) { return core.OnGridStableManagers.FoxRoadManager; }
static Point StepOf(FoxDirectionType direction) {
    switch (direction) {
    case FoxDirectionType::TOP: return {0, -1};
    case FoxDirectionType::RIGHT: return {1, 0};
    case FoxDirectionType::DOWN: return {0, 1};
    default: return {-1, 0};
    }
}

namespace {

struct CollectFoxMove_LogicProcess : LogicProcessTimedBase {
    CollectFoxMove_LogicProcess(GameCore& core, const Chip& paw, const Chip& fox) : LogicProcessTimedBase(core, 0.6f), paw(paw), fox(fox) {}
    void DoOnEnter() override { Road(core).IsEating = true; }
    void DoOnExit() override {
        core.PlaySound(BoardSound::getPaw);
        Road(core).OnFoxMoveChipDestroyed();
    }
    void Show(BoardViews& views) const override {
        views.Show({.kind = Visual::Kind::paw, .frames = DurationFrames(), .chip = paw.number, .from = paw.Pos, .to = fox.Pos});
    }
    const Chip &paw, &fox;
};

// Swaps the fox and the piece in the next cell, if that piece can be moved.
struct MoveSwapFox_LogicProcess : LogicProcessTimedBase {
    MoveSwapFox_LogicProcess(GameCore& core, Cell& cell1, Cell& cell2, bool showBump)
        : LogicProcessTimedBase(core),
          cell1(cell1),
          cell2(cell2),
          showBump(showBump) {}
    bool CheckPreconditions() override { return cell1.Chip && cell1.Chip->TopIs(LayerKind::FOX); }
    void DoOnEnter() override {
        wasEating = Road(core).IsEating;
        SetTimer(Constants::FoxMoveDurationSimple + (wasEating ? Constants::FrogEatingDuration : 0));
        isSwapping = !cell2.Chip || cell2.Chip->IsValidForFoxMoveSwap();
        if (isSwapping) swapped.Exchange(cell1, cell2);
        if (isSwapping || showBump) Road(core).IsEating = false;
    }
    void DoOnExit() override {
        if (!isSwapping) return;
        core.PlaySound(BoardSound::moveFrog);
        swapped.Release();
        core.FallManager.FallFlag = true;
        core.MatchManager.RequestCheck();
    }
    void Show(BoardViews& views) const override {
        if (!isSwapping && !showBump) return; // the fox has already shown that it can't move on
        views.Show({.kind = isSwapping ? Visual::Kind::jump : Visual::Kind::foxBumps,
                    .frames = DurationFrames(),
                    .chip = isSwapping ? swapped.chip2->number : cell1.Chip->number,
                    .otherChip = isSwapping && swapped.chip1 ? swapped.chip1->number : 0,
                    .from = cell1.Pos,
                    .to = cell2.Pos,
                    .delay = wasEating ? Constants::FrogEatingDuration : 0});
    }
    Cell &cell1, &cell2;
    const bool showBump;
    bool isSwapping = false, wasEating = false;
    SwappedChips swapped;
};

struct MoveMergeTargetFox_LogicProcess : LogicProcessTimedBase {
    MoveMergeTargetFox_LogicProcess(GameCore& core, Cell& cell1, Cell& cell2)
        : LogicProcessTimedBase(core, Constants::FoxMoveDurationSimple),
          fox(cell1.Chip),
          target(cell2.Chip),
          from(cell1.Pos),
          to(cell2.Pos) {}
    bool CheckPreconditions() override { return fox && target; }
    void DoOnEnter() override {
        fox->AddState(ChipState::SWAPING);
        target->AddState(ChipState::SWAPING);
    }
    void DoOnExit() override {
        fox->RemoveState(ChipState::SWAPING);
        target->RemoveState(ChipState::SWAPING);
        core.Start<DestroyChipModel_LogicProcess>(*fox->TopModel);
        core.Start<DestroyChipModel_LogicProcess>(*target->TopModel);
        core.FallManager.FallFlag = true;
    }
    void Show(BoardViews& views) const override {
        views.Show({.kind = Visual::Kind::foxEntersDen, .frames = DurationFrames(), .chip = fox->number, .from = from, .to = to});
    }
    Chip *const fox, *const target;
    const Point from, to;
};

// Each paw that the player has collected moves the fox one step along its road. This process makes one step, waits until the
// board is at rest and starts again, as long as there are paws and the road continues.
struct CheckMoveFox_LogicProcess : ImmidiateProcessBase {
    CheckMoveFox_LogicProcess(GameCore& core, bool showBump) : ImmidiateProcessBase(core), showBump(showBump) {}
    bool CheckPreconditions() override {
        const Chip* fox = Road(core).Fox();
        if (!fox || !Road(core).CheckNeedAnyGrow()) return false;
        cell1 = core.Grid.GetCellSafe(fox->Pos);
        cell2 = core.Grid.GetCellSafe(Road(core).GetNextRoadCell(fox->Pos));
        return cell1 && cell2 && !core.WallManager.HasWallBetweenCells(cell1->Pos, cell2->Pos);
    }
    void DoOnEnter() override {
        bool showNextBump = showBump;
        if (cell2->Chip && cell2->Chip->TopIs(LayerKind::FOXTARGET)) {
            AddChildProcess(core.Make<MoveMergeTargetFox_LogicProcess>(*cell1, *cell2));
        } else {
            AddChildProcess(core.Make<MoveSwapFox_LogicProcess>(*cell1, *cell2, showBump));
            if (!cell2->Chip || !cell2->Chip->IsValidForFoxMoveSwap()) showNextBump = false;
        }
        Road(core).SpendCollectedMove();
        LogicProcessBase& wait = core.Make<WaitForFieldStable_LogicProcess>();
        wait.NextProcess = &core.Make<CheckMoveFox_LogicProcess>(showNextBump);
        EnqueueAsNextSerialAfterThis(wait);
    }
    const bool showBump;
    Cell *cell1 = nullptr, *cell2 = nullptr;
};

}

void ChipModelFox::OnChangedPosition() { Road(Core()).SetNeedCheckWinFlag(); }
void ChipModelFoxMove::OnDestroy(const HitReason& reason) {
    if (const Chip* fox = Road(Core()).Fox()) Core().Start<CollectFoxMove_LogicProcess>(rootChip, *fox);
    ChipModelColor::OnDestroy(reason);
}

void FoxRoadManager::OnLevelLoaded() {
    core.Grid.ForeachExistingChip([this](Chip& chip) {
        if (chip.Has(LayerKind::FOX)) fox = &chip;
        if (chip.Has(LayerKind::FOXTARGET)) target = &chip;
    });
    std::vector<TunerFoxRoad> drawn;
    for (int x = 0; x < core.Grid.Width; ++x)
        for (int y = 0; y < core.Grid.Height; ++y)
            if (auto direction = core.LevelStructure.GetTunerFoxRoad(x, y); direction != FoxDirectionType::NONE)
                drawn.push_back({{x, y}, direction});
    if (!fox) {
        roads = std::move(drawn);
        return;
    }
    for (Point at = fox->Pos; !HasFoxRoad(at);) { // a road that returns to itself ends there
        auto cell = std::ranges::find(drawn, at, &TunerFoxRoad::Pos);
        if (cell == drawn.end()) break;
        roads.push_back(*cell);
        at = at + StepOf(cell->Direction);
    }
}
Point FoxRoadManager::GetNextRoadCell(Point pos) const {
    auto there = std::ranges::find(roads, pos, &TunerFoxRoad::Pos);
    return there == roads.end() || there + 1 == roads.end() ? Point::NaN() : (there + 1)->Pos;
}
LogicProcessBase& FoxRoadManager::GetFoxMoveProcess() { return core.Make<CheckMoveFox_LogicProcess>(true); }

void FoxRoadManager::CheckFoxOnTarget() {
    if (!std::exchange(needCheck, false) || !fox || !target) return;
    if (fox->IsIdle() && fox->Pos == target->Pos) core.Start<DestroyChipModel_LogicProcess>(*fox->TopModel);
}
void FoxRoadManager::AddTo(BoardHash& hash) const {
    hash.Add(collected);
    hash.Add(needCheck);
    hash.Add(IsEating);
    hash.Add(fox != nullptr);
}
