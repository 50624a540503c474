// Prints what is wrong with a level; for a range of levels, only the first fault of each.
#include <cmath>
#include <fmt/format.h>
#include "foundation/text/TextParser.h"
#include "leveldrawing/LevelRules.h"
#include "tools/levels/Commands.h"
#include "tools/levels/Measure.h"
#include "tools/levels/Rules.h"

// Whether the skilled bot should win clearly more often than the casual one. The first 20 levels, lessons and easy levels
// don't need that.
static bool AsksForSkill(int number, const CampaignLevel& level, const Campaign::Band& band) {
    return number > 20 && level.lesson.empty() && level.record.HardnessType != LevelHardnessType::TUTOR && band.kind != "easy";
}

std::vector<std::string> PlayFaultsOf(int number, const CampaignLevel& level, int games) {
    static constexpr int leastPlayed = 6, leastPlanned = 5, leastGap = 5, leastOffered = 8, longestStandstill = 7, suddenEnd = 3,
                         tooSure = 90;
    static constexpr double leastHopeless = 5; // per cent of all games; fewer hopeless games are only bad luck
    std::vector<std::string> faults;
    auto fail = [&](const std::string& text) { faults.push_back(Campaign::PathOf(number) + ": " + text); };
    auto middle = [](std::vector<int> values) {
        std::ranges::sort(values);
        return values.empty() ? 0 : values[values.size() / 2];
    };
    const int moves = level.record.MovesCount;
    const Campaign::Band band = Campaign::BandOf(number, level.record.HardnessType);

    if (const auto wanted = Campaign::HardnessOf(number);
        wanted != level.record.HardnessType && level.record.HardnessType != LevelHardnessType::TUTOR && level.lesson.empty())
        fail(fmt::format("hardness is {}, but the rhythm of its chapter asks for {}", EnumName(level.record.HardnessType),
                         EnumName(wanted)));
    const Measured casual = Measure(level.record, Bot::casual, games), skilled = Measure(level.record, Bot::skilled, games);
    if (const int dead = casual.dead + skilled.dead)
        fail(fmt::format("{} of {} games can't go on: no move is left, and no reshuffle finds one; open the entrances", dead, 2 * games));
    const double rate = casual.Rate(moves);
    if (!band.Contains(rate))
        fail(fmt::format("the casual bot wins {:.0f} %; for {} levels it should be {} to {} %", rate, band.kind, band.least, band.most));
    if (casual.reshuffles * 4 > games)
        fail(fmt::format("{} reshuffles in {} games; give it more room or fewer colours", casual.reshuffles, games));
    if (const double lost = 100 - rate, hopeless = 100 - casual.Rate(2 * moves); hopeless >= leastHopeless && 4 * hopeless > lost)
        fail(fmt::format("{:.0f} of {:.0f} lost games need more than twice the moves; players would give up", hopeless * games / 100,
                         lost * games / 100));
    if (rate > 0 && 2 * casual.Rate(leastPlayed - 1) > rate)
        fail(fmt::format("half of all wins take less than {} moves; make the goals larger", leastPlayed));
    if (casual.blindStarts * 10 > games)
        fail(fmt::format("{} of {} games begin without a match; draw one beside the treasure", casual.blindStarts, games));
    if (level.record.Seed) {
        const double same = Measure(level.record, Bot::casual, std::min(100, games), true).Rate(moves);
        if (!band.Contains(same))
            fail(fmt::format(
                "the casual bot wins {:.0f} % with the level's own seed; for {} levels it should be {} to {} %; use another seed", same,
                band.kind, band.least, band.most));
    }

    const double skilledRate = skilled.Rate(moves), offered = 1.0 * skilled.offered / std::max(1, skilled.moves);
    const int endless = games - static_cast<int>(skilled.played.size());
    if (endless * 100 > games)
        fail(fmt::format("{} % of the skilled bot's games aren't over after {} moves", (endless * 100 + games - 1) / games,
                         Measured::longest));
    if (number > 20 && level.lesson.empty() && !skilled.played.empty() && middle(skilled.played) < leastPlanned)
        fail(fmt::format("the skilled bot needs only {} moves; add more than one blast can clear", middle(skilled.played)));
    if (AsksForSkill(number, level, band) && skilledRate - rate < leastGap)
        fail(fmt::format("the skilled bot wins {:.0f} %, the casual one {:.0f} %: luck decides here", skilledRate, rate));
    if (number > 100 && band.kind.ends_with("hard") && skilledRate >= tooSure)
        fail(fmt::format("the skilled bot wins {:.0f} %: too easy for players who make bonuses", skilledRate));
    if (const double sudden = skilled.Rate(suddenEnd); AsksForSkill(number, level, band) && sudden >= 25)
        fail(fmt::format("the skilled bot needs at most {} moves in {:.0f} % of its games: one blast hits everything", suddenEnd, sudden));
    if (const int standstill = middle(skilled.standstills); standstill > longestStandstill)
        fail(fmt::format("{} moves in a row bring no goal nearer", standstill));
    if (offered < leastOffered)
        fail(fmt::format("only {:.1f} moves are possible at a time; give the pieces more room", std::floor(offered * 10) / 10));
    for (size_t i = 0; i < skilled.earlyGoals.size() && skilled.earlyGoals.size() > 1; ++i)
        if (skilled.earlyGoals[i] * 2 > games)
            fail(fmt::format("the goal {} is reached long before the others, so it hardly matters",
                             GoalName(level.record.LevelTasksData[i])));
    return faults;
}

std::vector<std::string> FaultsOf(int number, const CampaignLevel& level) {
    std::vector<std::string> faults;
    for (auto& fault : FaultsOf(level.record, !level.lesson.empty()))
        faults.push_back((fault.cell ? Campaign::PlaceOf(number, *fault.cell) : Campaign::PathOf(number)) + ": " + fault.Message());
    return faults;
}

static std::string CheckOne(int number, bool isSingle, bool onlyRules, int games) {
    if (!Campaign::Has(number)) return onlyRules ? "" : Campaign::PathOf(number) + ": missing\n";
    std::vector<std::string> faults;
    auto add = [&](const std::vector<std::string>& found) { faults.insert(faults.end(), found.begin(), found.end()); };
    try {
        const CampaignLevel level = Campaign::Read(number);
        add(FaultsOf(number, level));
        if (faults.empty()) add(LessonFaultsOf(number, level));
        const bool isPlayable = faults.empty();
        add(UntaughtIn(number, level));
        add(SamenessOf(number, level));
        if (level.idea.empty())
            faults.push_back(Campaign::PathOf(number) + ": its idea is missing; add a line like \"idea A garden with a gate\"");
        if (!onlyRules && isPlayable && (isSingle || faults.empty())) add(PlayFaultsOf(number, level, games));
        if (!onlyRules && level.isDraft) faults.push_back(Campaign::PathOf(number) + ": still a draft");
    } catch (const Error& e) {
        const std::string text = e.what();
        faults.push_back(text.starts_with(Campaign::folder) ? text : Campaign::PathOf(number) + ": " + text);
    }
    std::string lines;
    for (auto& fault : faults) {
        lines += fault + "\n";
        if (!isSingle) break;
    }
    return lines;
}

bool Check(Campaign::Range range, bool isSingle, bool onlyRules, int games) {
    const auto lines = InParallel(static_cast<size_t>(range.last - range.first + 1),
                                  [&](size_t i) { return CheckOne(range.first + static_cast<int>(i), isSingle, onlyRules, games); });
    bool isGood = true;
    for (auto& line : lines) {
        fmt::print("{}", line);
        isGood &= line.empty();
    }
    return isGood;
}
