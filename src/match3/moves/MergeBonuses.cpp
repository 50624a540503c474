#include "match3/moves/MergeBonuses.h"
#include "match3/board/BoardProcesses.h"
#include "match3/mechanics/JamManager.h"
#include "match3/moves/BonusLayers.h"
#include "match3/moves/DestroyProcesses.h"
#include "match3/moves/Explosions.h"
#include "match3/moves/Lightning.h"
#include "match3/moves/Planes.h"
#include "match3/pieces/Layers.h"

static constexpr ChipState held[] = {ChipState::PROTECTED_FROM_HIT, ChipState::BORNING, ChipState::SWAPING};

void MergeBonuses_LogicProcess::DoOnEnter() {
    chip1 = cell1.Chip;
    chip2 = cell2.Chip;
    for (ChipState state : held) {
        chip1->AddState(state);
        chip2->AddState(state);
    }
    core.OnMoveMade(cell1.Pos, cell2.Pos);
}

void MergeBonuses_LogicProcess::DoOnExit() {
    for (ChipState state : held) {
        chip1->RemoveState(state);
        chip2->RemoveState(state);
    }
    if (cell1.Chip != chip1 || cell2.Chip != chip2) return EngineLog::Write(LogLevel::error, "", "Bonus Chip removed while merging");
    const BonusType b1 = chip1->GetBonusType(), b2 = chip2->GetBonusType();
    ChipModelBase &m1 = *chip1->TopModel, &m2 = *chip2->TopModel;
    core.Start<DestroyChipModel_LogicProcess>(m1);
    core.Start<DestroyChipModel_LogicProcess>(m2);
    if (core.JamManager.JamExists(cell1.Pos) && !core.JamManager.JamExists(cell2.Pos)) core.Start<CreateJam_LogicProcess>(cell2.Pos);
    core.Start<SetCellStateProcess>(cell1, &cell2, CellState::VALID_FOR_TILE_DESTROY, 0.f);
    Combine(b1, b2, m1, m2);
}

void MergeBonuses_LogicProcess::Lines(Orientation dir, int reach) {
    const Point aside = dir == Orientation::HORIZONTAL ? Point(0, 1) : Point(1, 0);
    auto at = [&](int i) { return Point(cell2.Pos.X + i * aside.X, cell2.Pos.Y + i * aside.Y); };
    // An exploding line spreads jam only if the cell where it starts has jam. So if `cell2` has jam, the cells beside it, where
    // the other lines start, get jam first.
    static constexpr int threeRows[] = {-1, 1}, threeColumns[] = {1, -1}, five[] = {1, 2, -1, -2};
    const std::span<const int> jamOrder = reach == 2                       ? std::span<const int>(five)
                                          : dir == Orientation::HORIZONTAL ? std::span<const int>(threeRows)
                                                                           : threeColumns;
    if (core.JamManager.JamExists(cell2.Pos))
        for (int i : jamOrder) core.Start<CreateJam_LogicProcess>(at(i));
    core.Start<ExplodeLine_LogicProcess>(cell2.Pos, dir);
    for (int i = 1; i <= reach; ++i) core.Start<ExplodeLine_LogicProcess>(at(i), dir);
    for (int i = 1; i <= reach; ++i) core.Start<ExplodeLine_LogicProcess>(at(-i), dir);
}

void MergeBonuses_LogicProcess::Combine(BonusType b1, BonusType b2, ChipModelBase& m1, ChipModelBase& m2) {
    auto isLine = [](BonusType type) { return type == BonusType::LINE_H || type == BonusType::LINE_V; };
    auto is = [&](BonusType a, BonusType b) { return (b1 == a && b2 == b) || (b1 == b && b2 == a); };
    auto isUber = [](const ChipModelBase& plane) { return static_cast<const ChipModelBonus_Plane&>(plane).UberPlane; };
    auto blast = [&](float radius, const char* fx) { core.Start<ExplodeBomb_LogicProcess>(cell2.Pos, radius, fx); };
    constexpr const char* takeOff = "Prefabs/Match3Fx/PREF_FX_ActivatePlane";
    const BonusType line = isLine(b1) ? b1 : isLine(b2) ? b2 : BonusType::NONE;

    if (b1 == BonusType::LIGHTNING && b2 == BonusType::LIGHTNING) {
        core.Start<ExplodeBombDoubleLightning>(cell2.Pos, cell1.Pos);
    } else if (b1 == BonusType::LIGHTNING || b2 == BonusType::LIGHTNING) {
        core.Start<ActivateLightning_LogicProcess>(cell2.Pos,
                                                   HitReasons::Swap(core, cell2.Pos, b1 == BonusType::LIGHTNING ? &m2 : &m1, false));
    } else if (b1 == BonusType::PLANE && b2 == BonusType::PLANE) {
        const bool uber = isUber(m1) || isUber(m2);
        blast(Constants::PlaneActivateRadius, takeOff);
        for (int i = 0; i < 3; ++i)
            core.Start<FindTargetAndCreatePlane_LogicProcess>(cell2.Pos, PlaneLuggage{}, PlaneActivateReason::PlaneFeatPlane, uber);
    } else if (b1 == BonusType::PLANE || b2 == BonusType::PLANE) {
        blast(Constants::PlaneActivateRadius, takeOff);
        const bool isFirst = b1 == BonusType::PLANE;
        core.Start<FindTargetAndCreatePlane_LogicProcess>(cell2.Pos, PlaneLuggage{isFirst ? b2 : b1}, PlaneActivateReason::Common,
                                                          isUber(isFirst ? m1 : m2));
    } else if (isLine(b1) && isLine(b2)) {
        core.Start<ExplodeLine_LogicProcess>(cell2.Pos, Orientation::HORIZONTAL);
        core.Start<ExplodeLine_LogicProcess>(cell2.Pos, Orientation::VERTICAL);
    } else if (line != BonusType::NONE) {
        Lines(BonusHelper::GetLineDirection(line), is(line, BonusType::BIG_BOMB) ? 2 : 1);
    } else if (is(BonusType::BIG_BOMB, BonusType::BIG_BOMB)) {
        blast(Constants::BigBombFeatBigBombRadius, "Prefabs/Match3Fx/PREF_FX_ExplodeBigBombVsBigBomb");
    } else if (is(BonusType::BIG_BOMB, BonusType::BOMB)) {
        blast(Constants::BigBombFeatBombRadius, "Prefabs/Match3Fx/PREF_FX_ExplodeBigBombVsBomb");
    } else {
        blast(Constants::BombFeatBombRadius, "Prefabs/Match3Fx/PREF_FX_ExplodeBombVsBomb");
    }
}
void MergeBonuses_LogicProcess::Show(BoardViews& views) const {
    views.Show({.kind = Visual::Kind::swap, .frames = DurationFrames(), .chip = chip1->number, .from = cell1.Pos, .to = cell2.Pos});
}
