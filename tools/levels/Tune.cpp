// Finds the number of moves with which the casual bot wins a level as often as planned (Campaign::Band). If there is none, also
// changes the amounts of the level's colour goals.
#include <fmt/format.h>
#include <cmath>
#include "engine/AtomicWrite.h"
#include "engine/Files.h"
#include "foundation/TextParser.h"
#include "tools/levels/Commands.h"
#include "tools/levels/Measure.h"

static constexpr int fewest = fewestMoves, most = mostMoves;

// Replaces the number after `words` in the line that begins with them, and keeps everything else as it was written.
static void SetNumber(std::string& text, std::initializer_list<std::string_view> words, int number) {
    for (size_t line = 0; line < text.size(); line = std::min(text.find('\n', line), text.size()) + 1) {
        auto nextWord = [&](size_t from) { return std::min(text.find_first_not_of(" \t", from), text.size()); };
        size_t at = nextWord(line);
        const bool isIt = std::ranges::all_of(words, [&](std::string_view word) {
            const size_t end = at + word.size();
            return text.compare(at, word.size(), word) == 0 && (at = nextWord(end)) > end;
        });
        if (!isIt) continue;
        text.replace(at, text.find_first_not_of("0123456789", at) - at, std::to_string(number));
        return;
    }
}

int BestMoves(const Measured& games, const Campaign::Band& band) {
    int best = fewest;
    for (int moves = fewest; moves <= most; ++moves) {
        const double distance = std::abs(games.Rate(moves) - band.Middle()), known = std::abs(games.Rate(best) - band.Middle());
        if (distance < known || (band.most == 100 && games.Rate(moves) < band.Middle())) best = moves;
    }
    return best;
}

static std::string TuneOne(int number, int games) {
    std::string text = Files::ReadOrFail(Campaign::PathOf(number));
    const std::string path = Campaign::PathOf(number), before = text;
    CampaignLevel level = LevelText::Parse(text, path);
    const Campaign::Band band = Campaign::BandOf(number, level.record.HardnessType);
    const int oldMoves = level.record.MovesCount;
    Measured casual = Measure(level.record, Bot::casual, games);
    std::string changes;

    // Decreases or increases the amounts of colour goals until some number of moves fits.
    for (int round = 0; round < 4; ++round) {
        const double atMost = casual.Rate(most), atFewest = casual.Rate(fewest);
        const bool isTooLong = atMost < band.least;
        const bool isTooShort = atFewest > band.most;
        if (!isTooLong && !isTooShort) break;
        bool hasChanged = false;
        for (auto& goal : level.record.LevelTasksData) {
            if (goal.Type != LevelTaskType::REMOVE_COLOR) continue;
            const int amount = *TextParser::Int(goal.Parameters.At("amount")),
                      wanted = std::max(5, amount * (isTooLong ? 3 : 5) / 4 / 5 * 5);
            if (wanted == amount) continue;
            const std::string_view color =
                LevelText::colorLetters.substr(static_cast<size_t>(*TextParser::Int(goal.Parameters.At("color"))), 1);
            changes += fmt::format("COLOR {} {} -> {}, ", color, amount, wanted);
            goal.Parameters.Set("amount", std::to_string(wanted));
            SetNumber(text, {"goal", "COLOR", color}, wanted);
            hasChanged = true;
        }
        if (!hasChanged) break;
        casual = Measure(level.record, Bot::casual, games);
    }

    const int moves = BestMoves(casual, band);
    const double rate = casual.Rate(moves);
    if (moves != oldMoves) SetNumber(text, {"moves"}, moves);
    if (text != before) AtomicWrite(path, text);
    if (!band.Contains(rate))
        return fmt::format("{}: casual {:.0f} % at {} moves; too {} for any number of moves\n", number, rate, moves,
                           rate > band.most ? "easy" : "hard");
    if (text == before) return "";
    const double skilled = Measure(level.record, Bot::skilled, games).Rate(moves);
    return fmt::format("{}: {}{}, casual {:.0f} %, skilled {:.0f} %\n", number, changes,
                       moves == oldMoves ? fmt::format("moves {}", moves) : fmt::format("moves {} -> {}", oldMoves, moves), rate, skilled);
}

bool Tune(Campaign::Range range, int games) {
    std::vector<int> numbers;
    for (int number = range.first; number <= range.last; ++number)
        if (Campaign::Has(number)) numbers.push_back(number);
    if (numbers.empty()) throw Error("there is no level to tune");
    bool isGood = true;
    for (auto& line : InParallel(numbers.size(), [&](size_t i) { return TuneOne(numbers[i], games); })) {
        fmt::print("{}", line);
        // The line of a level that was tuned contains "skilled". Other lines report a problem.
        isGood &= line.empty() || line.find("skilled") != std::string::npos;
    }
    return isGood;
}
