#include "leveldrawing/LevelRules.h"
#include <numeric>
#include <set>
#include <fmt/format.h>
#include "foundation/CollectionUtils.h"
#include "foundation/text/TextParser.h"
#include "match3/board/BoardConstants.h"
#include "match3/board/HeadlessGame.h"
#include "match3/levelfiles/LevelText.h"
#include "match3/pieces/Compatibility.h"
#include "match3/pieces/HighestLevels.h"

namespace {

constexpr int unbreakable = Constants::WallLevelConsiderInfinite;

// Returns the name that messages use: "a black acorn".
const char* NameOf(CommonCellContentType content) {
    using enum CommonCellContentType;
    // clang-format off
    switch (content) {
    case UNKNOWN: return "something"; case CHIP: return "a plain piece"; case STONE: return "a crate";
    case GROUND_WITH_GOLD: return "earth with gold"; case GROUND: return "earth"; case BOX_EMPTY: return "a coloured box";
    case FOX: return "the fox"; case FOXTARGET: return "the fox's target"; case BIRD: return "a bird"; case COGWHEEL: return "an acorn";
    case HOURGLASS: return "a ladybug"; case GRANITE: return "granite"; case FLOWER: return "a flower"; case BLACK: return "a black acorn";
    case EXTRA_MOVES: return "extra moves"; case JAR: return "a jar"; case BONUS: return "a bonus";
    case GROUND_WITH_CHIP: return "earth over a piece"; case STONE_CHIP: return "a crate over a piece"; case BLOCK: return "a chain";
    case ICE: return "ice"; case FOXMOVE: return "a paw"; case BIRDMOVE: return "a feather"; case IVY_1: case IVY_2: return "ivy";
    case BOX: return "a coloured box over a piece"; case GLASS: return "amber"; case SURPRIZE: return "a sack";
    case TILE: return "turf"; case JAM: return "jam"; case TELEPORT: return "a teleport"; case UNDERTILE: return "gold";
    case FOX_ROAD: return "a fox road"; case BIRD_BORN: return "a bird point"; case WALL: return "a wall";
    case CHIP_TYPES: return "an exit"; case BORN_POINTS: return "a spawn cell"; case NM: return "a quiet zone"; case WATER: return "water";
    case BONUS_PLUS: return "a + for boosters"; case BONUS_MINUS: return "a - for boosters";
    }
    // clang-format on
    return "";
}

// The highest level of a piece or cover, by its name in level files; 0 if it has no levels.
int HighestOf(std::string_view name) {
    if (name == "STONE_WITH_CHIP") name = "STONE"; // in "sack" lines: a crate over a piece
    const LayerRow *piece = FindPiece(name), *row = piece ? piece : FindCover(name);
    // A metal web has a different name for each of its levels, so none of these names needs a level.
    return !row || row->kind == LayerKind::METAL_WEB ? 0 : HighestLevel(row->kind);
}

// Returns how many of 20 opening boards offer at least three moves. In a good level, at least `livelyBoards` of them do.
constexpr int openingBoards = 20, livelyBoards = 18;
int CountLively(const LevelStructure& record) {
    auto level = std::make_shared<const LevelStructure>(record);
    int lively = 0;
    for (int seed = 1; seed <= openingBoards; ++seed) {
        GameCore core({}, StartLevel(level, 0, Match3GameReason::Common, {}, static_cast<uint32_t>(record.LevelId * 1000 + seed)));
        lively += core.HintManager.GetAllPossibleMoves(false).size() >= 3;
    }
    return lively;
}

class Rules {
public:
    Rules(const LevelStructure& record, bool hasLesson) : record(record), hasLesson(hasLesson) {}

    std::vector<LevelFault> All() {
        if (record.GetWidth() > Constants::WidthMax || record.GetHeight() > Constants::HeightMax)
            Fail(fmt::format("the board is {} x {}; make it at most {} x {}", record.GetWidth(), record.GetHeight(), Constants::WidthMax,
                             Constants::HeightMax));
        ForEachCell([&](Point p) { Together(p, Drawn(p)); });
        Holes();
        ForEachCell([&](Point p) { Levels(p); });
        Goals();
        Gold();
        Locks();
        Sacks();
        Balances();
        Neighbours();
        Teleports();
        if (record.Seed && !hasLesson) Fail("a seed makes every try the same game; only lessons may have one");
        if (faults.empty()) BuiltBoards();
        if (faults.empty()) Reach();
        return std::move(faults);
    }

private:
    void Fail(Point p, const std::string& text) { faults.push_back({p, text}); }
    void Fail(const std::string& text) { faults.push_back({{}, text}); }
    template<class F> void ForEachCell(F visit) const {
        for (int y = 0; y < record.GetHeight(); ++y)
            for (int x = 0; x < record.GetWidth(); ++x)
                if (record.GetFieldValue(x, y)) visit(Point(x, y));
    }
    static bool In(const std::optional<LevelStructure::Cells<bool>>& map, Point p) {
        return map && (*map)[static_cast<size_t>(p.X)][static_cast<size_t>(p.Y)];
    }

    // ---- things in the same cell

    std::vector<CommonCellContentType> Ground(Point p) const {
        std::vector<CommonCellContentType> there;
        auto add = [&](bool is, CommonCellContentType content) {
            if (is) there.push_back(content);
        };
        add(record.GetTunerTile(p.X, p.Y) > 0, CommonCellContentType::TILE);
        add(record.HasJam(p.X, p.Y), CommonCellContentType::JAM);
        add(record.GetTunerIvy(p.X, p.Y) > 0, CommonCellContentType::IVY_1);
        add(record.GetTunerFoxRoad(p.X, p.Y) != FoxDirectionType::NONE, CommonCellContentType::FOX_ROAD);
        add(golden.contains({p.X, p.Y}), CommonCellContentType::UNDERTILE);
        return there;
    }
    std::vector<CommonCellContentType> Drawn(Point p) {
        std::vector<CommonCellContentType> there = Ground(p);
        if (auto* piece = record.GetChipType(p.X, p.Y)) there.push_back(ToCommonCellContentType(piece->Type));
        for (auto& layer : record.GetModifiers(p.X, p.Y)) there.push_back(ToCommonCellContentType(layer.Type));
        auto add = [&](bool is, CommonCellContentType content) {
            if (is) there.push_back(content);
        };
        bool isTeleport = false;
        for (auto& teleport : record.Teleports.value_or(std::vector<TeleportData>())) isTeleport |= teleport.In == p || teleport.Out == p;
        add(isTeleport, CommonCellContentType::TELEPORT);
        add(In(record.BornPoints, p), CommonCellContentType::BORN_POINTS);
        add(In(record.NmPattern, p), CommonCellContentType::NM);
        add(record.HasBonusPlus(p.X, p.Y), CommonCellContentType::BONUS_PLUS);
        add(record.HasBonusMinus(p.X, p.Y), CommonCellContentType::BONUS_MINUS);
        add(In(record.BirdBornPoints, p), CommonCellContentType::BIRD_BORN);
        add(record.GetWallInfo(p.X, p.Y).has_value(), CommonCellContentType::WALL);
        add(In(record.HourGlassExits, p), CommonCellContentType::CHIP_TYPES);
        return there;
    }
    bool Together(Point p, const std::vector<CommonCellContentType>& there) {
        for (auto& [kind, others] : IncompatibleContents())
            if (Contains(there, kind))
                for (CommonCellContentType other : others)
                    if (Contains(there, other)) {
                        Fail(p, fmt::format("{} and {} can't share a cell; remove one of them", NameOf(kind), NameOf(other)));
                        return false;
                    }
        return true;
    }

    void Levels(Point p) {
        auto check = [&](const std::string& kind, int level) {
            const int highest = HighestOf(kind);
            if (highest && (level < 1 || level > highest))
                Fail(p, fmt::format("{} needs a level from 1 to {}, like {}1", kind, highest, kind));
            if (!highest && level > 1) Fail(p, fmt::format("{} has no levels; remove the {}", kind, level));
        };
        if (auto* piece = record.GetChipType(p.X, p.Y)) check(piece->Type, piece->Level);
        for (auto& layer : record.GetModifiers(p.X, p.Y)) check(EnumName(layer.Type), layer.Level);
        if (auto wall = record.GetWallInfo(p.X, p.Y); wall && wall->Level > highestWall && wall->Level != unbreakable)
            Fail(p, fmt::format("a wall breaks after 1 to {} hits, like walls 1, or never", highestWall));
    }

    // Finds turf, jam and the like in holes, where players can't clear them.
    void Holes() {
        for (int y = 0; y < record.GetHeight(); ++y)
            for (int x = 0; x < record.GetWidth(); ++x)
                if (auto there = Ground({x, y}); !record.GetFieldValue(x, y) && !there.empty())
                    Fail({x, y},
                         fmt::format("{} in a hole; remove it (in the editor: click twice with \"Eraser\")", NameOf(there.front())));
    }

    std::vector<CommonCellContentType> Built(const Cell& cell) const {
        std::vector<CommonCellContentType> there = Ground(cell.Pos);
        for (const ChipModelBase* layer : cell.Chip->Models) {
            const LayerRow& row = layer->row;
            const bool isPiece = layer == cell.Chip->Models[0];
            auto content = isPiece ? ToCommonCellContentType(row.piece) : CommonCellContentType::UNKNOWN;
            const auto cover = EnumValue<ModifierType>(row.cover.empty() ? row.piece : row.cover);
            if (content == CommonCellContentType::UNKNOWN && cover) content = ToCommonCellContentType(*cover);
            there.push_back(content);
        }
        return there;
    }
    // Builds several opening boards, and checks that their random pieces fit the ground and that enough boards offer moves.
    void BuiltBoards() {
        auto level = std::make_shared<const LevelStructure>(record);
        for (int seed = 1; seed <= openingBoards; ++seed) {
            GameCore core({}, StartLevel(level, 0, Match3GameReason::Common, {}, static_cast<uint32_t>(record.LevelId * 1000 + seed)));
            for (const Cell* cell : core.Grid.GetAllExistingCells())
                if (cell->Chip && !Together(cell->Pos, Built(*cell))) return;
        }
        if (int lively = CountLively(record); lively < livelyBoards)
            Fail(fmt::format("only {} of {} opening boards offer three moves; give the pieces more room or use fewer colours", lively,
                             openingBoards));
    }

    // Checks that new pieces can reach every cell of the board once everything that can be broken is gone.
    void Reach() {
        auto empty = std::make_shared<LevelStructure>(record);
        ForEachCell([&](Point p) {
            const auto x = static_cast<size_t>(p.X), y = static_cast<size_t>(p.Y);
            empty->TypePattern[x][y].reset();
            empty->ModifierPattern[x][y].clear();
            if (auto wall = record.GetWallInfo(p.X, p.Y); wall && wall->Level < unbreakable) (*empty->Walls)[x][y].reset();
        });
        empty->IvyPattern.reset();
        empty->TunerFoxRoad.reset();
        empty->ChipModifierSpawnBalance.clear();
        empty->LevelTasksData = {{LevelTaskType::REMOVE_BONUS_ANY}};
        empty->LevelTasksData[0].Parameters.Set("amount", "99");
        HeadlessGame game(empty, 1);
        game.RunUntilStable();
        for (const Cell* cell : game.core.Grid.GetAllExistingCells())
            if (!game.core.FallManager.IsCellReachable(cell->Pos))
                return Fail(cell->Pos,
                            std::string("nothing can fall into this cell; open a way from above") +
                                (record.BlockingHoles ? ", or remove the flag BlockingHoles (\"Holes stop falling pieces\")" : ""));
    }

    // ---- goals

    int Pieces(std::string_view type) const { return record.GetPredefinedChipTypeCount(type); }
    int Layers(ModifierType type) const { return record.GetPredefinedChipModifierCount(type); }
    bool Covers(ModifierType type) const {
        return std::ranges::any_of(record.ChipModifierSpawnBalance,
                                   [&](auto& balance) { return balance.Id == type && balance.Val1 + balance.Val2 > 0; });
    }
    bool Spawns(std::string_view type) const {
        return std::ranges::any_of(record.ChipTypeSpawnBalance,
                                   [&](auto& balance) { return balance.Id == type && balance.Val1 + balance.Val2 > 0; });
    }

    void Goals() {
        if (record.LevelTasksData.empty()) Fail("there is no goal; add one, like goal ICE");
        for (auto& goal : LevelTasksProgress::GoalsOf(record)) {
            const std::string name = GoalName({goal.Type});
            if (goal.InitialAmount < 1)
                Fail(fmt::format("the goal {} counts what is drawn, but the board has none of it; draw some", name));
            if (goal.Type == LevelTaskType::REMOVE_COLOR) Color(goal);
            if (goal.Type == LevelTaskType::REMOVE_HOURGLASS) Ladybugs(goal);
            if (goal.Type == LevelTaskType::BIRD) Birds(goal);
            if (goal.Type == LevelTaskType::FOX) Fox();
            if (goal.Type == LevelTaskType::SPREAD_JAM && record.CountCells([&](int x, int y) { return record.HasJam(x, y); }) == 0)
                Fail("there is no jam that could spread; draw a cell with jam");
        }
    }
    void Gold() {
        ForEachCell([&](Point p) {
            if (golden.contains({p.X, p.Y}) && record.GetTunerTile(p.X, p.Y) == 0) Fail(p, "no turf covers the gold here; draw some");
        });
    }
    void Locks() {
        int locks = 0, keys = 0;
        ForEachCell([&](Point p) {
            int lock = 0, key = 0;
            for (auto& layer : record.GetModifiers(p.X, p.Y)) {
                if (layer.Type == ModifierType::LOCK) lock = layer.Level;
                if (layer.Type == ModifierType::LOCKKEY) key = 1;
            }
            locks += lock;
            if (lock == 0) keys += key; // a key under a lock can't be used, so it isn't counted
        });
        if (locks > keys && !Covers(ModifierType::LOCKKEY))
            Fail(fmt::format("the locks need {} keys, {} are there; draw more or add cover LOCKKEY 2..3", locks, keys));
    }
    void Sacks() {
        if (Layers(ModifierType::SURPRIZE) == 0 && !Covers(ModifierType::SURPRIZE)) return;
        float weight = 0;
        for (auto& balance : record.SurprizeChipTypeSpawnBalance.value_or(std::vector<SpawnBalance<std::string>>()))
            if (balance.BalanceType == BalanceType::Weights) weight += balance.Val1;
        if (weight <= 0) Fail("the sacks are empty; add a line like sack BOMB 1");
    }
    void Color(const LevelGoal& goal) {
        const std::string color = EnumName(goal.Color);
        if (!Spawns(color) && Pieces(color) < goal.InitialAmount)
            Fail(
                fmt::format("{} pieces don't fall in, and only {} are drawn; the goal needs {}", color, Pieces(color), goal.InitialAmount));
    }
    void Ladybugs(const LevelGoal& goal) {
        if (Pieces("HOURGLASS") < goal.InitialAmount && !Spawns("HOURGLASS"))
            Fail(fmt::format("the goal needs {} ladybugs, but only {} are drawn", goal.InitialAmount, Pieces("HOURGLASS")));
        if (record.CountCells([&](int x, int y) { return In(record.HourGlassExits, {x, y}); }) == 0)
            return Fail("ladybugs need an exit; add the map exits");
        if (Spawns("HOURGLASS") && record.CountCells([&](int x, int y) { return In(record.BornPoints, {x, y}) && FindsExit({x, y}); }) == 0)
            Fail("no ladybug that falls in finds an exit; draw one below a spawn cell");
        ForEachCell([&](Point p) {
            auto* piece = record.GetChipType(p.X, p.Y);
            if (piece && piece->Type == "HOURGLASS" && !FindsExit(p)) Fail(p, "this ladybug finds no exit; draw one further down");
        });
    }
    // Whether a ladybug finds an exit from here by falling and by players' swaps to the side.
    bool FindsExit(Point from) const {
        std::set<std::pair<int, int>> seen;
        std::vector<Point> open = {from};
        while (!open.empty()) {
            const Point p = open.back();
            open.pop_back();
            if (p.X < 0 || p.X >= record.GetWidth() || !record.GetFieldValue(p.X, p.Y) || !seen.insert({p.X, p.Y}).second) continue;
            if (In(record.HourGlassExits, p)) return true;
            auto isOpen = [&](Point step) {
                auto wall = WallBetween(p, p + step);
                return !wall || wall->Level < unbreakable;
            };
            if (auto below = Below(p); below && isOpen({0, 1})) open.push_back(*below);
            for (Point side : {Point(-1, 0), Point(1, 0)})
                if (isOpen(side)) open.push_back(p + side);
            for (auto& teleport : record.Teleports.value_or(std::vector<TeleportData>()))
                if (teleport.In == p) open.push_back(teleport.Out);
        }
        return false;
    }
    // `a` and `b` must be neighbouring cells.
    std::optional<WallInfo> WallBetween(Point a, Point b) const {
        auto wall = record.GetWallInfo(std::min(a.X, b.X), std::min(a.Y, b.Y));
        const bool isAcross =
            wall && (wall->Orientation == WallOrientation::BOTH || (wall->Orientation == WallOrientation::VERTICAL) == (a.Y == b.Y));
        return isAcross ? wall : std::nullopt;
    }
    std::optional<Point> Below(Point p) const {
        while (++p.Y < record.GetHeight())
            if (record.GetFieldValue(p.X, p.Y)) return p;
        return std::nullopt;
    }
    void Birds(const LevelGoal& goal) {
        // How many feathers each bird on the opening board needs: one for each cell above it.
        std::vector<int> climbs;
        int points = 0, shortest = record.GetHeight(); // shortest: the fewest feathers that a later bird can need
        ForEachCell([&](Point p) {
            int above = 0;
            for (int y = 0; y < p.Y; ++y) above += record.GetFieldValue(p.X, y);
            if (auto* piece = record.GetChipType(p.X, p.Y); piece && piece->Type == "BIRD") climbs.push_back(above);
            if (!In(record.BirdBornPoints, p)) return;
            ++points;
            shortest = std::min(shortest, above);
            if (p.Y == 0 || !record.GetFieldValue(p.X, p.Y - 1)) Fail(p, "no cell is above this bird point; move it down");
        });
        if (points == 0 && Pieces("BIRD") < goal.InitialAmount) return Fail("the goal needs more birds than are drawn; add the map birds");
        std::ranges::sort(climbs);
        climbs.resize(static_cast<size_t>(goal.InitialAmount), shortest);
        const int feathers = std::accumulate(climbs.begin(), climbs.end(), 0);
        if (Layers(ModifierType::BIRDMOVE) < feathers && !Covers(ModifierType::BIRDMOVE))
            Fail(fmt::format("the birds need {} feathers; draw them or add cover BIRDMOVE 2..4", feathers));
    }
    void Fox() {
        Point at = Point::NaN();
        ForEachCell([&](Point p) {
            if (auto* piece = record.GetChipType(p.X, p.Y); piece && piece->Type == "FOX") at = p;
        });
        if (at.IsNaN()) return Fail("there is no fox");
        static constexpr Point steps[] = {{0, 0}, {0, -1}, {1, 0}, {0, 1}, {-1, 0}};
        int length = 0;
        for (; length < 200; ++length) {
            if (auto* piece = record.GetChipType(at.X, at.Y); piece && piece->Type == "FOXTARGET") {
                if (record.GetTunerFoxRoad(at.X, at.Y) == FoxDirectionType::NONE)
                    Fail(at, "the road must reach into the fox's target; give this cell a direction that leads off the road");
                break;
            }
            const Point next = at + steps[static_cast<size_t>(record.GetTunerFoxRoad(at.X, at.Y))];
            if (next == at || next.X < 0 || next.Y < 0 || next.X >= record.GetWidth() || next.Y >= record.GetHeight() ||
                !record.GetFieldValue(next.X, next.Y))
                return Fail(at, "the fox's road ends here, before its target");
            if (WallBetween(at, next)) return Fail(at, "a wall blocks the fox's road");
            at = next;
        }
        if (length == 200) return Fail("the fox's road leads in a circle");
        if (Layers(ModifierType::FOXMOVE) < length && !Covers(ModifierType::FOXMOVE))
            Fail(fmt::format("the fox needs {} paws; draw them or add cover FOXMOVE 2..4", length));
    }

    // Finds contents that are in different cells now, but would later meet in a cell that they can't share: ivy and jam spread,
    // and pieces with feathers fall.
    void Neighbours() {
        const bool hasIvy = record.CountCells([&](int x, int y) { return record.GetTunerIvy(x, y) > 0; }) > 0;
        const bool hasJam = record.CountCells([&](int x, int y) { return record.HasJam(x, y); }) > 0;
        const bool hasRoad = record.CountCells([&](int x, int y) { return record.GetTunerFoxRoad(x, y) != FoxDirectionType::NONE; }) > 0;
        const bool hasTurf = record.CountCells([&](int x, int y) { return record.GetTunerTile(x, y) > 0; }) > 0;
        const bool hasPaws = Layers(ModifierType::FOXMOVE) > 0 || Covers(ModifierType::FOXMOVE);
        auto check = [&](bool spreads, const char* what, bool isThere, const char* onto) {
            if (spreads && isThere) Fail(fmt::format("{} would end up on {}; remove one of them", what, onto));
        };
        check(hasIvy, "ivy", hasTurf, "turf");
        check(hasIvy, "ivy", !golden.empty(), "gold");
        check(hasJam, "jam", hasIvy, "ivy");
        check(hasJam, "jam", !golden.empty(), "gold");
        check(hasJam, "jam", hasPaws, "paws");
        check(hasJam, "jam", hasRoad, "a fox road");
        check(Layers(ModifierType::BIRDMOVE) > 0 || Covers(ModifierType::BIRDMOVE), "feathers", hasRoad, "a fox road");
    }
    void Teleports() {
        const bool grows =
            record.IvyPattern || Pieces("SPIDERWEB_SIMPLE_TYPE") + Pieces("SPIDERWEB_METAL_1_TYPE") + Pieces("SPIDERWEB_METAL_2_TYPE") > 0;
        if (grows && record.Teleports)
            Fail("ivy or webs may close all spawn cells, and pieces would fall through the teleports forever; remove one of them");
        for (auto& teleport : record.Teleports.value_or(std::vector<TeleportData>())) {
            const Point in = teleport.In;
            if (!record.BlockingHoles && !record.GetFieldValue(in.X, std::min(in.Y + 1, record.GetHeight() - 1)) && Below(in))
                Fail(in, "pieces would fall through the hole, not into this teleport; add flags BlockingHoles DiagonalFalling");
        }
    }

    // ---- pieces and covers that fall in

    void Balances() {
        // The last three are only in sacks.
        static constexpr std::string_view counted[] = {
            "ARROW", "HOURGLASS", "GROUND", "GROUND_WITH_GOLD", "COGWHEEL", "BLACK", "EXTRA_MOVES", "JAR", "ICE", "GLASS", "BLOCK"};
        auto levels = [&](const char* line, const std::string& kind, const auto& byWeight) {
            const int highest = HighestOf(kind);
            if (highest && (byWeight.empty() || std::ranges::any_of(byWeight, [&](auto& entry) { return entry.first > highest; })))
                Fail(fmt::format("{} {} needs levels from 1 to {}; add levels 1:1", line, kind, highest));
        };
        auto check = [&](auto& balances, const char* line) {
            for (auto& balance : balances) {
                if (balance.BalanceType == BalanceType::MinMax && !EnumValue<ChipColor>(balance.Id) &&
                    std::ranges::find(counted, balance.Id) == std::end(counted))
                    Fail(fmt::format("{} {} would never stop falling in, because it isn't counted; write a weight instead", line,
                                     balance.Id));
                levels(line, balance.Id, balance.LevelByWeight);
            }
        };
        check(record.ChipTypeSpawnBalance, "spawn");
        if (std::ranges::none_of(record.ChipTypeSpawnBalance,
                                 [](auto& balance) { return balance.BalanceType == BalanceType::Weights && balance.Val1 > 0; }))
            Fail("nothing falls in; add a line like colours R G B Y O");
        for (auto& balance : record.ChipTypeSpawnBalance)
            if (balance.Id == "BOX_EMPTY") Fail("spawn BOX_EMPTY would fall in without a colour; draw the boxes, or put them into sacks");
        if (record.SurprizeChipTypeSpawnBalance) check(*record.SurprizeChipTypeSpawnBalance, "sack");
        for (auto& balance : record.ChipModifierSpawnBalance) {
            const std::string name = EnumName(balance.Id);
            if (balance.BalanceType != BalanceType::MinMax)
                Fail(fmt::format("cover {} needs a minimum and a maximum; with a weight it never falls in. Write cover {} 2..4", name,
                                 name));
            levels("cover", name, balance.LevelByWeight);
        }

        static constexpr std::string_view bare[] = {"FOX",    "FOXTARGET",        "BIRD",    "STONE", "BOX_EMPTY",
                                                    "GROUND", "GROUND_WITH_GOLD", "GRANITE", "FLOWER"};
        for (ModifierType cover : {ModifierType::ICE, ModifierType::BLOCK, ModifierType::GLASS})
            if (Covers(cover))
                for (std::string_view piece : bare)
                    if (Pieces(piece) > 0)
                        Fail(fmt::format("cover {} would also appear on {}; remove one of them", EnumName(cover), piece));
    }

    static std::set<std::pair<int, int>> GoldOf(const LevelStructure& record) {
        std::set<std::pair<int, int>> cells;
        for (int x = 0; x < record.GetWidth(); ++x)
            for (int y = 0; y < record.GetHeight(); ++y)
                if (auto gold = record.GetUndertileObjectData(x, y))
                    for (int dx = 0; dx < gold->Width; ++dx)
                        for (int dy = 0; dy < gold->Height; ++dy) cells.insert({x + dx, y + dy});
        return cells;
    }

    const LevelStructure& record;
    const bool hasLesson;
    const std::set<std::pair<int, int>> golden = GoldOf(record);
    std::vector<LevelFault> faults;
};

}

std::string GoalName(const LevelTaskData& goal) {
    std::string name = EnumName(goal.Type);
    if (name.starts_with("REMOVE_")) name = name.substr(7);
    for (auto& [key, value] : goal.Parameters) {
        if (key == "color") name += fmt::format(" {}", LevelText::colorLetters[static_cast<size_t>(*TextParser::Int(value))]);
        if (key == "bonusType") name += " " + EnumName(static_cast<BonusType>(*TextParser::Int(value)));
    }
    return name;
}

std::string LevelFault::Message() const { return cell ? LevelText::NameOf(*cell) + ": " + text : text; }

std::vector<LevelFault> FaultsOf(const LevelStructure& level, bool hasLesson) {
    try {
        return Rules(level, hasLesson).All();
    } catch (const Error& error) { // the opening board can't be built
        return {{{}, error.what()}};
    }
}
