// Finds the number of moves, and if need be the amounts, that bring a level into its band.
#include <fmt/format.h>
#include <cmath>
#include "engine/AtomicWrite.h"
#include "foundation/TextParser.h"
#include "tools/levels/Commands.h"
#include "tools/levels/Measure.h"

static constexpr int fewest = fewestMoves, most = mostMoves;

// Puts another last number on a line and leaves all else as it was written.
static void ReplaceLast(std::string& text, const std::string& line, int number) {
    const size_t at = ("\n" + text).find("\n" + line);
    if (at == std::string::npos) return;
    const size_t end = std::min(text.find_first_of("\r\n", at), text.size());
    size_t stop = std::min(text.find("//", at), end);
    while (stop > at && !std::isdigit(static_cast<unsigned char>(text[stop - 1]))) --stop;
    size_t start = stop;
    while (start > at && std::isdigit(static_cast<unsigned char>(text[start - 1]))) --start;
    text.replace(start, stop - start, std::to_string(number));
}

// The moves that come nearest to the middle of the band.
int BestMoves(const Measured& games, const Campaign::Band& band) {
    int best = fewest;
    for (int moves = fewest; moves <= most; ++moves) {
        const double distance = std::abs(games.Rate(moves) - band.Middle()), known = std::abs(games.Rate(best) - band.Middle());
        if (distance < known || (band.most == 100 && games.Rate(moves) < band.Middle())) best = moves;
    }
    return best;
}

static std::string GoalLine(const LevelTaskData& goal) {
    std::string name = EnumName(goal.Type);
    if (name.starts_with("REMOVE_")) name = name.substr(7);
    if (goal.Type == LevelTaskType::REMOVE_COLOR) name += " " + std::string(1, LevelText::colorLetters[static_cast<size_t>(*TextParser::Int(goal.Parameters.At("color")))]);
    return name;
}

static std::string TuneOne(int number, int games) {
    std::string text = Campaign::ReadFile(Campaign::PathOf(number));
    const std::string path = Campaign::PathOf(number), before = text;
    CampaignLevel level = LevelText::Parse(text, path);
    const Campaign::Band band = Campaign::BandOf(number, level.record.HardnessType);
    const int oldMoves = level.record.MovesCount;
    Measured casual = Measure(level.record, Bot::casual, games);
    std::string changes;

    // Amounts of colours may shrink or grow until the moves fit.
    for (int round = 0; round < 4; ++round) {
        const double atMost = casual.Rate(most), atFewest = casual.Rate(fewest);
        const bool isTooLong = atMost < band.least, isTooShort = atFewest > band.most;
        if (!isTooLong && !isTooShort) break;
        bool hasChanged = false;
        for (auto& goal : level.record.LevelTasksData) {
            if (goal.Type != LevelTaskType::REMOVE_COLOR) continue;
            const int amount = *TextParser::Int(goal.Parameters.At("amount")), wanted = std::max(5, amount * (isTooLong ? 3 : 5) / 4 / 5 * 5);
            if (wanted == amount) continue;
            changes += fmt::format("{} {} -> {}, ", GoalLine(goal), amount, wanted);
            goal.Parameters.Set("amount", std::to_string(wanted));
            for (size_t at = 0; (at = text.find("\ngoal", at)) != std::string::npos; ++at) {
                std::string line = text.substr(at + 1, text.find('\n', at + 1) - at - 1);
                if (line.find(GoalLine(goal) + " " + std::to_string(amount)) != std::string::npos) {
                    ReplaceLast(text, line, wanted);
                    break;
                }
            }
            hasChanged = true;
        }
        if (!hasChanged) break;
        casual = Measure(level.record, Bot::casual, games);
    }

    const int moves = BestMoves(casual, band);
    const double rate = casual.Rate(moves);
    if (moves != oldMoves) ReplaceLast(text, "moves", moves);
    if (text != before) AtomicWrite(path, text);
    if (!band.Contains(rate)) return fmt::format("{}: casual {:.0f} % at {} moves; needs another drawing\n", number, rate, moves);
    if (text == before) return "";
    const double skilled = Measure(level.record, Bot::skilled, games).Rate(moves);
    return fmt::format("{}: {}{}, casual {:.0f} %, skilled {:.0f} %\n", number, changes,
                       moves == oldMoves ? fmt::format("moves {}", moves) : fmt::format("moves {} -> {}", oldMoves, moves), rate, skilled);
}

bool Tune(Campaign::Range range, int games) {
    std::vector<int> numbers;
    for (int number = range.first; number <= range.last; ++number)
        if (Campaign::Has(number)) numbers.push_back(number);
    bool isGood = true;
    for (auto& line : InParallel(numbers.size(), [&](size_t i) { return TuneOne(numbers[i], games); })) {
        fmt::print("{}", line);
        isGood &= line.find("needs another drawing") == std::string::npos;
    }
    return isGood;
}
