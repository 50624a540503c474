// Creates levels from the plan. Draws each level in several designs, from easy to demanding, and keeps the one that the casual
// bot wins about as often as planned (Campaign::Band) with a good number of moves.
#include <set>
#include <sstream>
#include <fmt/format.h>
#include "engine/files/AtomicWrite.h"
#include "engine/files/Files.h"
#include "foundation/text/TextParser.h"
#include "leveldrawing/LevelRules.h"
#include "tools/levels/Commands.h"
#include "tools/levels/Drawing.h"
#include "tools/levels/Measure.h"
#include "tools/levels/Rules.h"

namespace {

constexpr double tooFar = 1000;

std::vector<std::string> Split(const std::string& text, char at, size_t most = 99) {
    std::vector<std::string> parts;
    size_t from = 0;
    for (size_t to; parts.size() + 1 < most && (to = text.find(at, from)) != std::string::npos; from = to + 1)
        parts.push_back(text.substr(from, to - from));
    parts.push_back(text.substr(from));
    return parts;
}

std::map<int, Plan> ReadPlan() {
    std::map<int, Plan> plans;
    std::istringstream text(Files::ReadOrFail(Campaign::planFile));
    std::string line;
    std::getline(text, line); // skips the heading: level,motif,mechanics,idea
    for (int row = 2; std::getline(text, line); ++row) {
        auto cells = Split(line, ',', 4);
        auto number = TextParser::Int(cells[0]);
        if (cells.size() != 4 || !number) throw Error(fmt::format("{}:{}: a row is level,motif,mechanics,idea", Campaign::planFile, row));
        if (cells[3].size() > 1 && cells[3].front() == '"') cells[3] = cells[3].substr(1, cells[3].size() - 2);
        plans[*number] = {.number = *number, .motif = cells[1], .idea = cells[3], .mechanics = Split(cells[2], ' ')};
    }
    return plans;
}

// The designs to try, from easy to demanding.
constexpr Design ladder[] = {
    {},
    {.guard = 2},
    {.treasure = 2},
    {.colours = 5},
    {.treasure = 2, .guard = 2},
    {.colours = 5, .guard = 2},
    {.countsGuard = true},
    {.colours = 5, .treasure = 2, .guard = 2},
    {.colours = 5, .treasure = 2, .guard = 2, .countsGuard = true},
    {.share = 50}, // for levels that are too hard with all other designs
};

struct Drawn {
    std::string text, fault;
    double distance = 0; // from the wanted number of moves and share of wins; 0 is perfect
};
void SetMoves(std::string& text, int moves) {
    const size_t at = text.find("\nmoves     ") + 11;
    text.replace(at, text.find('\n', at) - at, std::to_string(moves));
}

// Draws the level in this design, and tests it quickly, with few games. If its distance isn't below `nearest`, it won't be used.
Drawn Try(const Plan& plan, const Design& design, int wantedMoves, double nearest) {
    static constexpr int games = 60, wantedGap = 10;
    Drawn drawn{DrawLevel(plan, design)};
    const CampaignLevel level = LevelText::Parse(drawn.text, Campaign::PathOf(plan.number));
    if (auto faults = FaultsOf(level.record, false); !faults.empty()) return {"", faults.front().Message(), tooFar};
    const Campaign::Band band = Campaign::BandOf(plan.number, level.record.HardnessType);
    const Measured casual = Measure(level.record, Bot::casual, games);
    const int moves = BestMoves(casual, band);
    drawn.distance = std::abs(moves - wantedMoves) + 2 * std::abs(casual.Rate(moves) - band.Middle());
    if (drawn.distance >= nearest) return drawn; // too far already, so the skilled bot needn't play this level
    const Measured skilled = Measure(level.record, Bot::skilled, games);
    drawn.distance += 2 * std::max(0.0, wantedGap - skilled.Rate(moves) + casual.Rate(moves));
    if (skilled.earlyGoals.size() > 1) drawn.distance += std::max(0, 100 * std::ranges::max(skilled.earlyGoals) / games - 30);
    return drawn;
}

// Tests the level with many games, sets its number of moves, and stores the first fault that it finds in drawn.fault.
void Examine(const Plan& plan, Drawn& drawn, int games) {
    static constexpr int longest = 35; // moves; more would take too long to play
    CampaignLevel level = LevelText::Parse(drawn.text, Campaign::PathOf(plan.number));
    const int moves = level.record.MovesCount =
        BestMoves(Measure(level.record, Bot::casual, games), Campaign::BandOf(plan.number, level.record.HardnessType));
    SetMoves(drawn.text, moves);
    const auto faults = PlayFaultsOf(plan.number, level, games);
    drawn.fault = moves > longest  ? fmt::format("it takes {} moves", moves)
                  : faults.empty() ? ""
                                   : faults.front().substr(faults.front().find(": ") + 2);
}

std::string DraftOne(const Plan& plan, int games) {
    static constexpr size_t examined = 4;
    const int wantedMoves = 18 + plan.number * 7 % 3 * 4;
    std::vector<Drawn> all;
    std::set<std::string> seen;
    std::string fault;
    for (const Design& design : ladder) {
        if (!seen.insert(DrawLevel(plan, design)).second) continue;
        Drawn drawn = Try(plan, design, wantedMoves, all.size() < examined ? tooFar : all[examined - 1].distance);
        if (drawn.text.empty()) fault = drawn.fault;
        else all.insert(std::ranges::upper_bound(all, drawn.distance, {}, &Drawn::distance), std::move(drawn));
    }
    if (all.empty()) return fmt::format("{}: {}\n", plan.number, fault);
    all.resize(std::min(all.size(), examined));
    auto best = std::ranges::find_if(all, [&](Drawn& drawn) { return Examine(plan, drawn, games), drawn.fault.empty(); });
    if (best == all.end()) best = all.begin();
    AtomicWrite(Campaign::PathOf(plan.number), best->text);
    return best->fault.empty() ? "" : fmt::format("{}: {}; it needs another motif or recipe\n", plan.number, best->fault);
}

}

bool Draft(Campaign::Range range, int games) {
    std::vector<Plan> plans;
    for (auto& [number, plan] : ReadPlan()) {
        if (number < range.first || number > range.last) continue;
        if (Campaign::Has(number)) // lessons and levels that aren't drafts are left to the designer
            if (auto level = Campaign::Read(number); !level.isDraft || !level.lesson.empty()) continue;
        plans.push_back(plan);
        plans.back().hardness = Campaign::NameOf(Campaign::HardnessOf(number));
    }
    if (plans.empty()) throw Error("there is no draft; to draw a level again, add the line \"draft\" to its file");
    std::string faults;
    for (auto& line : InParallel(plans.size(), [&](size_t i) { return DraftOne(plans[i], games); })) faults += line;
    fmt::print("{}", faults);
    return faults.empty();
}
