#include "match3/moves/Match3CheatHelper.h"
#include "match3/mechanics/Ivy.h"
#include "match3/mechanics/JamManager.h"
#include "match3/pieces/LogicFactory.h"

ChipColor Match3CheatHelper::GetNextColorOf(LayerKind kind, Point pos) const {
    const Cell* cell = core.Grid.GetCellSafe(pos);
    if (!cell || !cell->Chip || !cell->Chip->TopIs(kind)) return ChipColor::RED;
    return static_cast<ChipColor>((static_cast<int>(cell->Chip->Color) + 1) % colorCount);
}

void Match3CheatHelper::Replace(Point pos, LayerKind kind, const LayerArgs& args) {
    Cell* cell = core.Grid.GetCellSafe(pos);
    if (!cell || !cell->Chip) return;
    cell->Chip = &LogicFactory::CreateChip(core, pos, kind, args);
    Settle();
}
void Match3CheatHelper::AddOnTop(Point pos, LayerKind kind, int level) {
    Cell* cell = core.Grid.GetCellSafe(pos);
    if (!cell || !cell->Chip || cell->Chip->Has(kind)) return;
    LogicFactory::AddModel(*cell->Chip, kind, {.level = level});
    Settle();
}
// Lets the board react to a cheat, which can leave a piece above an empty cell, remove the last possible move or reach the last
// goal.
void Match3CheatHelper::Settle() {
    core.FallManager.FallFlag = true;
    core.OnGridStableManagers.IsWaitingForStable = true;
}

void Match3CheatHelper::CheatCreateTunerJam(Point gridPos) {
    if (!core.Grid.GetCellSafe(gridPos)) return;
    if (core.JamManager.JamExists(gridPos)) core.JamManager.CheatRemoveJam(gridPos);
    else core.JamManager.CreateJam(gridPos);
}
void Match3CheatHelper::CheatCreateTunerIvy(Point gridPos) {
    if (!core.Grid.GetCellSafe(gridPos)) return;
    if (core.IvyManager.TunerExists(gridPos)) core.IvyManager.DestroyTuner(gridPos);
    else core.IvyManager.CreateTuner(gridPos);
}

void Match3CheatHelper::CheatReshuffle() {
    core.HintManager.HideHint();
    core.Start<Reshuffle_LogicProcess>();
    if (!core.IsNoMovesDefeat()) Settle(); // otherwise the level is over, which must be reported only once
}
void Match3CheatHelper::CheatLeaveOneOfEachGoal() {
    for (LevelGoal& goal : core.LevelTasksProgress.Tasks) core.Start<CollectLevelTask_LogicProcess>(goal, 1 - goal.CurrentAmount);
}

void Match3CheatHelper::AtRandom(SplitMix& random) {
    using Cheat = void (Match3CheatHelper::*)(Point);
    using Self = Match3CheatHelper;
    // clang-format off
    static constexpr Cheat cheats[] = {
        &Self::CheatCreateBonusBomb, &Self::CheatCreateBonusBombBig, &Self::CheatCreateBonusLineH, &Self::CheatCreateBonusLineV, &Self::CheatCreateBonusLightning,
        &Self::CheatCreateBonusPlane, &Self::CheatCreateNextColorNormalChip, &Self::CheatCreatArrow, &Self::CheatCreateBlackChip, &Self::CheatCreateStoneChip,
        &Self::CheatCreateCogwheelChip, &Self::CheatCreateSpiderWeb, &Self::CheatCreateMetalSpiderWeb, &Self::CheatCreateSpider, &Self::CheatCreateHourGlass,
        &Self::CheatCreateAddMoves, &Self::CheatAddBlockModelOnTop, &Self::CheatAddIceModelOnTop, &Self::CheatAddGlassModelOnTop, &Self::CheatCreateTunerJam,
        &Self::CheatCreateTunerIvy};
    // clang-format on
    const int chosen = random.NextInt(0, static_cast<int>(std::size(cheats)) + 1);
    const Point pos(random.NextInt(0, core.Grid.Width), random.NextInt(0, core.Grid.Height));
    if (chosen == static_cast<int>(std::size(cheats))) CheatReshuffle();
    else (this->*cheats[chosen])(pos);
}
