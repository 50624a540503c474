// Finds the number of moves with which the casual bot wins a level as often as planned (Campaign::Band). If there is none, also
// changes the amounts of the level's colour goals.
#include <cmath>
#include <fmt/format.h>
#include "engine/files/AtomicWrite.h"
#include "engine/files/Files.h"
#include "foundation/text/TextParser.h"
#include "tools/levels/Commands.h"
#include "tools/levels/Measure.h"
#include "tools/levels/Rules.h"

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

// Throws if the level has faults, because games would then say nothing about its numbers: without a goal, for example, all are won.
static CampaignLevel ReadFaultless(int number) {
    CampaignLevel level = Campaign::Read(number);
    if (const auto faults = FaultsOf(number, level); !faults.empty()) throw Error(faults[0]);
    return level;
}

// Returns what it has changed, such as "moves 30 -> 18"; empty if nothing.
static std::string TuneOne(int number, int games) {
    CampaignLevel level = ReadFaultless(number);
    const std::string path = Campaign::PathOf(number), before = Files::ReadOrFail(path);
    std::string text = before;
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
            changes += fmt::format("{}COLOR {} {} -> {}", changes.empty() ? "" : ", ", color, amount, wanted);
            goal.Parameters.Set("amount", std::to_string(wanted));
            SetNumber(text, {"goal", "COLOR", color}, wanted);
            hasChanged = true;
        }
        if (!hasChanged) break;
        casual = Measure(level.record, Bot::casual, games);
    }

    if (const int moves = BestMoves(casual, band); moves != oldMoves) {
        SetNumber(text, {"moves"}, moves);
        changes += fmt::format("{}moves {} -> {}", changes.empty() ? "" : ", ", oldMoves, moves);
    }
    if (text != before) AtomicWrite(path, text);
    return changes;
}

// Says how hard the level is and how hard it should be. `changes` is what TuneOne has returned; a level that isn't tuned has none.
static std::string Describe(int number, const std::optional<std::string>& changes, int games) {
    const LevelStructure level = ReadFaultless(number).record;
    const Campaign::Band band = Campaign::BandOf(number, level.HardnessType);
    const double casual = Measure(level, Bot::casual, games).Rate(level.MovesCount),
                 skilled = Measure(level, Bot::skilled, games).Rate(level.MovesCount);
    const bool isWrong = changes && !band.Contains(casual);
    return fmt::format("{}: {}, casual {:.0f} %, skilled {:.0f} % ({}: {} to {} %){}\n", number,
                       changes.value_or("").empty() ? fmt::format("{} moves", level.MovesCount) : *changes, casual, skilled, band.kind,
                       band.least, band.most,
                       isWrong ? fmt::format("; too {} for any number of moves", casual > band.most ? "easy" : "hard") : "");
}

bool Tune(Campaign::Range range, int games) {
    static constexpr int neighbours = 2; // on each side; they are only described
    std::vector<int> tuned, shown;
    for (int number = range.first - neighbours; number <= range.last + neighbours; ++number) {
        if (!Campaign::Has(number)) continue;
        shown.push_back(number);
        if (number >= range.first && number <= range.last) tuned.push_back(number);
    }
    if (tuned.empty()) throw Error("there is no level to tune");
    auto forEach = [](const std::vector<int>& numbers, const std::function<std::string(int)>& run) {
        return InParallel(numbers.size(), [&](size_t i) {
            try {
                return run(numbers[i]);
            } catch (const Error&) { // Check reports it
                return std::string();
            }
        });
    };
    std::map<int, std::optional<std::string>> changes;
    for (size_t i = 0; auto& change : forEach(tuned, [&](int number) { return TuneOne(number, games); })) changes[tuned[i++]] = change;
    for (auto& line : forEach(shown, [&](int number) { return Describe(number, changes[number], games); })) fmt::print("{}", line);
    return Check(range, range.first == range.last, false, games);
}
