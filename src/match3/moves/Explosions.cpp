#include "match3/moves/Explosions.h"
#include "match3/moves/HitCell.h"

void ExplosionBase::Explode(std::vector<Cell*> cells, const Wave& wave) {
    affectedCells = std::move(cells);
    for (auto* cell : affectedCells) {
        cell->AddState(CellState::LOCK_FROM_FALL_IN_ME);
        const float distance = Point::Distance(cell->Pos, pos);
        core.StartAfter<HitCell_LogicProcess>(wave.delay + distance * wave.delayByDistance, *cell,
                                              HitReasons::Wave(core, wave.type, pos, distance, wave.walls, jam));
    }
}
void ExplosionBase::DoOnExit() {
    for (auto* cell : affectedCells) cell->RemoveState(CellState::LOCK_FROM_FALL_IN_ME);
    core.FallManager.FallFlag = true;
}

void ExplodeLine_LogicProcess::DoOnEnter() {
    core.PlaySound(BoardSound::line);
    const bool isRow = dir == Orientation::HORIZONTAL;
    Explode(isRow ? core.Grid.GetCellsOfY(pos.Y) : core.Grid.GetCellsOfX(pos.X),
            {HitReasonType::LineExplodeWave, isRow ? Orientation::VERTICAL : Orientation::HORIZONTAL, 0, Constants::Explode_Line_HitDelay});
}
void ExplodeLine_LogicProcess::Show(BoardViews& views) const {
    views.Show({.kind = Visual::Kind::blast,
                .to = pos,
                .effect = "Prefabs/Match3Fx/PREF_FX_ExplodeLine",
                .isUpright = dir == Orientation::VERTICAL});
}

void ExplodeBomb_LogicProcess::DoOnEnter() {
    core.PlaySound(radius == square ? BoardSound::bomb : BoardSound::bigBomb);
    Explode(radius == square ? core.Grid.GetCellsInRectOfCenter(pos, 1, 1) : core.Grid.GetCellsInRadius(pos, radius),
            {type, Orientation::BOTH, 0, Constants::BombExplodeDelay});
}
void ExplodeBomb_LogicProcess::Show(BoardViews& views) const { views.Show({.kind = Visual::Kind::blast, .to = pos, .effect = fx}); }

void ExplodeBombDoubleLightning::DoOnEnter() {
    core.PlaySound(BoardSound::bomb);
    Explode(core.Grid.GetCellsInRectOfCenter(pos, 10, 10),
            {HitReasonType::TwoLightnings, Orientation::BOTH, Constants::RainbowExplodeDelay, Constants::RainbowExplodeSpeed});
}
void ExplodeBombDoubleLightning::Show(BoardViews& views) const {
    views.Show({.kind = Visual::Kind::blast, .to = pos, .effect = "Prefabs/Match3Fx/Rainbow/DoubleRainbowFx", .isUpright = isUpright});
}

LogicProcessBase* BonusHelper::GetActivateBonusProcess(GameCore& core, BonusType type, Point pos, bool jam) {
    switch (type) {
    case BonusType::LINE_H:
    case BonusType::LINE_V: return &core.Make<ExplodeLine_LogicProcess>(pos, GetLineDirection(type), jam);
    case BonusType::BOMB:
        return &core.Make<ExplodeBomb_LogicProcess>(pos, ExplodeBomb_LogicProcess::square, "Prefabs/Match3Fx/PREF_FX_ExplodeBomb", jam);
    case BonusType::BIG_BOMB:
        return &core.Make<ExplodeBomb_LogicProcess>(pos, Constants::BogBombRadius, "Prefabs/Match3Fx/PREF_FX_ExplodeBigBomb", jam);
    case BonusType::PLANE: throw InvalidOperationError("Invalid situation plane luggage plane");
    default: return nullptr;
    }
}
