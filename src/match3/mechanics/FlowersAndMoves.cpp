#include "match3/board/GameCore.h"
#include "match3/moves/DestroyProcesses.h"
#include "match3/moves/HitCell.h"
#include "match3/pieces/HighestLevels.h"

// A flower opens with each hit and bursts at the last one; the burst only hits other flowers.
struct ChipModelFlower : ChipModelMultiLevelBase {
    using ChipModelMultiLevelBase::ChipModelMultiLevelBase;
    void OnDestroy(const HitReason& reason) override;
};

// A piece that gives extra moves, as many as its level. A level without a picture is reduced to the highest level that has one.
struct ChipModelAddMoves : ChipModelBase {
    ChipModelAddMoves(Chip& rootChip, const LayerRow& row, const LayerArgs& args)
        : ChipModelBase(rootChip, row, args),
          Level(std::clamp(args.level, 1, HighestLevel(LayerKind::EXTRA_MOVES))) {}
    const int Level;
    int GetLevel() const override { return Level; }
    HitResultType CheckHit(const HitReason&) override { return HitResultType::Destroyed; }
    void OnDestroy(const HitReason& reason) override;
};
LAYER_CLASS(ChipModelFlower)
LAYER_CLASS(ChipModelAddMoves)

namespace {

struct ActivateFlower_LogicProcess : LogicProcessTimedBase {
    ActivateFlower_LogicProcess(GameCore& core, Point pos) : LogicProcessTimedBase(core, 0.6f), pos(pos) {}
    void DoOnEnter() override {
        core.PlaySound(BoardSound::bomb);
        cells = core.Grid.GetCellsInRectOfCenter(pos, 1, 1);
        for (auto* cell : cells) {
            cell->AddState(CellState::LOCK_FROM_FALL_IN_ME);
            core.StartAfter<HitCell_LogicProcess>(Point::Distance(cell->Pos, pos) * Constants::FlowerExplodeDelay, *cell,
                                                  HitReasons::Plain(core, HitReasonType::Flower, cell->Pos));
        }
    }
    void DoOnExit() override {
        for (auto* cell : cells) cell->RemoveState(CellState::LOCK_FROM_FALL_IN_ME);
        core.FallManager.FallFlag = true;
    }
    void Show(BoardViews& views) const override { views.Show({.kind = Visual::Kind::flower, .to = pos}); }
    const Point pos;
    std::vector<Cell*> cells;
};

struct AddMoveCount_LogicProcess : LogicProcessTimedBase {
    AddMoveCount_LogicProcess(GameCore& core, Point from, int moves)
        : LogicProcessTimedBase(core, Constants::Timing_AddMoveFlightToUI),
          from(from),
          moves(moves) {}
    void DoOnExit() override { core.TurnsManager.OnMoveAdded(moves); }
    void Show(BoardViews& views) const override {
        views.Show({.kind = Visual::Kind::addMoves,
                    .frames = DurationFrames(),
                    .from = from,
                    .effect = PrefsFn::GetTaskFlyAddMovesCollected(moves)});
    }
    const Point from;
    const int moves;
};

}

void ChipModelFlower::OnDestroy(const HitReason& reason) {
    const Point pos = rootChip.Pos;
    ChipModelMultiLevelBase::OnDestroy(reason);
    Core().Start<ActivateFlower_LogicProcess>(pos);
}
void ChipModelAddMoves::OnDestroy(const HitReason&) {
    Core().Start<AddMoveCount_LogicProcess>(rootChip.Pos, Level);
    Core().Start<DestroyChipModel_LogicProcess>(*this);
}
