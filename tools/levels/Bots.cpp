#include "tools/levels/Bots.h"
#include "foundation/CollectionUtils.h"
#include "match3/board/BoardConstants.h"
#include "match3/mechanics/BoxesStonesChains.h"
#include "match3/mechanics/FoxRoad.h"
#include "match3/mechanics/Ivy.h"
#include "match3/mechanics/JamManager.h"
#include "match3/mechanics/TileManager.h"
#include "match3/mechanics/Walls.h"

namespace {

bool Counts(LevelTaskType goal, LayerKind layer) {
    using enum LevelTaskType;
    static constexpr std::pair<LevelTaskType, LayerKind> layers[] = {
        {REMOVE_ICE, LayerKind::ICE},
        {REMOVE_SPIDERWEB, LayerKind::SIMPLE_WEB},
        {REMOVE_SPIDERWEB, LayerKind::METAL_WEB},
        {REMOVE_GROUND_WITH_GOLD, LayerKind::GROUND_WITH_GOLD},
        {REMOVE_COGWHEEL, LayerKind::COGWHEEL},
        {REMOVE_FLOWER, LayerKind::FLOWER},
        {REMOVE_COLORED_BOX, LayerKind::BOX},
        {REMOVE_SURPRIZE, LayerKind::SURPRIZE},
        {REMOVE_JAR, LayerKind::JAR},
        {REMOVE_GROUND, LayerKind::GROUND},
        {REMOVE_GROUND, LayerKind::GROUND_WITH_CHIP},
        {REMOVE_GRANITE, LayerKind::GRANITE},
        {REMOVE_AMBER, LayerKind::GLASS},
        {REMOVE_PEBBLES, LayerKind::BLACK},
        {REMOVE_CHAIN, LayerKind::BLOCK},
        {REMOVE_SIMPLE_BOX, LayerKind::STONE},
    };
    return Contains(layers, std::pair(goal, layer));
}

// Calculates how much a hit is worth for the goals that are still open.
class Goals {
public:
    explicit Goals(const GameCore& core) : core(core), tiles(core.TileManager) {
        for (auto& goal : core.LevelTasksProgress.Tasks)
            if (!goal.IsComplete()) open.push_back(&goal);
    }

    // `beside`: the colour of a match next to the cell. Empty if the cell itself is hit.
    int HitWorth(Point p, bool spreadsJam, std::optional<ChipColor> beside = {}) const {
        const Cell* cell = core.Grid.GetCellSafe(p);
        if (!cell || !cell->Chip) return 0;
        const Chip& chip = *cell->Chip;
        const bool isDirect = !beside;
        if (beside) {
            if (!chip.TopHas(Trait::NeighbourHittable)) return 0;
            const ChipColor wanted = chip.TopIs(LayerKind::BOX)   ? static_cast<const ChipModelBox*>(chip.TopModel)->BoxColor
                                     : chip.TopIs(LayerKind::JAR) ? chip.TopModel->GetColor()
                                                                  : ChipColor::NONE;
            if (wanted != ChipColor::NONE && wanted != *beside) return 0;
        }
        int worth = 0;
        for (const LevelGoal* goal : open) worth += Worth(*goal, chip, p, isDirect, spreadsJam);
        return worth;
    }
    bool NeedsBonuses() const {
        return std::ranges::any_of(
            open, [](auto* goal) { return goal->Type == LevelTaskType::REMOVE_BONUS_ANY || goal->Type == LevelTaskType::REMOVE_BONUS; });
    }

private:
    int Worth(const LevelGoal& goal, const Chip& chip, Point p, bool isDirect, bool spreadsJam) const {
        using enum LevelTaskType;
        switch (goal.Type) {
        case REMOVE_COLOR: return isDirect && chip.TopIs(LayerKind::COLOR) && chip.Color == goal.Color;
        case REMOVE_TILE: return isDirect && tiles.TunerTileExists(p);
        case REMOVE_GOLDBAR: return isDirect && tiles.TunerTileExists(p) ? 2 : 0;
        case SPREAD_JAM: return isDirect && spreadsJam && !core.JamManager.JamExists(p) ? 2 : 0;
        case REMOVE_IVY: return isDirect && core.IvyManager.TunerExists(p) ? 2 : 0;
        case REMOVE_BONUS_ANY: return isDirect && chip.TopIsBonus();
        case REMOVE_BONUS: return isDirect && chip.TopIsBonus() && chip.GetBonusType() == goal.Bonus;
        case REMOVE_HOURGLASS: return isDirect && IsBelow(LayerKind::HOURGLASS, p) ? 2 : 0;
        case FOX: return isDirect && chip.Has(LayerKind::FOXMOVE) ? 4 : 0;
        case BIRD: return isDirect && chip.Has(LayerKind::BIRDMOVE) ? 4 : 0;
        default: break;
        }
        return std::ranges::any_of(chip.Models, [&](auto* layer) { return Counts(goal.Type, layer->Kind()); }) ? 2 : 0;
    }
    bool IsBelow(LayerKind kind, Point p) const {
        for (--p.Y; p.Y >= 0; --p.Y)
            if (const Cell* cell = core.Grid.GetCellSafe(p); cell && cell->Chip && cell->Chip->Has(kind)) return true;
        return false;
    }

    const GameCore& core;
    const TileManager& tiles;
    std::vector<const LevelGoal*> open;
};

class Judge {
public:
    explicit Judge(const GameCore& core) : core(core), goals(core), map(core.Grid) {}

    int Weight(const Move& move) const { return core.HintManager.CalculateMoveWeight(move); }
    int Touched(const Move& move) {
        const std::vector<Point> cells = Cells(move);
        if (!isMatch) return WorthOf(cells);
        const int a = map.Index(move.Pos1), b = map.Index(move.Pos2);
        map.Swap(a, b);
        const int worth = WorthOf(cells);
        map.Swap(a, b);
        return worth;
    }

    // Estimates how useful a move is. 10 points are worth as much as one piece of a goal.
    int Value(const Move& move) {
        static constexpr int made[] = {0, 0, 25, 30, 45, 70, 70}; // points for each MatchType
        int value = 10 * Touched(move);
        const Chip &a = At(move.Pos1), &b = At(move.Pos2);
        static constexpr int findsGoal = 20;
        for (const Chip* chip : {&a, move.IsDoubleClick() ? nullptr : &b})
            if (chip && chip->GetBonusType() == BonusType::PLANE) value += findsGoal;
        if (move.IsDoubleClick()) return value + (goals.NeedsBonuses() ? 10 : -15);
        if (a.TopIsBonus() && b.TopIsBonus()) return value + 15;
        value += made[Weight(move)];
        if (goals.NeedsBonuses() && Weight(move) > 1) value += 15;
        return value + std::max(move.Pos1.Y, move.Pos2.Y) / 2; // low matches move more of the board
    }

    std::vector<Move> BonusPairs() const {
        std::vector<Move> pairs;
        for (const Cell* cell : core.Grid.GetAllExistingCells())
            for (Point step : {Point(1, 0), Point(0, 1)}) {
                const Cell* other = core.Grid.GetCellSafe(cell->Pos + step);
                if (cell->Chip && other && other->Chip && cell->Chip->TopIsBonus() && other->Chip->TopIsBonus() &&
                    !core.WallManager.HasWallBetweenCells(cell->Pos, other->Pos))
                    pairs.push_back({cell->Pos, other->Pos});
            }
        return pairs;
    }

private:
    const Chip& At(Point p) const { return *core.Grid.GetCellSafe(p)->Chip; }

    int WorthOf(const std::vector<Point>& cells) const {
        const bool spreads = std::ranges::any_of(cells, [&](Point p) { return core.JamManager.JamExists(p); });
        int worth = 0;
        for (Point p : cells) {
            worth += goals.HitWorth(p, spreads);
            if (isMatch)
                for (Point step : {Point(1, 0), Point(-1, 0), Point(0, 1), Point(0, -1)})
                    if (!Contains(cells, p + step)) worth += goals.HitWorth(p + step, spreads, static_cast<ChipColor>(map.At(p)));
        }
        return worth;
    }

    std::vector<Point> Cells(const Move& move) {
        std::vector<Point> cells;
        const BonusType first = At(move.Pos1).GetBonusType(), second = At(move.Pos2).GetBonusType();
        isMatch = false;
        if (move.IsDoubleClick()) {
            AddArea(first, move.Pos1, 0, cells);
        } else if (first != BonusType::NONE && second != BonusType::NONE) {
            AddArea(first, move.Pos2, 1, cells);
            AddArea(second, move.Pos2, 1, cells);
        } else {
            isMatch = true;
            const int a = map.Index(move.Pos1), b = map.Index(move.Pos2);
            map.Swap(a, b);
            AddMatch(move.Pos1, cells);
            AddMatch(move.Pos2, cells);
            map.Swap(a, b);
        }
        return cells;
    }
    void AddMatch(Point p, std::vector<Point>& cells) const {
        const signed char color = map.At(p);
        if (color == ColorMap::none) return;
        for (Point step : {Point(1, 0), Point(0, 1)}) {
            Point from = p, to = p;
            while (map.At(from - step) == color) from = from - step;
            while (map.At(to + step) == color) to = to + step;
            if (to.X - from.X + to.Y - from.Y < 2) continue;
            for (Point at = from;; at = at + step) {
                Add(at, cells);
                if (at == to) break;
            }
        }
        for (Point corner : {Point(1, 1), Point(1, -1), Point(-1, 1), Point(-1, -1)}) {
            const Point side(p.X + corner.X, p.Y), end(p.X, p.Y + corner.Y), across = p + corner;
            if (map.At(side) == color && map.At(end) == color && map.At(across) == color)
                for (Point at : {p, side, end, across}) Add(at, cells);
        }
    }
    void AddArea(BonusType bonus, Point p, int wider, std::vector<Point>& cells) const {
        auto add = [&](const std::vector<Cell*>& found) {
            for (const Cell* cell : found) Add(cell->Pos, cells);
        };
        Add(p, cells);
        if (bonus == BonusType::LINE_H) add(core.Grid.GetCellsOfY(p.Y));
        if (bonus == BonusType::LINE_V) add(core.Grid.GetCellsOfX(p.X));
        if (bonus == BonusType::BOMB || bonus == BonusType::BIG_BOMB) add(core.Grid.GetCellsInRectOfCenter(p, 1 + wider, 1 + wider));
        if (bonus == BonusType::PLANE) add(core.Grid.GetCellsInRadius(p, Constants::PlaneActivateRadius));
        if (bonus == BonusType::LIGHTNING)
            for (const Cell* cell : core.Grid.GetAllExistingCells())
                if (cell->Chip && cell->Chip->TopIs(LayerKind::COLOR) && (cell->Pos.X + cell->Pos.Y) % 5 == 0) Add(cell->Pos, cells);
    }
    static void Add(Point p, std::vector<Point>& cells) { CollectionUtils::AddDistinct(cells, p); }

    const GameCore& core;
    const Goals goals;
    ColorMap map;
    bool isMatch = false;
};

}

Move ChooseMove(Bot bot, const GameCore& core, IRandom& ties, const std::vector<Move>& possible) {
    Judge judge(core);
    std::vector<Move> moves = possible;
    if (bot == Bot::skilled) std::ranges::copy(judge.BonusPairs(), std::back_inserter(moves));
    RandomUtils::Shuffle(moves, ties);
    Move best = moves.front();
    int bestValue = -1'000'000;
    for (auto& move : moves) {
        int value = 0;
        if (bot == Bot::skilled) value = judge.Value(move);
        else if (value = judge.Weight(move) * 10'000; value + 9'999 > bestValue) value += judge.Touched(move);
        if (value > bestValue) {
            bestValue = value;
            best = move;
        }
    }
    return best;
}

static int WorkOn(LevelTaskType goal, const Cell& cell, const GameCore& core) {
    using enum LevelTaskType;
    int work = 0;
    if (goal == REMOVE_TILE || goal == REMOVE_GOLDBAR) work += core.TileManager.GetTileLevel(cell.Pos);
    if (goal == REMOVE_IVY) work += core.IvyManager.TunerExists(cell.Pos);
    if (!cell.Chip) return work;
    for (const ChipModelBase* layer : cell.Chip->Models) {
        if (Counts(goal, layer->Kind()))
            work += std::max(1, layer->GetLevel()) + (layer->Kind() == LayerKind::JAR && layer->GetColor() == ChipColor::NONE);
        if (goal == REMOVE_IVY) work += layer->Kind() == LayerKind::IVY;
        if (goal == REMOVE_HOURGLASS && layer->Kind() == LayerKind::HOURGLASS) work += core.Grid.Height - cell.Pos.Y;
        if (goal == BIRD && layer->Kind() == LayerKind::BIRD) work += cell.Pos.Y;
    }
    return work;
}

int WorkLeft(const GameCore& core) {
    int work = 0;
    for (const LevelGoal& goal : core.LevelTasksProgress.Tasks) {
        if (goal.IsComplete()) continue;
        for (const Cell* cell : core.Grid.GetAllExistingCells()) work += WorkOn(goal.Type, *cell, core);
        if (const auto& road = core.OnGridStableManagers.FoxRoadManager; goal.Type == LevelTaskType::FOX && road.Fox())
            work += static_cast<int>(road.Roads().end() - std::ranges::find(road.Roads(), road.Fox()->Pos, &TunerFoxRoad::Pos));
    }
    return work;
}

void PlayMove(HeadlessGame& game, const Move& move) {
    if (move.IsDoubleClick()) game.core.InputManager.OnDoubleClick(move.Pos1);
    else game.core.InputManager.OnSwap(move.Pos1, move.Pos2, Point::NaN());
}
