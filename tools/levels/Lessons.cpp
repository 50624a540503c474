#include <fmt/format.h>
#include "engine/files/Files.h"
#include "match3/board/HeadlessGame.h"
#include "tools/levels/Campaign.h"
#include "tools/levels/Rules.h"

// All sets of boosters with which players can start a level. Each booster is the reward for an earlier win.
static std::vector<std::vector<BoosterId>> BoosterSets(int number) {
    static constexpr std::pair<int, BoosterId> gifts[] = {{3, BoosterId::BOMB}, {5, BoosterId::ROCKET}, {7, BoosterId::LIGHTNING}};
    std::vector<std::vector<BoosterId>> sets = {{}};
    for (auto& [won, booster] : gifts) {
        if (number <= won) continue;
        for (size_t i = 0, count = sets.size(); i < count; ++i) {
            auto with = sets[i];
            with.push_back(booster);
            sets.push_back(std::move(with));
        }
    }
    return sets;
}

// Plays the steps one after the other in one game, and returns how many work before the first one that doesn't.
static size_t StepsThatWork(const std::shared_ptr<const LevelStructure>& level, uint32_t seed, const std::vector<BoosterId>& boosters,
                            const std::vector<HeadlessGame::Entry>& steps) {
    HeadlessGame game(level, seed);
    if (!boosters.empty()) game.core.AddBoostersOnField(boosters);
    game.RunUntilStable();
    for (size_t i = 0; i < steps.size(); ++i) {
        if (steps[i].action == "read") continue;
        game.Play(steps[i]);
        game.RunUntilStable();
        const std::string news = game.News().back();
        if (news != "a move" && news != "used") return i;
    }
    return steps.size();
}

// Looks for the first step that works in too few games with these boosters. Returns a message that begins with the step's line
// number in the level file, or an empty text if there is no such step.
static std::string UnsafeStep(const CampaignLevel& level, const std::vector<HeadlessGame::Entry>& steps,
                              const std::vector<BoosterId>& boosters) {
    const auto record = std::make_shared<const LevelStructure>(level.record);
    const int games = record->Seed ? 1 : 200;
    std::vector<int> worked(steps.size());
    for (int game = 1; game <= games; ++game) {
        const size_t good = StepsThatWork(record, record->Seed ? record->Seed : static_cast<uint32_t>(game), boosters, steps);
        for (size_t i = 0; i < good; ++i) ++worked[i];
    }
    for (size_t i = 0; i < steps.size(); ++i)
        if (worked[i] < (i == 0 || games == 1 ? games : 196))
            return fmt::format("{}: step {} (\"{}\") works in {} of {} games with {} boosters", level.lesson[i].line, i + 1, steps[i].text,
                               worked[i], games, boosters.size());
    return "";
}

std::vector<std::string> LessonFaultsOf(int number, const CampaignLevel& level) {
    std::vector<std::string> faults;
    if (level.lesson.empty()) return faults;
    const std::string file = Campaign::PathOf(number), texts = Files::ReadOrFail("content/texts/texts.csv");
    size_t keys = 0;
    while (texts.find(fmt::format("\ntutor.lvl{}.steps{}.", number, keys)) != std::string::npos) ++keys;
    if (level.lesson.size() != keys || level.lessonTexts.size() != keys)
        faults.push_back(fmt::format("{}: {} steps and {} texts, but content/texts has {} for this lesson", file, level.lesson.size(),
                                     level.lessonTexts.size(), keys));

    std::vector<HeadlessGame::Entry> steps;
    for (auto& step : level.lesson) {
        for (auto [x, y] : step.lit)
            if (x >= level.record.GetWidth() || y >= level.record.GetHeight() || !level.record.GetFieldValue(x, y))
                faults.push_back(fmt::format("{}:{}: no cell is at {},{}; light another", file, step.line, x, y));
        if (step.move == "read" || step.move.starts_with("button ")) steps.push_back({.text = step.move, .action = "read"});
        else steps.push_back(HeadlessGame::ParseMoves(std::string(static_cast<size_t>(step.line - 1), '\n') + step.move, file).at(0));
    }

    for (auto& boosters : BoosterSets(number))
        if (const std::string unsafe = UnsafeStep(level, steps, boosters); !unsafe.empty()) {
            faults.push_back(file + ":" + unsafe);
            break;
        }
    return faults;
}
