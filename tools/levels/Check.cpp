// All that is wrong, level by level.
#include <fmt/format.h>
#include "foundation/TextParser.h"
#include "tools/levels/Commands.h"
#include "tools/levels/Measure.h"
#include "tools/levels/Rules.h"

// Whether the bots find it as hard as it should be, and alive.
static std::vector<std::string> PlayFaultsOf(int number, const CampaignLevel& level, int games) {
    std::vector<std::string> faults;
    auto fail = [&](const std::string& text) { faults.push_back(Campaign::PathOf(number) + ": " + text); };
    const int moves = level.record.MovesCount;
    const Campaign::Band band = Campaign::BandOf(number, level.record.HardnessType);
    const Measured casual = Measure(level.record, Bot::casual, games);
    const double rate = casual.Rate(moves);
    if (!band.Contains(rate)) fail(fmt::format("casual wins {:.0f} %, {} wants {} to {}", rate, band.kind, band.least, band.most));
    if (casual.reshuffles * 4 > games) fail(fmt::format("{} reshuffles in {} games; give it more room or fewer colours", casual.reshuffles, games));
    if (!casual.played.empty()) {
        auto played = casual.played;
        std::ranges::sort(played);
        if (played[played.size() / 2] < 6) fail("half of all wins take less than 6 moves; ask for more");
    }
    if (level.record.Seed) {
        const double same = Measure(level.record, Bot::casual, std::min(100, games), true).Rate(moves);
        if (!band.Contains(same)) fail(fmt::format("casual wins {:.0f} % on the level's own seed, {} wants {} to {}; take another seed", same, band.kind, band.least, band.most));
    }
    if (level.record.HardnessType == LevelHardnessType::HARD || level.record.HardnessType == LevelHardnessType::VERY_HARD) {
        const double skilled = Measure(level.record, Bot::skilled, games).Rate(moves);
        if (skilled <= rate) fail(fmt::format("skilled wins {:.0f} %, casual {:.0f} %: luck decides here", skilled, rate));
    }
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
        add(SamenessOf(number, level));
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
