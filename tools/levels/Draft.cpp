// Makes levels from the plan: a motif, whose zones are filled by recipes, and as many moves as its band wants.
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <sstream>
#include "engine/AtomicWrite.h"
#include "foundation/TextParser.h"
#include "tools/levels/Commands.h"
#include "tools/levels/Measure.h"
#include "tools/levels/Recipes.h"
#include "tools/levels/Rules.h"

namespace {

constexpr int games = 60;                   // enough to choose between drawings; `tune` is exact

struct Plan {
    int number = 0;
    std::string motif, idea;
    std::vector<std::string> mechanics;     // the first is the treasure, the second guards it
};

std::vector<std::string> Split(const std::string& text, char at, size_t most = 99) {
    std::vector<std::string> parts;
    size_t from = 0;
    for (size_t to; parts.size() + 1 < most && (to = text.find(at, from)) != std::string::npos; from = to + 1) parts.push_back(text.substr(from, to - from));
    parts.push_back(text.substr(from));
    return parts;
}

std::map<int, Plan> ReadPlan() {
    std::map<int, Plan> plans;
    std::istringstream text(Campaign::ReadFile(Campaign::planFile));
    std::string line;
    std::getline(text, line);               // level,motif,mechanics,idea
    for (int row = 2; std::getline(text, line); ++row) {
        auto cells = Split(line, ',', 4);
        auto number = TextParser::Int(cells[0]);
        if (cells.size() != 4 || !number) throw Error(fmt::format("{}:{}: a row is level,motif,mechanics,idea", Campaign::planFile, row));
        if (cells[3].size() > 1 && cells[3].front() == '"') cells[3] = cells[3].substr(1, cells[3].size() - 2);
        plans[*number] = {*number, cells[1], cells[3], Split(cells[2], ' ')};
    }
    return plans;
}

using Picture = std::vector<std::string>;   // rows
Picture ReadMotif(const std::string& name) {
    Picture rows;
    std::istringstream text(Campaign::ReadFile(Campaign::motifsFolder + name + ".motif"));
    for (std::string line; std::getline(text, line);)
        if (!line.empty() && !line.starts_with("//")) rows.push_back(line);
    return rows;
}
const Recipe& FindRecipe(const std::string& name) {
    for (auto& recipe : Recipes())
        if (recipe.name == name) return recipe;
    throw Error(fmt::format("{}: there is no recipe \"{}\"", Campaign::planFile, name));
}

// What may change until the level can be won often enough, and not too often.
struct Design {
    bool isStrong = false, hasGuard = true;
    int colours = 5, colourGoal = 0;
    int treasure = 99;                      // cells of it
};

class Drawing {
public:
    Drawing(const Plan& plan, const Design& design) : plan(plan), design(design), motif(ReadMotif(plan.motif)) {
        for (auto& row : motif) cells.emplace_back(row.size(), "?");
        for (size_t y = 0; y < motif.size(); ++y)
            for (size_t x = 0; x < motif[y].size(); ++x)
                if (motif[y][x] == '#' || motif[y][x] == '~') cells[y][x] = motif[y][x];
    }

    std::string Text() {
        const Recipe& treasure = FindRecipe(plan.mechanics[0]);
        Fill(treasure, 't', design.treasure);
        if (plan.mechanics.size() > 1 && design.hasGuard) Fill(FindRecipe(plan.mechanics[1]), 'g', 99);

        const int place = (plan.number - 1) % 10 + 1;
        const char* hardness = place == 10 ? plan.number >= 90 && plan.number % 30 == 0 ? "very_hard" : "hard" : place == 5 ? "hard" : "normal";
        std::string text = fmt::format("draft\nidea      {}\nmotif     {}\nhardness  {}\nmoves     20\ncolours   ", plan.idea, plan.motif, hardness);
        for (int i = 0; i < design.colours; ++i) text += fmt::format("{}{}", i ? " " : "", Color(i));
        text += "\n";
        for (auto& goal : goals) text += "goal      " + goal + "\n";
        if (design.colourGoal > 0 || goals.empty()) text += fmt::format("goal      COLOR {} {}\n", Color(plan.number), std::max(20, design.colourGoal));
        text += lines + "\nboard\n";
        size_t width = 1;
        for (auto& row : cells)
            for (auto& cell : row) width = std::max(width, cell.size());
        for (auto& row : cells) {
            std::string line;
            for (auto& cell : row) line += fmt::format("{:<{}} ", cell, width);
            text += line.substr(0, line.find_last_not_of(' ') + 1) + "\n";
        }
        for (auto& [name, rows] : maps) text += fmt::format("\n{}\n{}\n", name, fmt::join(rows, "\n"));
        return text;
    }

private:
    char Color(int i) const {               // each chapter has colours of its own
        return LevelText::colorLetters[static_cast<size_t>(i % design.colours + plan.number / 10) % LevelText::colorLetters.size()];
    }
    Picture& Map(const std::string& name) {
        auto& rows = maps[name];
        if (rows.empty())
            for (auto& row : motif) {
                rows.emplace_back();
                for (char sign : row) rows.back() += sign == '#' || sign == '~' ? sign : '.';
            }
        return rows;
    }
    bool IsOpen(size_t x, size_t y) const { return y < cells.size() && x < cells[y].size() && cells[y][x] == "?"; }

    void Fill(const Recipe& recipe, char zone, int most) {
        if (!recipe.goal.empty() && (zone == 't' || plan.number % 3 == 0 || design.treasure < 99)) goals.push_back(std::string(recipe.goal));
        lines += recipe.lines;
        if (recipe.name == "ladybugs") return Ladybugs(zone);
        if (recipe.name == "birds") return Birds();
        if (recipe.name == "fox") return Fox();
        int count = 0;
        for (size_t y = 0; y < motif.size(); ++y)
            for (size_t x = 0; x < motif[y].size(); ++x) {
                if (motif[y][x] != zone || count >= most || !IsOpen(x, y)) continue;
                ++count;
                if (!recipe.map.empty()) Map(std::string(recipe.map))[y][x] = (design.isStrong ? recipe.strongSign : recipe.weakSign)[0];
                else cells[y][x] = design.isStrong ? recipe.strong : recipe.weak;
                if (cells[y][x].ends_with(':')) cells[y][x] += Color(static_cast<int>(x));
            }
        if (recipe.name == "gold") Gold(zone);
    }

    // Bars of two cells, wherever turf lies on both.
    void Gold(char zone) {
        Picture& turf = Map("turf");
        char bar = 'a';
        for (size_t y = 0; y < motif.size(); ++y)
            for (size_t x = 0; x < motif[y].size(); ++x)
                for (auto [dx, dy] : {std::pair<size_t, size_t>(1, 0), {0, 1}}) {
                    if (motif[y][x] != zone || y + dy >= motif.size() || x + dx >= motif[y].size() || bar > 'f') continue;
                    Picture& gold = Map("gold");
                    if (!std::isdigit(turf[y][x]) || !std::isdigit(turf[y + dy][x + dx]) || gold[y][x] != '.' || gold[y + dy][x + dx] != '.') continue;
                    gold[y][x] = gold[y + dy][x + dx] = bar++;
                }
        if (bar == 'a') goals.back() = "TILE", maps.erase("gold");
    }
    void Ladybugs(char) {
        int count = 0;
        for (size_t x = 1; x < motif[0].size() && count < 3; x += 3)
            for (size_t y = 0; y + 4 < motif.size(); ++y)
                if (IsOpen(x, y)) {
                    cells[y][x] = "HOURGLASS";
                    ++count;
                    break;
                }
        goals.back() += fmt::format(" {}", count);
        for (size_t x = 0; x < motif[0].size(); ++x)
            for (size_t y = motif.size(); y-- > 0;)
                if (motif[y][x] != '#' && motif[y][x] != '~') {
                    Map("exits")[y][x] = 'x';
                    break;
                }
    }
    void Birds() {
        Picture& points = Map("birds");
        int count = 0;
        for (size_t y = motif.size() - 1; y >= motif.size() / 2 && count == 0; --y)
            for (size_t x = 0; x < motif[y].size(); ++x)
                if (IsOpen(x, y) && IsOpen(x, y - 1)) {
                    points[y][x] = 'x';
                    if (count++ == 0) cells[y][x] = "BIRD";
                }
        goals.back() += design.isStrong ? " 3" : " 2";
    }
    // Along the longest open row, as low as possible.
    void Fox() {
        size_t bestLength = 0, bestX = 0, bestY = 0;
        for (size_t y = 1; y < motif.size(); ++y)
            for (size_t x = 0; x < motif[y].size(); ++x) {
                size_t length = 0;
                while (IsOpen(x + length, y) && length < 8) ++length;
                if (length >= bestLength) bestLength = length, bestX = x, bestY = y;
            }
        Picture& road = Map("fox");
        for (size_t i = 0; i < bestLength; ++i) road[bestY][bestX + i] = '>';
        if (bestX + bestLength < motif[bestY].size()) road[bestY][bestX + bestLength - 1] = '^';        // off the road
        cells[bestY][bestX] = "FOX";
        cells[bestY][bestX + bestLength - 1] = "FOXTARGET";
    }

    const Plan& plan;
    const Design design;
    const Picture motif;
    std::vector<std::vector<std::string>> cells;
    std::map<std::string, Picture> maps;
    std::vector<std::string> goals;
    std::string lines;
};

// Changes one thing. False: there is nothing left to change.
bool MakeEasier(Design& design) {
    if (design.isStrong) return design.isStrong = false, true;
    if (design.colourGoal > 0) return design.colourGoal = 0, true;
    if (design.treasure > 8) return design.treasure = 8, true;
    if (design.colours > 4) return design.colours = 4, true;
    if (design.hasGuard) return design.hasGuard = false, true;
    if (design.treasure > 4) return design.treasure = 4, true;
    return false;
}
bool MakeLivelier(Design& design) {
    if (design.colours > 4) return design.colours = 4, true;
    if (design.hasGuard) return design.hasGuard = false, true;
    if (design.treasure > 8) return design.treasure = 8, true;
    if (design.treasure > 4) return design.treasure = 4, true;
    return false;
}
bool MakeHarder(Design& design) {
    design.colourGoal += 30;
    return design.colourGoal < 200;
}

std::string DraftOne(const Plan& plan) {
    const std::string path = Campaign::PathOf(plan.number);
    Design design{.isStrong = plan.number % 5 == 0};
    std::string best, line;
    double nearest = 1000;
    for (int attempt = 0; attempt < 8; ++attempt) {
        std::string text = Drawing(plan, design).Text();
        const CampaignLevel level = LevelText::Parse(text, path);
        if (CountLively(level.record) < livelyBoards && MakeLivelier(design)) {
            --attempt;
            continue;
        }
        const Campaign::Band band = Campaign::BandOf(plan.number, level.record.HardnessType);
        const Measured casual = Measure(level.record, Bot::casual, games);
        const int moves = BestMoves(casual, band);
        const double rate = casual.Rate(moves), distance = std::abs(rate - band.Middle());
        if (distance < nearest) {
            nearest = distance;
            text.replace(text.find("moves     20"), 12, fmt::format("moves     {}", moves));
            best = text;
            line = band.Contains(rate) ? "" : fmt::format("{}: casual {:.0f} % at {} moves; needs another motif or recipe\n", plan.number, rate, moves);
        }
        if (band.Contains(rate)) break;
        if (!(rate < band.Middle() ? MakeEasier(design) : MakeHarder(design))) break;
    }
    AtomicWrite(path, best);
    return line;
}

}

bool Draft(Campaign::Range range) {
    std::vector<Plan> plans;
    for (auto& [number, plan] : ReadPlan()) {
        if (number < range.first || number > range.last) continue;
        if (Campaign::Has(number))                          // judged levels and lessons are a designer's own
            if (auto level = Campaign::Read(number); !level.isDraft || !level.lesson.empty()) continue;
        plans.push_back(plan);
    }
    bool isGood = true;
    for (auto& line : InParallel(plans.size(), [&](size_t i) { return DraftOne(plans[i]); })) {
        fmt::print("{}", line);
        isGood &= line.empty();
    }
    return isGood;
}
