#include "tools/levels/Drawing.h"
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <sstream>
#include "engine/Files.h"
#include "tools/levels/Campaign.h"
#include "tools/levels/Recipes.h"

namespace {

using Picture = std::vector<std::string>;               // rows

const Recipe& FindRecipe(const std::string& name) {
    for (auto& recipe : Recipes())
        if (recipe.name == name) return recipe;
    throw Error(fmt::format("{}: there is no recipe \"{}\"", Campaign::planFile, name));
}

Picture ReadMotif(const std::string& name) {
    const std::string path = Campaign::motifsFolder + name + ".motif";
    Picture rows;
    std::istringstream text(Files::ReadOrFail(path));
    for (std::string line; std::getline(text, line);) {
        if (line.empty() || line.starts_with("//")) continue;
        if (line.find_first_not_of(".#~tgd") != std::string::npos) throw Error(path + ": a motif is drawn with . # ~ t g d");
        if (!rows.empty() && rows[0].size() != line.size()) throw Error(path + ": its rows differ in length");
        rows.push_back(line);
    }
    if (rows.empty()) throw Error(path + ": nothing is drawn");
    return rows;
}

class Drawing {
public:
    Drawing(const Plan& plan, const Design& design)
        : plan(plan), design(design), motif(ReadMotif(plan.motif)), width(static_cast<int>(motif[0].size())), height(static_cast<int>(motif.size())),
          isSymmetric(std::ranges::all_of(motif, [](auto& row) { return std::equal(row.begin(), row.end(), row.rbegin()); })), board(motif) {
        for (auto& row : board)
            for (char& cell : row)
                if (!IsEmpty(cell)) cell = '?';
    }

    std::string Text() {
        Fill();
        std::string text = fmt::format("draft\nidea      {}\nmotif     {}\nhardness  {}\nmoves     20\ncolours  ", plan.idea, plan.motif, plan.hardness);
        for (int i = 0; i < design.colours; ++i) text += fmt::format(" {}", Color(i));
        text += "\n";
        AddCollecting();
        for (auto& goal : goals) text += "goal      " + goal + "\n";
        text += lines;
        for (auto& [sign, meaning] : signs) text += fmt::format("sign      {} {}\n", sign, meaning);
        text += "\nboard\n";
        for (auto& row : board) text += fmt::format("{}\n", fmt::join(row, " "));
        for (auto& [name, rows] : maps) text += fmt::format("\n{}\n{}\n", name, fmt::join(rows, "\n"));
        return text;
    }

private:
    static bool IsEmpty(char sign) { return sign == '#' || sign == '~'; }
    char& At(Picture& picture, Point p) const { return picture[static_cast<size_t>(p.Y)][static_cast<size_t>(p.X)]; }
    char Zone(Point p) const { return p.X < 0 || p.Y < 0 || p.X >= width || p.Y >= height ? '#' : motif[static_cast<size_t>(p.Y)][static_cast<size_t>(p.X)]; }
    bool IsOpen(Point p) { return !IsEmpty(Zone(p)) && At(board, p) == '?'; }
    int FromEdge(Point p) const { return isSymmetric ? std::min(p.X, width - 1 - p.X) : p.X; }

    // Neighbouring levels differ in their colours.
    char Color(int i) const {
        static constexpr std::string_view palettes[] = {"RGBYP", "YBEOG", "PGYBO", "BRYEG", "OBGPY", "GERYB", "BOPGE"};
        return palettes[static_cast<size_t>(plan.number) % std::size(palettes)][static_cast<size_t>(i)];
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

    // What is collected besides, or where nothing else counts: colours, and now and then bonuses.
    void AddCollecting() {
        const bool isAlone = goals.empty();
        if (design.extraGoal == 0 && !isAlone) return;
        const bool hasSacks = std::ranges::find(plan.mechanics, "sacks") != plan.mechanics.end();       // which are full of bonuses
        if (!isAlone && !hasSacks && plan.number % 2) return goals.push_back(fmt::format("BONUS_ANY {}", 1 + 3 * design.extraGoal));
        for (int i = 0; i < (isAlone ? 2 : 1); ++i) goals.push_back(fmt::format("COLOR {} {}", Color(i), 20 + 10 * design.extraGoal));
    }

    // The cells of a zone, or of part of it in an even pattern: every fourth, every second, all.
    std::vector<Point> Cells(std::string_view zones, int wanted) const {
        std::vector<Point> classes[3], cells;
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                const Point p(x, y);
                if (zones.find(Zone(p)) == std::string_view::npos) continue;
                const int from = FromEdge(p);
                classes[(from + y) % 2 ? 2 : y % 2].push_back(p);
            }
        for (auto& some : classes) {
            const int count = static_cast<int>(cells.size()), more = static_cast<int>(some.size());
            if (count > 0 && more > 0 && std::abs(count + more - wanted) >= std::abs(count - wanted)) break;
            cells.insert(cells.end(), some.begin(), some.end());
        }
        return cells;
    }
    int CountOf(std::string_view zones) const {
        int count = 0;
        for (auto& row : motif) count += static_cast<int>(std::ranges::count_if(row, [&](char zone) { return zones.find(zone) != std::string_view::npos; }));
        return count;
    }

    void Fill() {
        static constexpr std::string_view places[] = {"ladybugs", "birds", "fox", "walls", "teleports"};
        auto hasPlace = [&](size_t i) { return std::ranges::find(places, plan.mechanics[i]) != std::end(places); };
        const size_t count = plan.mechanics.size();
        const bool hasTreasure = !hasPlace(0), hasGuard = count > 1 && !hasPlace(1);
        if (hasTreasure) {
            const Recipe& recipe = Begin(0, true);
            FillZone(recipe, "t", design.treasure, design.isTreasureStrong);
            if (count == 1 || hasPlace(1)) FillZone(recipe, "g", design.guard, design.isGuardStrong);
        }
        if (hasGuard) {
            static constexpr int few = 5;
            const Recipe& recipe = Begin(1, design.countsGuard || CountOf("t") < few);
            FillZone(recipe, "g", design.guard, design.isGuardStrong);
            if (!hasTreasure) FillZone(recipe, "t", design.treasure, design.isTreasureStrong);
        }
        if (std::ranges::find(goals, "GOLDBAR") != goals.end()) Gold();
        if (count > 2 && !hasPlace(2)) FillZone(Begin(2, false), "d", 100, false);
        else Decorate();
        for (size_t i = 0; i < count; ++i)
            if (hasPlace(i)) Place(plan.mechanics[i]);
    }

    const Recipe& Begin(size_t mechanic, bool isGoal) {
        const Recipe& recipe = FindRecipe(plan.mechanics[mechanic]);
        const bool isOnGround = !recipe.map.empty();            // it blocks nothing, so it matters only as a goal
        if ((isGoal || isOnGround) && !recipe.goal.empty()) goals.push_back(std::string(recipe.goal));
        lines += recipe.lines;
        return recipe;
    }
    void FillZone(const Recipe& recipe, std::string_view zone, int share, bool isStrong) {
        static constexpr int few = 4;                       // are never thinned out
        const std::string what(isStrong ? recipe.strong : recipe.weak);
        const int count = CountOf(zone);
        if (recipe.name == "gold") share = 100;             // bars need room
        for (Point p : Cells(zone, std::min(recipe.most, std::max(std::min(few, count), count * share / 100)))) {
            if (!recipe.map.empty()) At(Map(std::string(recipe.map)), p) = what[0];
            else if (what.ends_with(':')) At(board, p) = Sign(what + Color(FromEdge(p) % 2), zone[0]);
            else At(board, p) = Sign(what, zone[0]);
        }
    }
    // Pieces in two colours, which the player may use as they lie.
    void Decorate() {
        for (Point p : Cells("d", 99)) At(board, p) = Color((FromEdge(p) + p.Y) % 2);
    }

    // The largest bars that fit under the turf, in pairs where the picture is symmetric.
    void Gold() {
        Picture &turf = Map("turf"), &gold = Map("gold");
        char bar = 'a';
        auto fits = [&](Point from, Point size) {
            for (int x = 0; x < size.X; ++x)
                for (int y = 0; y < size.Y; ++y) {
                    const Point p = from + Point(x, y);
                    if (IsEmpty(Zone(p)) || !std::isdigit(At(turf, p)) || At(gold, p) != '.') return false;
                }
            return true;
        };
        auto put = [&](Point from, Point size) {
            for (int x = 0; x < size.X; ++x)
                for (int y = 0; y < size.Y; ++y) At(gold, from + Point(x, y)) = bar;
            ++bar;
        };
        const int most = 'a' + 2 + plan.number % 3 * 2;
        for (Point size : {Point(4, 2), Point(2, 4), Point(1, 2), Point(2, 1)})
            for (int y = 0; y < height; ++y)
                for (int x = 0; x < width && bar < most; ++x) {
                    const Point from(x, y), mirrored(width - size.X - x, y);
                    if (!fits(from, size)) continue;
                    const bool isOwnMirror = !isSymmetric || x == mirrored.X, overlaps = std::abs(x - mirrored.X) < size.X;
                    if (!isOwnMirror && (overlaps || !fits(mirrored, size))) continue;
                    put(from, size);
                    if (!isOwnMirror) put(mirrored, size);
                }
        if (bar > 'a') return;
        std::ranges::replace(goals, std::string("GOLDBAR"), std::string("TILE"));      // no room for a bar
        maps.erase("gold");
    }

    void Place(const std::string& mechanic) {
        const Recipe& recipe = FindRecipe(mechanic);
        lines += recipe.lines;
        if (mechanic == "ladybugs") Ladybugs();
        if (mechanic == "birds") Birds();
        if (mechanic == "fox") Fox();
        if (mechanic == "walls") Lid();
        if (mechanic == "teleports") Teleports();
    }

    [[noreturn]] void NoRoomFor(std::string_view what) const {
        throw Error(fmt::format("{}: the motif {} has no room for {}", plan.number, plan.motif, what));
    }

    int Top(int x) const {
        int y = 0;
        while (y < height && IsEmpty(Zone({x, y}))) ++y;
        return y;
    }
    int Bottom(int x) const {
        int y = height - 1;
        while (y >= 0 && IsEmpty(Zone({x, y}))) --y;
        return y;
    }
    // Some of the columns that are good for it, evenly spread.
    template<class F> std::vector<int> Columns(int count, F isGood) const {
        std::vector<int> good, chosen;
        for (int x = 0; x < width; ++x)
            if (isGood(x)) good.push_back(x);
        const int size = static_cast<int>(good.size());
        count = std::min(count, size);
        for (int i = 0; i < count; ++i) {
            const int mirrored = count - 1 - i, at = i <= mirrored ? (2 * i + 1) * size / (2 * count) : size - 1 - (2 * mirrored + 1) * size / (2 * count);
            chosen.push_back(good[static_cast<size_t>(at)]);
        }
        return chosen;
    }

    void Ladybugs() {
        const auto columns = Columns(design.treasure < 100 ? 2 : design.isTreasureStrong ? 4 : 3,
                                     [&](int x) { return Bottom(x) - Top(x) >= 4 && Bottom(x) >= height - 3 && IsOpen({x, Top(x)}); });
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
        goals.push_back(fmt::format("BIRD {}", design.treasure < 100 ? 1 : design.isTreasureStrong ? 3 : 2));
    }

    // Right, up or down, and right again. A road has seven steps where there is room for them.
    static constexpr int roadSteps = 7;
    std::vector<Point> Road(Point from, int corner, int toY) const {
        std::vector<Point> road = {from};
        while (road.back().X < corner) road.push_back(road.back() + Point(1, 0));
        while (road.back().Y != toY) road.push_back(road.back() + Point(0, toY > from.Y ? 1 : -1));
        while (road.back().X < width - 1 && static_cast<int>(road.size()) <= roadSteps) road.push_back(road.back() + Point(1, 0));
        return road;
    }
    // The road lies over open cells, as low as possible.
    void Fox() {
        auto isFree = [&](Point p) { return IsOpen(p) && (!maps.contains("turf") || At(maps["turf"], p) == '.'); };
        std::vector<Point> best;
        int bestScore = -1000;
        for (int y = 1; y < height; ++y)
            for (int x = 0; x < width; ++x)
                for (int toY = 1; toY < height; ++toY)
                    for (int corner = x; corner < width && (toY != y || corner == x); ++corner) {
                        const auto road = Road({x, y}, corner, toY);
                        if (road.back().X == corner || !std::ranges::all_of(road, isFree)) continue;
                        const int bend = toY != y ? plan.number % 3 * 2 : 0;        // some levels like a winding road
                        const int score = y + toY + bend - 5 * std::abs(static_cast<int>(road.size()) - 1 - roadSteps);
                        if (score > bestScore) bestScore = score, best = road;
                    }
        if (best.empty()) NoRoomFor("a fox");
        for (size_t i = 0; i < best.size(); ++i) {
            const Point step = i + 1 < best.size() ? best[i + 1] - best[i] : Point(1, 0);
            At(Map("fox"), best[i]) = step.X > 0 ? '>' : step.Y > 0 ? 'v' : '^';
        }
        At(board, best.front()) = Sign("FOX", 'f');
        At(board, best.back()) = Sign("FOXTARGET", 'h');
        goals.push_back("FOX");
    }

    // Walls that an explosion breaks lie on the treasure.
    void Lid() {
        Picture& walls = Map(design.isGuardStrong ? "walls 2" : "walls 1");
        for (Point p : Cells("t", 99))
            if (const Point above = p + Point(0, -1); Zone(above) != 't' && !IsEmpty(Zone(above))) At(walls, above) = '_';
    }
    // What falls out on the left comes in on the right.
    void Teleports() {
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
    }

    const Plan& plan;
    const Design design;
    const Picture motif;
    const int width, height;
    const bool isSymmetric;
    Picture board;
    std::map<char, std::string> signs;
    std::map<std::string, Picture> maps;
    std::vector<std::string> goals;
    std::string lines;
};

}

std::string DrawLevel(const Plan& plan, const Design& design) { return Drawing(plan, design).Text(); }
