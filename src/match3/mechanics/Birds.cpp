#include "match3/mechanics/Birds.h"
#include "match3/board/BoardHash.h"
#include "match3/board/BoardProcesses.h"
#include "match3/mechanics/Walls.h"
#include "match3/moves/DestroyProcesses.h"
#include "match3/moves/Swap.h"
#include "match3/pieces/LogicFactory.h"

LAYER_CLASS(ChipModelBirdMove)

static BirdManager& Birds(GameCore& core) { return core.OnGridStableManagers.BirdManager; }
static Chip* FirstBird(const Grid& grid) {
    return grid.GetChipByFunc([](const Chip& chip) { return chip.Has(LayerKind::BIRD); });
}

namespace {

struct CollectBirdMove_LogicProcess : LogicProcessTimedBase {
    CollectBirdMove_LogicProcess(GameCore& core, const Chip& feather, const Chip& bird)
        : LogicProcessTimedBase(core, 0.6f),
          feather(feather),
          bird(bird) {}
    void DoOnExit() override {
        core.PlaySound(BoardSound::getFeather);
        Birds(core).OnBirdMoveChipDestroyed();
    }
    void Show(BoardViews& views) const override {
        views.Show(
            {.kind = Visual::Kind::feather, .frames = DurationFrames(), .chip = feather.number, .from = feather.Pos, .to = bird.Pos});
    }
    const Chip &feather, &bird;
};

struct BornBird_LogicProcess : LogicProcessTimedBase {
    BornBird_LogicProcess(GameCore& core, Cell& cell) : LogicProcessTimedBase(core, 0.5f), cell(cell) {}
    void DoOnEnter() override {
        bird = &LogicFactory::CreateChip(core, cell.Pos, LayerKind::BIRD);
        if (Chip* old = cell.Chip) {
            oldNumber = old->number;
            core.Start<DestroyChipModel_LogicProcess>(*old->TopModel); // does nothing if the piece is falling
            core.LevelTasksProgress.OnChipLost(*old);
        }
        cell.Chip = bird;
        bird->AddState(ChipState::FREEZED);
        bird->AddState(ChipState::PROTECTED_FROM_HIT);
        Birds(core).Reset(); // the feathers collected so far were for the previous bird
    }
    void DoOnExit() override {
        bird->RemoveState(ChipState::FREEZED);
        bird->RemoveState(ChipState::PROTECTED_FROM_HIT);
    }
    void Show(BoardViews& views) const override { views.Show({.kind = Visual::Kind::replace, .otherChip = oldNumber, .to = cell.Pos}); }
    Cell& cell;
    Chip* bird = nullptr;
    int oldNumber = 0;
};

struct CheckBirdBornProcess : ImmidiateProcessBase {
    using ImmidiateProcessBase::ImmidiateProcessBase;
    bool CheckPreconditions() override {
        if (core.LevelTasksProgress.IsComplete() || !core.LevelTasksProgress.BirdTaskExistsAndNotComplete() || FirstBird(core.Grid))
            return false;
        cell = Birds(core).GetRandomBirdBornPoint();
        return cell != nullptr;
    }
    void DoOnEnter() override { AddChildProcess(core.Make<BornBird_LogicProcess>(*cell)); }
    Cell* cell = nullptr;
};

struct MoveBird_LogicProcess : LogicProcessTimedBase {
    MoveBird_LogicProcess(GameCore& core, Cell& cell1, Cell& cell2) : LogicProcessTimedBase(core, 0.5f), cell1(cell1), cell2(cell2) {}
    bool CheckPreconditions() override {
        return cell1.Chip && cell1.Chip->TopIs(LayerKind::BIRD) && (!cell2.Chip || cell2.Chip->IsValidForBirdMoveSwap());
    }
    void DoOnEnter() override { swapped.Exchange(cell1, cell2); }
    void DoOnExit() override {
        core.PlaySound(BoardSound::moveBird);
        swapped.Release();
        core.MatchManager.RequestCheck();
        core.FallManager.FallFlag = true;
        Birds(core).RunDestroyIfNeeded(*this, cell1, cell2);
    }
    void Show(BoardViews& views) const override {
        views.Show({.kind = Visual::Kind::jump,
                    .frames = DurationFrames(),
                    .chip = swapped.chip2->number,
                    .otherChip = swapped.chip1 ? swapped.chip1->number : 0,
                    .from = cell1.Pos,
                    .to = cell2.Pos});
    }
    Cell &cell1, &cell2;
    SwappedChips swapped;
};

struct CheckBirdMove_LogicProcess : ImmidiateProcessBase {
    using ImmidiateProcessBase::ImmidiateProcessBase;
    bool CheckPreconditions() override {
        const Chip* bird = FirstBird(core.Grid);
        if (!bird || !Birds(core).CheckNeedAnyMove()) return false;
        from = core.Grid.GetCellSafe(bird->Pos);
        to = Birds(core).GetNextCell(*bird);
        if (!to) return true; // no cell is above the bird: it stays, but a feather is used up
        return (!to->Chip || to->Chip->IsValidForBirdMoveSwap()) && !core.WallManager.HasWallBetweenCells(from->Pos, to->Pos);
    }
    void DoOnEnter() override {
        if (to) AddChildProcess(core.Make<MoveBird_LogicProcess>(*from, *to));
        Birds(core).SpendCollectedMove();
        LogicProcessBase& wait = core.Make<WaitForFieldStable_LogicProcess>();
        wait.NextProcess = &core.Make<CheckBirdMove_LogicProcess>();
        EnqueueAsNextSerialAfterThis(wait);
    }
    Cell *from = nullptr, *to = nullptr;
};

}

void ChipModelBirdMove::OnDestroy(const HitReason& reason) {
    if (const Chip* bird = Birds(Core()).GetBird()) Core().Start<CollectBirdMove_LogicProcess>(rootChip, *bird);
    else Birds(Core()).OnBirdMoveChipDestroyed();
    ChipModelColor::OnDestroy(reason);
}

Chip* BirdManager::GetBird() const {
    auto birds = core.Grid.GetChipsByFunc([](const Chip& chip) { return chip.Has(LayerKind::BIRD); });
    RandomUtils::Shuffle(birds, core.Random);
    return birds.empty() ? nullptr : birds[0];
}
Cell* BirdManager::GetNextCell(const Chip& bird) const {
    for (int y = bird.Pos.Y - 1; y >= 0; --y)
        if (Cell* cell = core.Grid.GetCellSafe(bird.Pos.X, y)) return cell;
    return nullptr;
}
LogicProcessBase& BirdManager::GetBirdMoveProcess() {
    LogicProcessBase& first = core.Make<CheckBirdMove_LogicProcess>();
    first.EnqueueSerialProcessToTheEnd(core.Make<CheckBirdBornProcess>());
    return first;
}
Cell* BirdManager::GetRandomBirdBornPoint() const {
    if (!level.BirdBornPoints) return nullptr;
    std::vector<Cell*> free;
    for (auto* cell : core.Grid.GetAllExistingCells()) {
        if (!(*level.BirdBornPoints)[static_cast<size_t>(cell->Pos.X)][static_cast<size_t>(cell->Pos.Y)]) continue;
        if (!cell->Chip || cell->Chip->TopHas(Trait::ReplacedByBird)) free.push_back(cell);
    }
    return free.empty() ? nullptr : RandomUtils::GetRandomElementFromList(core.Random, free);
}
void BirdManager::RunDestroyIfNeeded(LogicProcessBase& parent, const Cell& cell1, const Cell& cell2) {
    for (const Cell* cell : {&cell1, &cell2}) {
        if (!cell->Chip || !cell->Chip->TopIs(LayerKind::BIRD)) continue;
        if (GetNextCell(*cell->Chip)) return;
        LogicProcessBase& leave = core.Make<DestroyChipModel_LogicProcess>(*cell->Chip->TopModel);
        leave.NextProcess = &core.Make<CheckBirdBornProcess>();
        parent.AddChildProcess(leave);
        core.OnGridStableManagers.IsWaitingForStable = true; // an undone swap isn't a move, but the last bird wins
        return;
    }
}
void BirdManager::AddTo(BoardHash& hash) const { hash.Add(collected); }
