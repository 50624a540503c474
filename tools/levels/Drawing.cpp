#include "tools/levels/Drawing.h"
#include <cmath>
#include <ranges>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include "foundation/CollectionUtils.h"
#include "tools/levels/Campaign.h"
#include "tools/levels/Recipes.h"
#include "tools/levels/Zones.h"

namespace {

// Remembers the offered value with the highest worth; of equal ones, the first.
template<class T> struct Best {
    T what{};
    int worth = -1000;
    bool IsEmpty() const { return worth == -1000; }
    void Offer(int itsWorth, const T& other) {
        if (itsWorth <= worth) return;
        worth = itsWorth;
        what = other;
    }
};

class Drawing : Zones {
public:
    Drawing(const Plan& plan, const Design& design) : Zones(plan.motif), plan(plan), design(design), board(motif) {
        for (auto& row : board)
            for (char& cell : row)
                if (!IsEmpty(cell)) cell = '?';
        for (auto& word : plan.mechanics) Sort(word);
    }

    std::string Text() {
        Fill();
        for (auto& place : places) place();
        for (auto& tool : tools) tool();
        if (fillings.size() < 3) Decorate();
        if (goals.empty()) throw Error(fmt::format("{}: nothing in this level is a goal", plan.number));
        std::string text =
            fmt::format("draft\nidea      {}\nmotif     {}\nhardness  {}\nmoves     20\ncolours  ", plan.idea, plan.motif, plan.hardness);
        for (int i = 0; i < design.colours; ++i) text += fmt::format(" {}", Color(i));
        text += "\n";
        for (auto& goal : goals) text += "goal      " + goal + "\n";
        text += lines;
        for (auto& [sign, meaning] : signs) text += fmt::format("sign      {} {}\n", sign, meaning);
        text += "\nboard\n";
        for (auto& row : board) text += fmt::format("{}\n", fmt::join(row, " "));
        for (auto& [name, rows] : maps) text += fmt::format("\n{}\n{}\n", name, fmt::join(rows, "\n"));
        return text;
    }

private:
    struct Filling {
        const Recipe& recipe;
        int strength; // number of layers; 0: the design decides
    };

    void Sort(const std::string& word) {
        const bool hasStrength = std::isdigit(word.back());
        const std::string name = hasStrength ? word.substr(0, word.size() - 1) : word;
        for (auto& recipe : Recipes())
            if (recipe.name == name) return fillings.push_back({recipe, hasStrength ? word.back() - '0' : 0});
        for (auto& rain : rains)
            if (rain.name == word) return AddLines(fmt::format("{}\n", rain.line));
        for (auto& tool : Tools())
            if (tool.name == word) return tools.push_back([&] { Put(tool); });
        const struct {
            std::string_view name;
            void (Drawing::*draw)();
            std::vector<std::function<void()>>& turn;
        } known[] = {{"ladybugs", &Drawing::Ladybugs, places}, {"birds", &Drawing::Birds, places},     {"fox", &Drawing::Fox, places},
                     {"river", &Drawing::River, places},       {"lid", &Drawing::Lid, places},         {"rooms", &Drawing::Rooms, places},
                     {"lanes", &Drawing::Lanes, places},       {"spiders", &Drawing::Spiders, places}, {"fuse", &Drawing::Fuse, tools},
                     {"pair", &Drawing::Pair, tools},          {"pinwheel", &Drawing::Pinwheel, tools}};
        for (auto& one : known)
            if (one.name == word) return one.turn.push_back([this, draw = one.draw] { (this->*draw)(); });
        for (std::string_view way : {"heart", "deep", "steps", "thin", "kept", "wrapped", "halves"})
            if (way == word) return ways.push_back(word);
        throw Error(fmt::format("{}: there is no recipe \"{}\"", Campaign::planFile, word));
    }
    bool Is(std::string_view way) const { return Contains(ways, way); }
    void AddLines(std::string_view more) {
        if (lines.find(more) == std::string::npos) lines += more;
    }
    [[noreturn]] void NoRoomFor(std::string_view what) const {
        throw Error(fmt::format("{}: the motif {} has no room for {}", plan.number, plan.motif, what));
    }

    char& At(Picture& picture, Point p) const { return picture[static_cast<size_t>(p.Y)][static_cast<size_t>(p.X)]; }
    bool IsPicture(Point p) const { return Zone(p) == 't' || Zone(p) == 'g'; }
    bool IsOpen(Point p) { return !IsEmpty(Zone(p)) && At(board, p) == '?'; }

    // Green, dark blue and yellow are nearly always included, because live events collect them. The other colours take turns.
    char Color(int i) const {
        static constexpr std::string_view turns[] = {"GBYRO", "BYGEP", "YGBRE", "BRYOP", "GYBPR",
                                                     "YBGOE", "RGYBP", "BGYRE", "YGBOR", "GRBEY"};
        return turns[static_cast<size_t>(plan.number) % std::size(turns)][static_cast<size_t>(i)];
    }
    char Sign(const std::string& meaning, char wanted) {
        for (auto& [sign, known] : signs)
            if (known == meaning) return sign;
        while (signs.contains(wanted)) wanted = wanted == 'z' ? 'a' : static_cast<char>(wanted + 1);
        signs[wanted] = meaning;
        return wanted;
    }
    Picture& Map(const std::string& name) {
        Picture& map = maps[name];
        if (map.empty()) {
            map = motif;
            for (auto& row : map)
                for (char& cell : row)
                    if (!IsEmpty(cell)) cell = '.';
        }
        return map;
    }

    // ---- the picture

    // Chooses about `wanted` cells in whole rows, from the bottom up: a wall can be low, but must have no holes.
    static std::vector<Point> Low(const std::vector<Point>& all, int wanted) {
        std::vector<Point> cells(all.rbegin(), all.rend());
        size_t end = std::min(cells.size(), static_cast<size_t>(wanted));
        while (end > 0 && end < cells.size() && cells[end].Y == cells[end - 1].Y) ++end;
        cells.resize(end);
        return cells;
    }
    void Fill() {
        if (fillings.empty()) return;
        const bool hasTraveller =
            std::ranges::any_of(plan.mechanics, [](auto& word) { return word == "ladybugs" || word == "birds" || word == "fox"; });
        const std::string_view zones[] = {fillings.size() == 1 || Is("halves") ? "tg" : "t", Is("halves") ? "tg" : "g", "d"};
        for (size_t i = 0; i < std::min(std::size(zones), fillings.size()); ++i) {
            const Recipe& recipe = fillings[i].recipe;
            static constexpr int few = 5;
            const bool isOnGround = !recipe.map.empty(); // turf, jam and ivy block nothing, so they matter only as a goal
            const bool isGoal = isOnGround || (i == 0 && (!hasTraveller || CountOf("t") >= few)) ||
                                (i == 1 && (design.countsGuard || Is("halves") || CountOf("t") < few));
            if (isGoal && !recipe.goal.empty()) CollectionUtils::AddDistinct(goals, std::string(recipe.goal));
            AddLines(recipe.lines);
            FillZone(i, zones[i]);
        }
        if (Contains(goals, "GOLDBAR")) Gold();
    }
    void FillZone(size_t index, std::string_view zones) {
        static constexpr int few = 6; // a zone with no more cells than this is filled completely
        const auto& [recipe, asked] = fillings[index];
        const auto all = Cells(zones);
        const int count = static_cast<int>(all.size()), most = recipe.most * (Is("halves") ? 2 : 1);
        const int strongest = asked ? asked : std::min(recipe.usual, index == 0 ? design.treasure : design.guard);
        const int share = recipe.name == "gold" ? 100 : design.share; // gold bars need all cells of the zone
        const int wanted = std::min(most, std::max(std::min(few, count), count * share / 100));
        const bool isWrapped = index == 0 && fillings.size() > 1 && Is("wrapped") && recipe.cell.find('+') == std::string_view::npos;
        const auto cells = index == 1 && !Is("halves") ? Low(all, wanted) : Spread(all, wanted);
        for (Point p : cells) {
            if (Is("halves") && (index == 0) != (2 * p.X < width)) continue;
            std::string what = Layered(recipe.cell, Strength(p, cells, strongest, index));
            if (isWrapped) what += "+" + Coloured(Layered(fillings[1].recipe.over, 1), p);
            if (!recipe.map.empty()) At(Map(std::string(recipe.map)), p) = what[0];
            else At(board, p) = Sign(Coloured(what, p), recipe.name[0]);
        }
    }
    std::string Coloured(std::string what, Point p) const { return what.ends_with(':') ? what + Color(FromEdge(p) / 2 % 3) : what; }

    // Returns how many layers a cell gets. In some designs, their number increases towards the middle ("heart"), the bottom
    // ("deep") or the right ("steps"). In a "thin" design, the cells that guard the treasure have only one layer on the right
    // side of the board: a weak spot for players to find.
    int Strength(Point p, const std::vector<Point>& cells, int strongest, size_t index) const {
        if (strongest == 1) return 1;
        if (Is("thin") && index == 1) return 2 * p.X > width ? 1 : strongest;
        const Point middle(width - 1, height - 1);
        auto far = [&](Point q) { return -std::abs(2 * q.X - middle.X) - std::abs(2 * q.Y - middle.Y); };
        auto rise = [&](auto height) {
            const auto [least, most] = std::ranges::minmax(cells | std::views::transform(height));
            return 1 + ((strongest - 1) * (height(p) - least) + (most - least) / 2) / std::max(1, most - least);
        };
        if (Is("deep")) return rise([](Point q) { return q.Y; });
        if (Is("steps")) return rise([](Point q) { return q.X; });
        if (Is("heart")) return rise(far);
        return strongest;
    }

    // Decorates with pieces of two colours, which players can use for their matches.
    void Decorate() {
        for (Point p : Cells("d"))
            if (IsOpen(p)) At(board, p) = Color((FromEdge(p) + p.Y) % 2);
    }

    static std::vector<Point> Rectangle(Point from, Point size) {
        std::vector<Point> cells;
        for (int i = 0; i < size.X * size.Y; ++i) cells.push_back(from + Point(i % size.X, i / size.X));
        return cells;
    }
    // Hides gold bars under the turf, the largest first. If the motif is symmetric, they are placed in pairs.
    void Gold() {
        Picture &turf = Map("turf"), &gold = Map("gold");
        char bar = 'a';
        const int most = 'a' + 2 + plan.number % 3 * 2;
        auto isFree = [&](Point p) { return !IsEmpty(Zone(p)) && std::isdigit(At(turf, p)) && At(gold, p) == '.'; };
        auto put = [&](const std::vector<Point>& cells) {
            for (Point p : cells) At(gold, p) = bar;
            ++bar;
        };
        for (Point size : {Point(4, 2), Point(2, 4), Point(1, 2), Point(2, 1)})
            ForEachCell([&](Point from) {
                const auto cells = Rectangle(from, size);
                if (bar >= most || !std::ranges::all_of(cells, isFree)) return;
                const Point mirrored(width - size.X - from.X, from.Y);
                if (!isSymmetric || from == mirrored) return put(cells);
                const auto twin = Rectangle(mirrored, size);
                const bool overlaps = std::abs(from.X - mirrored.X) < size.X;
                if (overlaps || !std::ranges::all_of(twin, isFree)) return;
                put(cells);
                put(twin);
            });
        if (bar == 'a') NoRoomFor("a bar of gold");
    }

    // ---- things that need a certain place

    void Ladybugs() {
        const int wanted = design.share < 100 ? 2 : design.treasure > 1 ? 4 : 3;
        const auto columns =
            Columns(wanted, [&](int x) { return Bottom(x) - Top(x) >= 4 && Bottom(x) >= height - 3 && IsOpen({x, Top(x)}); });
        if (columns.empty()) NoRoomFor("ladybugs");
        for (int x : columns) At(board, {x, Top(x)}) = Sign("HOURGLASS", 'l');
        for (int x = 0; x < width; ++x)
            if (Bottom(x) >= 0) At(Map("exits"), {x, Bottom(x)}) = 'x';
        goals.push_back(fmt::format("HOURGLASS {}", columns.size()));
    }
    void Birds() {
        auto lowest = [&](int x) {
            int y = Bottom(x);
            while (y > 0 && !(IsOpen({x, y}) && IsOpen({x, y - 1}))) --y;
            return y;
        };
        const auto columns = Columns(3, [&](int x) { return lowest(x) > 2; });
        if (columns.empty()) NoRoomFor("birds");
        for (int x : columns) At(Map("birds"), {x, lowest(x)}) = 'x';
        const int first = columns[columns.size() / 2];
        At(board, {first, lowest(first)}) = Sign("BIRD", 'b');
        goals.push_back(fmt::format("BIRD {}", design.share < 100 ? 1 : design.treasure > 1 ? 3 : 2));
        AddLines("cover     BIRDMOVE 3..5\n");
    }

    // The road goes right, up or down, and right again. It has seven steps if there is room for them.
    static constexpr int roadSteps = 7;
    std::vector<Point> Road(Point from, int corner, int toY) const {
        std::vector<Point> road = {from};
        while (road.back().X < corner) road.push_back(road.back() + Point(1, 0));
        while (road.back().Y != toY) road.push_back(road.back() + Point(0, toY > from.Y ? 1 : -1));
        while (road.back().X < width - 1 && static_cast<int>(road.size()) <= roadSteps) road.push_back(road.back() + Point(1, 0));
        return road;
    }
    // Finds a road over open cells, as low as possible.
    std::vector<Point> FindRoad() {
        Best<std::vector<Point>> best;
        auto isFree = [&](Point p) { return IsOpen(p) && (!maps.contains("turf") || At(maps["turf"], p) == '.'); };
        auto offer = [&](const std::vector<Point>& road, int corner) {
            if (road.back().X == corner || !std::ranges::all_of(road, isFree)) return;
            const int fromY = road.front().Y, toY = road.back().Y;
            const int bend = toY != fromY ? plan.number % 3 * 2 : 0; // some levels prefer a road with a bend
            best.Offer(fromY + toY + bend - 5 * std::abs(static_cast<int>(road.size()) - 1 - roadSteps), road);
        };
        ForEachCell([&](Point from) {
            for (int toY = 1; toY < height && from.Y > 0; ++toY) {
                const int lastCorner = toY == from.Y ? from.X : width - 1;
                for (int corner = from.X; corner <= lastCorner; ++corner) offer(Road(from, corner, toY), corner);
            }
        });
        if (best.IsEmpty()) NoRoomFor("a fox");
        return best.what;
    }
    void Fox() {
        const std::vector<Point> road = FindRoad();
        for (size_t i = 0; i < road.size(); ++i) {
            const Point step = i + 1 < road.size() ? road[i + 1] - road[i] : Point(1, 0);
            At(Map("fox"), road[i]) = step.X > 0 ? '>' : step.Y > 0 ? 'v' : '^';
        }
        At(board, road.front()) = Sign("FOX", 'f');
        At(board, road.back()) = Sign("FOXTARGET", 'h');
        goals.push_back("FOX");
        AddLines("cover     FOXMOVE 3..5\n");
    }

    // Puts breakable walls on top of the treasure.
    void Lid() {
        Picture& walls = Map(design.guard > 1 ? "walls 2" : "walls 1");
        for (Point p : Cells("t"))
            if (const Point above = p + Point(0, -1); Zone(above) != 't' && !IsEmpty(Zone(above))) At(walls, above) = '_';
    }
    // Draws an unbreakable wall in the middle. Its door is in the two lowest rows that are open on both sides.
    void Rooms() {
        const int x = (width - 1) / 2;
        int door = height;
        for (int y = 1; y < height; ++y)
            if (IsOpen({x, y}) && IsOpen({x + 1, y}) && IsOpen({x, y - 1}) && IsOpen({x + 1, y - 1})) door = y;
        if (door == height) NoRoomFor("a door");
        for (int y = 0; y < height; ++y)
            if (!IsEmpty(Zone({x, y})) && !IsEmpty(Zone({x + 1, y})) && y != door && y != door - 1) At(Map("walls"), {x, y}) = '|';
    }
    // Divides the board into lanes: draws unbreakable walls between them, from the top of the picture down.
    void Lanes() {
        int from = 0;
        while (from < height &&
               !std::ranges::any_of(motif[static_cast<size_t>(from)], [](char zone) { return zone == 't' || zone == 'g'; }))
            ++from;
        for (int x = 2; x < width - 2; x += width % 3 == 1 ? 5 : 3)
            for (int y = std::max(2, from); y < height; ++y)
                if (!IsEmpty(Zone({x, y})) && !IsEmpty(Zone({x + 1, y}))) At(Map("walls"), {x, y}) = '|';
    }
    // Draws teleports: pieces that fall out at the bottom left come in again at the top right.
    void River() {
        char letter = 'a';
        for (int x = 0; x < width; ++x)
            if (Bottom(x) >= 0) At(Map("spawns"), {x, Top(x)}) = 'x';
        for (int x = 0; x < width / 3; ++x) {
            const Point in(x, Bottom(x)), out(width - 1 - x, Top(width - 1 - x));
            if (in.Y - Top(x) < 2 || out.Y >= height || Bottom(out.X) - out.Y < 2) continue;
            At(Map("teleports"), in) = letter;
            At(Map("teleports"), out) = static_cast<char>(std::toupper(letter));
            At(Map("spawns"), out) = '.';
            ++letter;
        }
        if (letter == 'a') NoRoomFor("a river");
    }
    // Puts a spider into the middle of the treasure, which consists of webs.
    void Spiders() {
        const auto cells = Cells("t");
        if (cells.empty()) NoRoomFor("a spider");
        const Point middle = cells[cells.size() / 2];
        At(board, middle) = Sign("SPIDER", 's');
        if (isSymmetric) At(board, Mirror(middle)) = Sign("SPIDER", 's');
    }

    // ---- bonuses to plan with

    static int Distance(Point a, Point b) { return std::abs(a.X - b.X) + std::abs(a.Y - b.Y); }
    // Returns how well a bonus fits into the cell `from`. Counts the cells of the picture that only this bonus would hit. Bonuses
    // that don't need to aim fit best far away from the picture.
    int Aim(std::string_view bonus, Point from) {
        int worth = 0, nearest = 99;
        const bool aims = bonus != "PLANE" && bonus != "LIGHTNING" && !bonus.starts_with("EXTRA");
        ForEachCell([&](Point p) {
            if (!IsPicture(p)) return;
            nearest = std::min(nearest, Distance(from, p));
            if (aims && Hits(bonus, from, p) && !Contains(hit, p)) worth += Zone(p) == 't' ? 20 : 10;
        });
        return aims ? worth - 2 * nearest : 3 * std::min(nearest, 5) + from.Y;
    }
    // In a "kept" design, the bonuses are inside the picture. Returns the layer that covers them there; empty for other designs.
    std::string_view Cover() const { return Is("kept") ? fillings[fillings.size() > 1].recipe.over : std::string_view(); }
    bool CanPut(Point p) {
        if (Cover().empty()) return IsOpen(p) && p.Y > 0;
        return Zone(p) == (fillings.size() > 1 ? 'g' : 't') && !Contains(taken, p) && At(board, p) != '?';
    }
    void PutBonus(std::string_view bonus, Point p) {
        std::string what(bonus);
        if (!Cover().empty()) what += "+" + Coloured(Layered(Cover(), 1), p);
        At(board, p) = Sign(what, bonus == "LINE_H" ? 'h' : bonus == "LINE_V" ? 'v' : static_cast<char>(std::tolower(bonus[0])));
        taken.push_back(p);
        ForEachCell([&](Point q) {
            if (Hits(bonus, p, q)) hit.push_back(q);
        });
    }
    void Put(const Tool& tool) {
        if (Is("kept") && Cover().empty()) NoRoomFor("hidden bonuses");
        if (tool.name == "presents") AddLines(inSacks);
        const std::string_view favourite = tool.bonuses[static_cast<size_t>(plan.number) % tool.bonuses.size()];
        for (int i = 0; i < tool.count; ++i) {
            auto worthAsPair = [&](Point p) {
                if (!isSymmetric || i % 2 == 0 || Mirror(p).X != taken.back().X) return 0;
                return Mirror(p) == taken.back() ? 9 : 6;
            };
            Best<std::pair<std::string_view, Point>> best;
            for (std::string_view bonus : tool.bonuses)
                ForEachCell([&](Point p) {
                    if (CanPut(p)) best.Offer(Aim(bonus, p) + worthAsPair(p) + (bonus == favourite ? 8 : 0), {bonus, p});
                });
            if (best.IsEmpty()) NoRoomFor(tool.name);
            PutBonus(best.what.first, best.what.second);
        }
    }
    // Places a chain of three bonuses: an arrow triggers a second arrow, which triggers a bomb near the treasure.
    void Fuse() {
        struct Places {
            Point bomb, corner, start;
        };
        Best<Places> best;
        ForEachCell([&](Point bomb) {
            if (!IsOpen(bomb)) return;
            for (int y = 1; y < bomb.Y; ++y) {
                const Point corner(bomb.X, y);
                if (!IsOpen(corner)) continue;
                for (int x : {0, 1, width - 2, width - 1}) {
                    const int worth = Aim("BOMB", bomb) + Distance(corner, bomb) + 2 * std::abs(x - bomb.X);
                    if (std::abs(x - bomb.X) > 2 && IsOpen({x, y})) best.Offer(worth, {bomb, corner, {x, y}});
                }
            }
        });
        if (best.worth < 0) NoRoomFor("a fuse");
        PutBonus("BOMB", best.what.bomb);
        PutBonus("LINE_V", best.what.corner);
        PutBonus("LINE_H", best.what.start);
    }
    // Two bonuses side by side, for players to swap.
    void Pair() {
        Best<Point> best;
        ForEachCell([&](Point p) {
            if (!CanPut(p) || !CanPut(p + Point(1, 0))) return;
            const int worth = Aim("BOMB", p) + Aim("LINE_V", p) - std::abs(2 * p.X + 2 - width);
            best.Offer(worth, p);
        });
        if (best.IsEmpty()) NoRoomFor("a pair");
        PutBonus("BOMB", best.what);
        PutBonus(plan.number % 2 ? "LINE_V" : "LINE_H", best.what + Point(1, 0));
    }
    // Puts four arrows around the picture, like the arms of a pinwheel: the line that each one clears runs beside the middle.
    void Pinwheel() {
        const auto cells = Cells("t");
        Point sum;
        for (Point p : cells) sum = sum + p;
        const int count = static_cast<int>(cells.size());
        const Point middle((2 * sum.X + count) / (2 * count), (2 * sum.Y + count) / (2 * count));
        for (Point step : {Point(1, 0), Point(-1, 0), Point(0, 1), Point(0, -1)}) {
            Point p = middle + Point(step.Y, -step.X);
            while (!IsEmpty(Zone(p)) && !IsOpen(p)) p = p + step;
            if (!IsEmpty(Zone(p))) PutBonus(step.X ? "LINE_H" : "LINE_V", p);
        }
        if (taken.size() < 3) NoRoomFor("a pinwheel");
    }

    const Plan& plan;
    const Design design;
    Picture board;
    std::vector<Filling> fillings;
    std::vector<std::function<void()>> places, tools;
    std::vector<std::string> ways;
    std::vector<Point> taken, hit; // cells that contain a bonus, and cells that a bonus hits
    std::map<char, std::string> signs;
    std::map<std::string, Picture> maps;
    std::vector<std::string> goals;
    std::string lines;
};

}

std::string DrawLevel(const Plan& plan, const Design& design) { return Drawing(plan, design).Text(); }
