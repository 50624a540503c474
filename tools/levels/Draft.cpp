// Makes levels from the plan: drawn more or less densely, until about half of all games take a good number of moves.
#include <fmt/format.h>
#include <sstream>
#include "engine/AtomicWrite.h"
#include "engine/Files.h"
#include "foundation/TextParser.h"
#include "tools/levels/Commands.h"
#include "tools/levels/Drawing.h"
#include "tools/levels/Measure.h"
#include "tools/levels/Rules.h"

namespace {

constexpr int games = 60;                   // enough to choose between drawings; `tune` is exact

std::vector<std::string> Split(const std::string& text, char at, size_t most = 99) {
    std::vector<std::string> parts;
    size_t from = 0;
    for (size_t to; parts.size() + 1 < most && (to = text.find(at, from)) != std::string::npos; from = to + 1) parts.push_back(text.substr(from, to - from));
    parts.push_back(text.substr(from));
    return parts;
}

std::map<int, Plan> ReadPlan() {
    std::map<int, Plan> plans;
    std::istringstream text(Files::ReadOrFail(Campaign::planFile));
    std::string line;
    std::getline(text, line);               // level,motif,mechanics,idea
    for (int row = 2; std::getline(text, line); ++row) {
        auto cells = Split(line, ',', 4);
        auto number = TextParser::Int(cells[0]);
        if (cells.size() != 4 || !number) throw Error(fmt::format("{}:{}: a row is level,motif,mechanics,idea", Campaign::planFile, row));
        if (cells[3].size() > 1 && cells[3].front() == '"') cells[3] = cells[3].substr(1, cells[3].size() - 2);
        plans[*number] = {.number = *number, .motif = cells[1], .idea = cells[3], .mechanics = Split(cells[2], ' ')};
    }
    return plans;
}

// From open boards to full ones.
constexpr Design ladder[] = {
    {.colours = 4, .treasure = 25, .guard = 25},
    {.colours = 4, .treasure = 50, .guard = 25},
    {.colours = 4, .treasure = 50, .guard = 50},
    {.colours = 4, .treasure = 100, .guard = 50},
    {.colours = 4},
    {},
    {.isGuardStrong = true},
    {.isTreasureStrong = true},
    {.isTreasureStrong = true, .isGuardStrong = true},
    {.isTreasureStrong = true, .isGuardStrong = true, .countsGuard = true},
};

// The drawing with as many colours as leave something to do at the start.
std::string DrawLively(const Plan& plan, Design design) {
    for (; design.colours >= 4; --design.colours) {
        std::string text = DrawLevel(plan, design);
        if (CountLively(LevelText::Parse(text, Campaign::PathOf(plan.number)).record) >= livelyBoards) return text;
    }
    return "";
}

// Two waves in a chapter. A lesson can't be the hard level at its end, so the one before takes its place.
std::string HardnessOf(int number) {
    if (number % 10 == 9 && Campaign::Has(number + 1) && !Campaign::Read(number + 1).lesson.empty()) ++number;
    if (number >= 90 && number % 30 == 0) return "very_hard";
    return number % 5 == 0 ? "hard" : "normal";
}
bool IsRelief(int number) { return number % 10 == 1 || number % 10 == 6; }

std::string DraftOne(const Plan& plan) {
    constexpr int good = 22, shortest = 16, longest = 30, mostGoals = 4;                  // moves; sizes of an extra goal
    const std::string path = Campaign::PathOf(plan.number);
    int step = IsRelief(plan.number) ? 4 : plan.hardness == "normal" ? 5 : 8, fullest = static_cast<int>(std::size(ladder)) - 1, extraGoal = 0;
    std::string best, fault = fmt::format("{}: no drawing leaves three moves at the start; it needs another motif\n", plan.number);
    double nearest = 1000;
    for (int direction = 0; step >= 0 && extraGoal <= mostGoals;) {
        Design design = ladder[step];
        design.extraGoal = extraGoal;
        std::string text = DrawLively(plan, design);
        if (text.empty()) {                                 // too full to begin
            fullest = --step;
            continue;
        }
        const LevelStructure record = LevelText::Parse(text, path).record;
        const Campaign::Band band = Campaign::BandOf(plan.number, record.HardnessType);
        const Measured casual = Measure(record, Bot::casual, games);
        const int moves = BestMoves(casual, band);
        const double rate = casual.Rate(moves), distance = std::abs(moves - good) + 2 * std::abs(rate - band.Middle());
        if (distance < nearest) {
            nearest = distance;
            text.replace(text.find("moves     20"), 12, fmt::format("moves     {}", moves));
            best = text;
            fault = band.Contains(rate) ? "" : fmt::format("{}: casual {:.0f} % at {} moves; needs another motif or guard\n", plan.number, rate, moves);
        }
        const int wanted = moves < shortest ? 1 : moves > longest ? -1 : 0;
        if (wanted == 0 || wanted == -direction) break;
        direction = wanted;
        if (wanted > 0 && step == fullest) ++extraGoal;
        else step += wanted;
    }
    if (!best.empty()) AtomicWrite(path, best);
    return fault;
}

}

bool Draft(Campaign::Range range) {
    std::vector<Plan> plans;
    for (auto& [number, plan] : ReadPlan()) {
        if (number < range.first || number > range.last) continue;
        if (Campaign::Has(number))                          // judged levels and lessons are a designer's own
            if (auto level = Campaign::Read(number); !level.isDraft || !level.lesson.empty()) continue;
        plans.push_back(plan);
        plans.back().hardness = HardnessOf(number);
    }
    std::string faults;
    for (auto& line : InParallel(plans.size(), [&](size_t i) { return DraftOne(plans[i]); })) faults += line;
    fmt::print("{}", faults);
    return faults.empty();
}
