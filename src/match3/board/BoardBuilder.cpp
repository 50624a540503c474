#include "match3/board/BoardBuilder.h"
#include "foundation/CollectionUtils.h"
#include "foundation/Random.h"
#include "match3/board/GameCore.h"
#include "match3/mechanics/BornManager.h"
#include "match3/mechanics/Walls.h"
#include "match3/pieces/LogicFactory.h"

using Names = std::vector<std::string>;

static void AddNew(Names& names, const std::string& name) { CollectionUtils::AddDistinct(names, name); }
static void AddNew(Names& names, const Names& more) {
    for (auto& name : more) AddNew(names, name);
}

namespace {

class Fill {
public:
    explicit Fill(GameCore& core) : core(core), grid(core.Grid), level(core.LevelStructure) {}

    void Run() {
        std::vector<Cell*> uncolouredSacks, random;
        for (Cell* cell : grid.GetAllExistingCells()) {
            const auto [x, y] = std::pair(cell->Pos.X, cell->Pos.Y);
            auto* type = level.GetChipType(x, y);
            auto& layers = level.GetModifiers(x, y);
            auto sack = std::ranges::find(layers, ModifierType::SURPRIZE, &ModifierTypeStruct::Type);
            if (sack != layers.end() && sack->Color == ChipColor::NONE) uncolouredSacks.push_back(cell);
            else if (sack != layers.end()) Place(*cell, {EnumName(sack->Color), -1});
            else if (type) Place(*cell, *type);
            else random.push_back(cell);
        }
        FillCells(uncolouredSacks, [&](Cell& cell, Names& excluded) {
            AddNew(excluded, MatchExclusions(cell));
            return DataFor(cell, {DataFor(cell, excluded).Type.Type, -1});
        });
        FillCells(random, [&](Cell& cell, Names& excluded) {
            Names names = MatchExclusions(cell);
            AddNew(names, MoveExclusions(cell));
            AddNew(excluded, names);
            return DataFor(cell, excluded);
        });
        if (level.CreateEmpty) {
            const PointGrid<bool> accessible = BoardBuilder::GetAccessibleCells(core);
            for (Cell* cell : random)
                if (!accessible.Get(cell->Pos) && level.GetModifiers(cell->Pos.X, cell->Pos.Y).empty()) cell->Chip = nullptr;
        }
    }

private:
    // A cell keeps the layers that its designer drew; a cell without layers can get random ones.
    ChipGenerateData DataFor(Cell& cell, ChipTypeStruct type) {
        auto& layers = level.GetModifiers(cell.Pos.X, cell.Pos.Y);
        return {std::move(type), layers.empty() ? core.ChipGeneratorManager.GetRandomModifier() : layers};
    }
    ChipGenerateData DataFor(Cell& cell, Names& excluded) {
        if (!level.GetModifiers(cell.Pos.X, cell.Pos.Y).empty()) { // the piece under a layer is never a blocker
            static const Names blockers = [] {
                Names names;
                auto types = EnumValues<ChipTypes>();
                // The generator subtracts the weights of excluded types in the order of this list, which affects rounding.
                std::ranges::sort(types);
                for (ChipTypes type : types) names.push_back(EnumName(type));
                return names;
            }();
            excluded.insert(excluded.end(), blockers.begin(), blockers.end());
        }
        return DataFor(cell, core.ChipGeneratorManager.GetRandomType(excluded));
    }
    void Place(Cell& cell, ChipTypeStruct type) { core.ChipGeneratorManager.GenerateChip(cell, DataFor(cell, std::move(type))); }

    // Fills one cell after the other. If every possible piece is excluded, the previous cell gets another colour; after too many
    // attempts any piece is accepted.
    template<class Draw> void FillCells(const std::vector<Cell*>& cells, Draw&& draw) {
        std::vector<Names> excluded(cells.size());
        size_t attempts = 0;
        for (size_t i = 0; i < cells.size();) {
            ChipGenerateData data = draw(*cells[i], excluded[i]);
            const bool isExcluded = Contains(excluded[i], data.Type.Type);
            if (++attempts <= 100 * cells.size() && isExcluded && i > 0) {
                Cell& before = *cells[i - 1];
                if (before.Chip) excluded[i - 1].push_back(EnumName(before.Chip->Color));
                excluded[i].clear();
                before.Chip = nullptr;
                --i;
            } else {
                core.ChipGeneratorManager.GenerateChip(*cells[i], data);
                ++i;
            }
        }
    }

    // Returns the colour that all these cells match by, or nothing if they differ.
    template<class... More> std::optional<ChipColor> CommonColor(Point first, More... more) const {
        auto colorAt = [&](Point p) -> std::optional<ChipColor> {
            Cell* cell = grid.GetCellSafe(p);
            if (!cell || !cell->Chip || !cell->Chip->IsMatchable()) return std::nullopt;
            return cell->Chip->Color;
        };
        auto color = colorAt(first);
        return color && ((colorAt(more) == color) && ...) ? color : std::nullopt;
    }
    template<class... Cells> void Exclude(Names& names, Cells... cells) const {
        if (auto color = CommonColor(cells...)) AddNew(names, EnumName(*color));
    }

    Names MatchExclusions(const Cell& cell) const {
        const Point p = cell.Pos;
        auto at = [&](int dx, int dy) { return Point(p.X + dx, p.Y + dy); };
        Names names;
        Exclude(names, at(-2, 0), at(-1, 0));
        Exclude(names, at(2, 0), at(1, 0));
        Exclude(names, at(-1, 0), at(1, 0));
        Exclude(names, at(0, -2), at(0, -1));
        Exclude(names, at(0, 2), at(0, 1));
        Exclude(names, at(0, -1), at(0, 1));
        Exclude(names, at(-1, -1), at(0, -1), at(-1, 0)); // colours that would complete a square of 2 × 2
        Exclude(names, at(0, -1), at(1, -1), at(1, 0));
        Exclude(names, at(-1, 0), at(-1, 1), at(0, 1));
        Exclude(names, at(1, 0), at(1, 1), at(0, 1));
        return names;
    }

    // Returns the colours with which a piece in this cell would allow a match by a single swap. Such a swap is forbidden in a
    // no-move zone and beside it.
    Names MoveExclusions(const Cell& cell) const {
        Names names;
        if (!level.NmPattern) return names;
        const Point p = cell.Pos;
        auto isZone = [&](Point q) { return level.NoMatchApplicable(q.X, q.Y); };
        for (Direction dir : {Direction::TOP, Direction::DOWN, Direction::LEFT, Direction::RIGHT})
            if (Cell* next = grid.GetNeighbourCell(p, dir); next && (isZone(p) || isZone(next->Pos))) AddNew(names, MatchExclusions(*next));
        for (Direction dir : {Direction::TOP, Direction::DOWN, Direction::LEFT, Direction::RIGHT}) {
            const Point d = Offset(dir), s(-d.Y, d.X);
            auto at = [&](int along, int aside) { return Point(p.X + along * d.X + aside * s.X, p.Y + along * d.Y + aside * s.Y); };
            const std::pair<Point, Point> pairs[] = {{at(1, 0), at(3, 0)},   {at(2, 0), at(3, 0)},  {at(-1, 0), at(2, 0)},
                                                     {at(-2, 0), at(1, 0)},  {at(1, 0), at(2, 1)},  {at(1, 0), at(2, -1)},
                                                     {at(1, 1), at(2, 0)},   {at(1, -1), at(2, 0)}, {at(1, 1), at(-1, 0)},
                                                     {at(1, -1), at(-1, 0)}, {at(1, 1), at(1, -1)}};
            for (auto& [a, b] : pairs)
                if (CommonColor(a, b) && (isZone(a) || isZone(b) || isZone(p))) Exclude(names, a, b);
        }
        return names;
    }

    GameCore& core;
    const Grid& grid;
    const LevelStructure& level;
};

// Finds the cells that pieces can reach, by a flood fill from the spawn cells.
class Access {
public:
    explicit Access(GameCore& core) : core(core), grid(core.Grid), accessible(grid.Width, grid.Height) {}
    PointGrid<bool> Run() {
        for (Point born : core.BornManager.Borns()) Mark(born);
        return std::move(accessible);
    }

private:
    bool Wall(Point a, Point b) const { return core.WallManager.HasWallBetweenCells(a, b); }

    void Mark(Point p) {
        if (!grid.IsInGridBounds(p.X, p.Y) || accessible[p]) return;
        accessible[p] = true;
        Cell* cell = grid.GetCellSafe(p);
        if (cell ? cell->Chip && !cell->Chip->IsStaticFallable() : core.LevelStructure.BlockingHoles) return;
        const Point below = p + Offset(Direction::DOWN);
        if (!Wall(p, below)) Mark(below);
        if (!cell || !core.LevelStructure.DiagonalFalling) return;
        for (int dx : {1, -1}) {
            const Point to(p.X + dx, p.Y + 1), beside(to.X, p.Y);
            const bool blocked = (Wall(p, beside) || Wall(beside, to)) && (Wall(p, below) || Wall(below, to));
            if (grid.GetCellSafe(to) && !blocked) Mark(to);
        }
        if (auto* teleport = core.TeleportManager.GetTeleportByInPoint(p);
            teleport && !Wall(teleport->Out, teleport->Out + Offset(Direction::TOP)) && !Wall(p, below))
            Mark(teleport->Out);
    }

    GameCore& core;
    const Grid& grid;
    PointGrid<bool> accessible;
};

}

void BoardBuilder::InitializeChips(GameCore& core) { Fill(core).Run(); }
PointGrid<bool> BoardBuilder::GetAccessibleCells(GameCore& core) { return Access(core).Run(); }

void BoardBuilder::InitReshuffleAndSingleMoveCreate(GameCore& core) {
    if (!ReshuffleHelper::NeedReshuffle(core)) return;
    auto chips = ReshuffleHelper::GetChipsToShuffle(core);
    if (!chips.empty() && ReshuffleHelper::DoReshuffle(core, chips)) return;
    for (int x = 0; x < core.Grid.Width; ++x)
        for (int y = 0; y < core.Grid.Height; ++y)
            for (Point step : {Point(1, 0), Point(0, 1)}) {
                const Point p(x, y);
                PossibleMatchTrinity trinity(core, p, p + step, p + step + step);
                if (trinity.CanCreatePossibleMatch()) return trinity.DoCreatePossibleMatch();
            }
}

// ---- one forced move

bool PossibleMatchTrinity::CanSwap(Point p) const {
    Cell* cell = core.Grid.GetCellSafe(p);
    return cell && cell->Chip && cell->Chip->TopHas(Trait::Swapable);
}
bool PossibleMatchTrinity::IsReplaceable(Point p) const {
    Cell* cell = core.Grid.GetCellSafe(p);
    return cell && cell->Chip && cell->Chip->IsMatchable() && cell->Chip->TopIs(LayerKind::COLOR);
}

bool PossibleMatchTrinity::CanCreatePossibleMatch() {
    for (int i = 0; i < 3; ++i) {
        if (!CanSwap(points[i]) || !IsReplaceable(points[i])) continue;
        static1 = points[i == 0 ? 1 : 0];
        static2 = points[i == 2 ? 1 : 2];
        swapPoint = points[i];
        neighbour = FindNeighbour(static1, static2, swapPoint);
        if (!neighbour.IsNaN()) return true;
    }
    return false;
}
Point PossibleMatchTrinity::FindNeighbour(Point a, Point b, Point swap) const {
    if (!IsReplaceable(a) || !IsReplaceable(b)) return Point::NaN();
    for (Direction dir : {Direction::TOP, Direction::DOWN, Direction::LEFT, Direction::RIGHT}) {
        const Point p = swap + Offset(dir);
        if (p != a && p != b && CanSwap(p) && IsReplaceable(p)) return p;
    }
    return Point::NaN();
}
void PossibleMatchTrinity::DoCreatePossibleMatch() {
    const ChipColor color = core.Grid.GetCell(static1).Chip->Color;
    ReplaceChip(static2, color);
    ReplaceChip(neighbour, color);
    ReplaceChip(swapPoint, GetAnyOtherColor(color));
}
void PossibleMatchTrinity::ReplaceChip(Point p, ChipColor color) {
    core.Grid.GetCell(p).Chip = &LogicFactory::CreateChip(core, p, LayerKind::COLOR, {.color = color});
}
ChipColor PossibleMatchTrinity::GetAnyOtherColor(ChipColor color) const {
    for (auto* cell : core.Grid.GetAllExistingCells())
        if (cell->Chip && cell->Chip->Color != ChipColor::NONE)
            for (auto* model : cell->Chip->Models)
                if (model->row.IsColoured() && model->GetColor() != color) return model->GetColor();
    EngineLog::Write(LogLevel::error, "", "No other color but: " + EnumName(color));
    return color == ChipColor::RED ? ChipColor::GREEN : ChipColor::RED;
}

// ---- reshuffle

bool ReshuffleHelper::NeedReshuffle(GameCore& core) { return core.HintManager.GetAllPossibleMoves(true).empty(); }

std::vector<Chip*> ReshuffleHelper::GetChipsToShuffle(GameCore& core) {
    return core.Grid.GetChipsByFunc([](const Chip& chip) { return chip.TopIs(LayerKind::COLOR); });
}

bool ReshuffleHelper::DoReshuffle(GameCore& core, std::vector<Chip*>& chips) {
    std::vector<Cell*> places;
    for (auto* chip : chips) places.push_back(&core.Grid.GetCell(chip->Pos));
    for (int tries = 0; tries < 200; ++tries) {
        RandomUtils::Shuffle(chips, core.Random);
        for (size_t i = 0; i < chips.size(); ++i) {
            chips[i]->Pos = places[i]->Pos;
            places[i]->Chip = chips[i];
        }
        if (core.MatchManager.FindMatchedLines().empty() && !NeedReshuffle(core)) return true;
    }
    return false;
}
