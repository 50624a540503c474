#include "match3/moves/HitCell.h"
#include "match3/board/BoardProcesses.h"
#include "match3/mechanics/Ivy.h"
#include "match3/mechanics/JamManager.h"
#include "match3/mechanics/TileManager.h"
#include "match3/mechanics/Walls.h"
#include "match3/pieces/Layers.h"

void HitCell_LogicProcess::DoOnEnter() {
    if (reason.IsWave()) HitWalls();
    if (!cell.Chip && cell.ContainsState(CellState::VALID_FOR_JAM_SPREAD)) CreateJam();
    if (!cell.Chip && cell.ContainsState(CellState::VALID_FOR_TILE_DESTROY)) TryHitTile();

    core.IvyManager.Hit(cell, reason);
    Chip* chip = cell.Chip;
    if (!chip || chip->Has(LayerKind::IVY)) return; // ivy that is still over a piece protects it

    const bool isFallingJar = chip->TopIs(LayerKind::JAR) && reason.Type == HitReasonType::Neighbour &&
                              reason.HitFromDir == Direction::DOWN && chip->Is(ChipState::FALLING);
    if (!isFallingJar && !(chip->CanBeHittedNow() && chip->IsHittableByHitReason(reason))) return;

    ChipModelBase& top = *chip->TopModel;
    const bool hitsTileAnyway = chip->TopHas(Trait::HitTileAnyway), hitsTileOnDestroy = chip->TopHas(Trait::HitTileOnDestroy);
    const bool spreadsJamAnyway = chip->TopHas(Trait::SpreadJamAnyway);
    const ChipColor color = chip->Color;
    const HitResultType result = top.CheckHit(reason);
    bool wasLast = false;
    if (result == HitResultType::Destroyed) {
        wasLast = chip->Models.size() == 1;
        if (chip->TopHas(Trait::AcceptJamOnDestroy)) CreateJam();
        top.OnDestroy(reason);
    } else {
        if (spreadsJamAnyway) CreateJam();
        if (result == HitResultType::Hitted) top.OnHit(reason);
    }
    // A piece that survives a hit is protected from further hits for a moment, but not after the waves of arrows and bombs, because
    // several of them may cross.
    if (result != HitResultType::None && cell.Chip && reason.Type != HitReasonType::LineExplodeWave &&
        reason.Type != HitReasonType::BombExplodeWave)
        core.Start<SetChipStateProcess>(*cell.Chip, ChipState::PROTECTED_FROM_HIT, Constants::Timing_HitCooldown);
    if (hitsTileAnyway || (hitsTileOnDestroy && wasLast)) TryHitTile();
    if ((wasLast || (cell.Chip && cell.Chip->TopIs(LayerKind::SURPRIZE))) && reason.CanHitNeighboursOfTarget()) HitNeighbours(color);
}

void HitCell_LogicProcess::HitWalls() {
    auto strikes = [this](Orientation walls) { return (static_cast<int>(reason.Walls) & static_cast<int>(walls)) != 0; };
    if (strikes(Orientation::HORIZONTAL)) {
        HitWall(Direction::TOP);
        HitWall(Direction::DOWN);
    }
    if (strikes(Orientation::VERTICAL)) {
        HitWall(Direction::RIGHT);
        HitWall(Direction::LEFT);
    }
}
void HitCell_LogicProcess::HitWall(Direction dir) {
    const Cell* neighbour = core.Grid.GetNeighbourCell(cell.Pos, dir);
    Wall* wall = neighbour ? core.WallManager.GetWallBetween(cell.Pos, neighbour->Pos) : nullptr;
    if (!wall || wall->IsInfinite() || wall->IsHittingNow) return;
    if (reason.Distance > wall->DistanceToNearerCorner(reason.Target)) core.Start<HitWall_LogicProcess>(*wall);
}
void HitCell_LogicProcess::CreateJam() {
    if (reason.Jam && !core.JamManager.JamExists(cell.Pos)) core.Start<CreateJam_LogicProcess>(cell.Pos, reason.JamDelay);
}
void HitCell_LogicProcess::TryHitTile() {
    if (core.TileManager.TunerTileExists(cell.Pos)) core.Start<HitTunerTile_LogicProcess>(cell.Pos);
}
void HitCell_LogicProcess::HitNeighbours(ChipColor color) {
    static constexpr std::pair<Direction, Direction> sides[] = {
        {Direction::LEFT, Direction::RIGHT},
        {Direction::RIGHT, Direction::LEFT},
        {Direction::TOP, Direction::DOWN},
        {Direction::DOWN, Direction::TOP},
    };
    for (auto [to, back] : sides) {
        Cell* neighbour = core.Grid.GetNeighbourCell(cell.Pos, to);
        if (!neighbour || !neighbour->Chip || !neighbour->Chip->TopHas(Trait::NeighbourHittable)) continue;
        if (core.WallManager.HasWallBetweenCells(cell.Pos, neighbour->Pos)) continue;
        core.Start<HitCell_LogicProcess>(*neighbour, HitReasons::Neighbour(core, neighbour->Pos, reason, back, color));
    }
}
void HitCell_LogicProcess::Show(BoardViews& views) const {
    if (reason.Type == HitReasonType::BombExplodeWave) views.Show({.kind = Visual::Kind::glow, .to = cell.Pos});
}
