#include "match3/mechanics/Ivy.h"
#include "foundation/CollectionUtils.h"
#include "match3/board/BoardHash.h"
#include "match3/board/GameCore.h"
#include "match3/mechanics/FoxRoad.h"
#include "match3/moves/DestroyProcesses.h"
#include "match3/pieces/LogicFactory.h"

LAYER_CLASS(ChipModelIvy)

namespace {

// Adds a patch and a cover (see Ivy.h). If one of them is impossible, adds two of the other kind.
struct GrowIvy_LogicProcess : ImmidiateProcessBase {
    GrowIvy_LogicProcess(GameCore& core, std::vector<Point> notToCover) : ImmidiateProcessBase(core), notToCover(std::move(notToCover)) {}
    void DoOnEnter() override;
    const std::vector<Point> notToCover;
};

struct GenerateNewTunerIvy_LogicProcess : ImmidiateProcessBase {
    GenerateNewTunerIvy_LogicProcess(GameCore& core, Point pos, Direction from) : ImmidiateProcessBase(core), pos(pos), from(from) {}
    bool CheckPreconditions() override { return !core.IvyManager.TunerExists(pos); }
    void DoOnEnter() override {
        core.IvyManager.CreateTuner(pos);
        core.LevelTasksProgress.OnIvyCreated();
    }
    void Show(BoardViews& views) const override { views.Show({.kind = Visual::Kind::growIvy, .to = pos, .growsFrom = from}); }
    const Point pos;
    const Direction from;
};

struct IncrementTunerIvyLevel_LogicProcess : ImmidiateProcessBase {
    IncrementTunerIvyLevel_LogicProcess(GameCore& core, Chip& chip) : ImmidiateProcessBase(core), chip(chip) {}
    void DoOnEnter() override { LogicFactory::AddModel(chip, LayerKind::IVY); }
    Chip& chip;
};

struct RemovePatch : ImmidiateProcessBase {
    RemovePatch(GameCore& core, Point pos) : ImmidiateProcessBase(core), pos(pos) {}
    void Show(BoardViews& views) const override { views.Show({.kind = Visual::Kind::removeIvy, .to = pos}); }
    const Point pos;
};

// Removes the ivy that covers a piece. This doesn't change the level's goal, which counts only the patches on the ground.
struct DestroyChipIvyProcess : DestroyChipModel_LogicProcess {
    using DestroyChipModel_LogicProcess::DestroyChipModel_LogicProcess;
    void DoOnEnter() override {
        SetTimer(1);
        RemoveTopLayer();
    }
    int BusyFrames() const override { return 60; }
};

void GrowIvy_LogicProcess::DoOnEnter() {
    struct Spread {
        Point pos;
        Direction from;
    };
    std::vector<Spread> spread;
    std::vector<Chip*> toCover;
    for (Point generator : core.IvyManager.GetAllGenerators()) {
        for (auto& [chip, toPos] : core.Grid.GetAvailableNeighbours(generator))
            if (chip->AllHave(Trait::GrowIvyUnder) && !core.IvyManager.TunerExists(chip->Pos) &&
                !core.OnGridStableManagers.FoxRoadManager.HasFoxRoad(chip->Pos))
                spread.push_back({chip->Pos, toPos});
        const Cell* cell = core.Grid.GetCellSafe(generator);
        Chip* chip = cell ? cell->Chip : nullptr;
        // A cover would keep a bonus that is being swapped or merged from going off.
        const bool isUsed = chip && chip->IsBonus() && chip->Is(ChipState::SWAPING);
        if (chip && !isUsed && chip->AllHave(Trait::GrowIvyOver) && !Contains(notToCover, generator)) toCover.push_back(chip);
    }
    if (!spread.empty()) {
        RandomUtils::Shuffle(spread, core.Random);
        const size_t patches = toCover.empty() ? std::min<size_t>(2, spread.size()) : 1;
        for (size_t i = 0; i < patches; ++i) core.Start<GenerateNewTunerIvy_LogicProcess>(spread[i].pos, spread[i].from);
    }
    if (toCover.empty()) return;
    RandomUtils::Shuffle(toCover, core.Random);
    const size_t covers = spread.empty() ? std::min<size_t>(2, toCover.size()) : 1;
    for (size_t i = 0; i < covers; ++i) core.Start<IncrementTunerIvyLevel_LogicProcess>(*toCover[i]);
}

bool IsCoveredByOtherMechanics(const Chip& chip) { return chip.AnyHas(Trait::ShieldsIvy) || chip.HasAnyBlocker(); }

}

void IvyManager::CreateTuner(Point pos) {
    if (tuners[pos]) throw InvalidOperationError("CreateTunerIvy error - already exists");
    tuners[pos] = true;
    ++count;
    newlyCreated.push_back(pos);
}
void IvyManager::DestroyTuner(Point pos) {
    tuners[pos] = false;
    --count;
    std::erase(newlyCreated, pos);
}
std::vector<Point> IvyManager::GetAllGenerators() const {
    std::vector<Point> all;
    for (int x = 0; x < tuners.Width() && count > 0; ++x)
        for (int y = 0; y < tuners.Height(); ++y)
            if (tuners[{x, y}]) all.emplace_back(x, y);
    return all;
}
void IvyManager::AddTo(BoardHash& hash) const {
    for (auto* list : {&newlyCreated, &affectedCells})
        for (Point p : *list) {
            hash.Add(p.X);
            hash.Add(p.Y);
        }
    for (Point p : GetAllGenerators()) {
        hash.Add(p.X);
        hash.Add(p.Y);
    }
}

// ---- hits

void IvyManager::Hit(Cell& target, const HitReason& reason) {
    if (reason.Type == HitReasonType::Flower || reason.IsSwapBonusActivate) return;
    if (count > 0 || (target.Chip && target.Chip->Has(LayerKind::IVY))) DestroyIvy(target);
}
void IvyManager::DestroyIvy(Cell& cell) {
    const bool isCovered = cell.Chip && cell.Chip->Has(LayerKind::IVY);
    if (!TunerExists(cell.Pos)) {
        if (isCovered) core.Start<DestroyChipIvyProcess>(*cell.Chip->TopModel); // the designer drew a cover without a patch
        return;
    }
    // A patch that grew in this move survives its first hit.
    if (Contains(affectedCells, cell.Pos) && std::erase(newlyCreated, cell.Pos) > 0) return;
    if (isCovered) {
        core.Start<DestroyChipIvyProcess>(*cell.Chip->TopModel);
    } else if (!cell.Chip || !IsCoveredByOtherMechanics(*cell.Chip)) {
        core.Start<RemovePatch>(cell.Pos);
        core.LevelTasksProgress.OnIvyRemoved();
        DestroyTuner(cell.Pos);
    }
}

// ---- growth

void IvyManager::OnMoveMade(Point pos1, Point pos2, const std::vector<Point>& hitCells) {
    newlyCreated.clear();
    affectedCells.clear();
    if (count == 0) return; // without ivy on the board, nothing below is needed
    std::vector<Point> notToCover;
    if (!hitCells.empty()) {
        affectedCells = hitCells;
    } else {
        const Cell *cell1 = core.Grid.GetCellSafe(pos1), *cell2 = core.Grid.GetCellSafe(pos2);
        const Chip *chip1 = cell1 ? cell1->Chip : nullptr, *chip2 = cell2 ? cell2->Chip : nullptr;
        if (!PredictSwap(chip1, chip2, pos1, pos2, notToCover)) return;
        notToCover.insert(notToCover.end(), affectedCells.begin(), affectedCells.end());
    }
    std::erase_if(affectedCells, [&](Point p) {
        const Cell* cell = core.Grid.GetCellSafe(p);
        return cell && cell->Chip && IsCoveredByOtherMechanics(*cell->Chip) && !cell->Chip->Has(LayerKind::IVY);
    });
    if (std::ranges::none_of(affectedCells, [&](Point p) { return TunerExists(p); }))
        core.Start<GrowIvy_LogicProcess>(std::move(notToCover));
}

// Adds the cells that the move will hit to `affectedCells`. Returns false if the ivy must not grow now:
// - A rainbow was tapped or swapped with a plain piece. The rainbow calls OnMoveMade again when it has chosen its cells.
// - Two rainbows were swapped.
bool IvyManager::PredictSwap(const Chip* chip1, const Chip* chip2, Point pos1, Point pos2, std::vector<Point>& notToCover) {
    const BonusType b1 = chip1 ? chip1->GetBonusType() : BonusType::NONE, b2 = chip2 ? chip2->GetBonusType() : BonusType::NONE;
    if (pos1 == pos2) {
        if (b1 == BonusType::LIGHTNING) return false;
        AddBonusArea(b1, pos1);
        return true;
    }
    for (auto& match : core.MatchManager.GetAllMatchesOnGrid())
        affectedCells.insert(affectedCells.end(), match.Points.begin(), match.Points.end());
    const std::vector<Point> matched = affectedCells;
    for (Point p : matched)
        for (auto* cell : core.Grid.GetCellsInRadius(p, 1))
            if (!Contains(matched, cell->Pos) && cell->Chip && (cell->Chip->Has(LayerKind::COGWHEEL) || IsJarException(*cell->Chip)))
                notToCover.push_back(cell->Pos);
    if (b1 != BonusType::NONE && b2 != BonusType::NONE) {
        if (b1 == BonusType::LIGHTNING && b2 == BonusType::LIGHTNING) return false;
        affectedCells.clear();
        AddCombinationArea(b1, b2, pos2);
        return true;
    }
    if (b1 == BonusType::LIGHTNING || b2 == BonusType::LIGHTNING) return false;
    AddBonusArea(b1, pos1);
    AddBonusArea(b2, pos2);
    return true;
}

// Whether a match affects this jar: an empty one takes the colour of a match beside it, a filled one breaks by a match of its own colour.
bool IvyManager::IsJarException(const Chip& chip) const {
    if (!chip.Has(LayerKind::JAR)) return false;
    if (chip.Color == ChipColor::NONE) return true;
    auto neighbours = core.Grid.GetAvailableNeighbours(chip.Pos);
    for (Point p : affectedCells)
        for (auto& neighbour : neighbours)
            if (neighbour.chip->Pos == p) return neighbour.chip->Color == chip.Color;
    return false;
}

void IvyManager::Affect(const std::vector<Cell*>& cells) {
    for (auto* cell : cells) affectedCells.push_back(cell->Pos);
}
void IvyManager::AddBonusArea(BonusType type, Point pos) {
    if (type == BonusType::LINE_H) Affect(core.Grid.GetCellsOfY(pos.Y));
    if (type == BonusType::LINE_V) Affect(core.Grid.GetCellsOfX(pos.X));
    if (type == BonusType::BOMB) Affect(core.Grid.GetCellsInRectOfCenter(pos, 1, 1));
    if (type == BonusType::PLANE) Affect(core.Grid.GetCellsInRadius(pos, Constants::PlaneActivateRadius));
    if (type == BonusType::BIG_BOMB) Affect(core.Grid.GetCellsInRadius(pos, Constants::BogBombRadius));
}
void IvyManager::AddCombinationArea(BonusType bonus1, BonusType bonus2, Point pos) {
    auto isLine = [](BonusType type) { return type == BonusType::LINE_H || type == BonusType::LINE_V; };
    auto isBomb = [](BonusType type) { return type == BonusType::BOMB || type == BonusType::BIG_BOMB; };
    if (bonus1 == BonusType::PLANE || (bonus2 == BonusType::PLANE && bonus1 != BonusType::LIGHTNING))
        return AddBonusArea(BonusType::PLANE, pos);
    if (bonus1 == BonusType::LIGHTNING || bonus2 == BonusType::LIGHTNING) return;
    if (isLine(bonus1) && isLine(bonus2)) {
        AddBonusArea(BonusType::LINE_H, pos);
        AddBonusArea(BonusType::LINE_V, pos);
    } else if (isBomb(bonus1) && isBomb(bonus2)) {
        const int big = (bonus1 == BonusType::BIG_BOMB) + (bonus2 == BonusType::BIG_BOMB);
        static constexpr float radii[] = {Constants::BombFeatBombRadius, Constants::BigBombFeatBombRadius,
                                          Constants::BigBombFeatBigBombRadius};
        Affect(core.Grid.GetCellsInRadius(pos, radii[big]));
    } else {
        const BonusType line = isLine(bonus1) ? bonus1 : bonus2;
        const int reach = bonus1 == BonusType::BIG_BOMB || bonus2 == BonusType::BIG_BOMB ? 2 : 1;
        for (int i = -reach; i <= reach; ++i)
            AddBonusArea(line, line == BonusType::LINE_H ? Point(pos.X, pos.Y + i) : Point(pos.X + i, pos.Y));
    }
}
