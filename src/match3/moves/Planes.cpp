#include "match3/moves/Planes.h"
#include "match3/mechanics/JamManager.h"
#include "match3/moves/Explosions.h"
#include "match3/moves/HitCell.h"
#include "match3/pieces/Layers.h"

static bool IsEmptyJar(const Chip* chip) { return chip && chip->TopIs(LayerKind::JAR) && chip->TopModel->GetColor() == ChipColor::NONE; }

void FindTargetAndCreatePlane_LogicProcess::DoOnEnter() {
    std::vector<Point> excluded;
    // Excludes the cells around the start, because the take-off already hits them.
    for (auto* cell : core.Grid.GetCellsInRadius(pos, Constants::PlaneActivateRadius)) excluded.push_back(cell->Pos);
    core.Grid.ForeachExistingChip([&](const Chip& chip) {
        if (!chip.CanBeHittedNow() || (leaveOutEmptyJars && IsEmptyJar(&chip))) excluded.push_back(chip.Pos);
    });
    PlaneTargetSelector* selector = core.LevelTasksProgress.GetPetardTargetSelector();
    const Chip* chip = selector ? selector->GetPetardTarget(core, pos, excluded, why, uberPlane) : nullptr;
    if (!chip) return;
    luggage.Jam |= core.JamManager.JamExists(pos);
    core.Start<PlaneFly_LogicProcess>(pos, core.Grid.GetCell(chip->Pos), luggage);
}

PlaneFly_LogicProcess::PlaneFly_LogicProcess(GameCore& core, Point pos, Cell& target, PlaneLuggage luggage)
    : LogicProcessTimedBase(core, Constants::PlaneFlyDurationByDistance(Point::Distance(pos, target.Pos))),
      pos(pos),
      target(target),
      luggage(luggage) {}
void PlaneFly_LogicProcess::DoOnEnter() {
    core.PlaySound(BoardSound::rocketStart);
    target.AddState(CellState::LOCK_FROM_FALL_FROM_ME);
    chip = target.Chip;
    if (chip) chip->AddState(ChipState::FREEZED); // so that no other rocket chooses it
}
void PlaneFly_LogicProcess::DoOnExit() {
    core.PlaySound(BoardSound::rocketExplode);
    target.RemoveState(CellState::LOCK_FROM_FALL_FROM_ME);
    if (chip) chip->RemoveState(ChipState::FREEZED);
    core.FallManager.FallFlag = true;
    // An empty jar can't be broken: the rocket takes off again, for another target.
    if (IsEmptyJar(target.Chip))
        core.Start<FindTargetAndCreatePlane_LogicProcess>(target.Pos, luggage, PlaneActivateReason::Common, false, true);
    if (luggage.Bonus == BonusType::NONE) core.Start<HitCell_LogicProcess>(target, HitReasons::Plane(core, pos, luggage.Jam));
    else if (auto* process = BonusHelper::GetActivateBonusProcess(core, luggage.Bonus, target.Pos, luggage.Jam))
        core.ProcessManager.StartLogicProcess(*process);
}
void PlaneFly_LogicProcess::Show(BoardViews& views) const {
    views.Show({.kind = Visual::Kind::plane, .frames = DurationFrames(), .from = pos, .to = target.Pos, .luggage = luggage.Bonus});
}
