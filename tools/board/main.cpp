// Shows, plays and measures levels without a window.
#include <chrono>
#include <cstdio>
#include "engine/EngineLog.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "foundation/text/TextParser.h"
#include "match3/board/BoardText.h"
#include "match3/board/HeadlessGame.h"
#include "match3/levelfiles/AppLevels.h"
#include "match3/levelfiles/LevelText.h"
#include "match3/mechanics/Ivy.h"
#include "match3/mechanics/JamManager.h"
#include "match3/mechanics/TileManager.h"
#include "match3/moves/Match3CheatHelper.h"
#include "tools/Help.h"

static constexpr const char* usage =
    "board show LEVEL [--seed N]               prints the opening board and the state of its random numbers; LEVEL is a file or a number\n"
    "board play LEVEL MOVES [--seed N]         plays a moves file (docs/board.md)\n"
    "board bot LEVEL --games N                 always plays the hint's move until the level ends, N times\n"
    "board cheats N                            uses developers' cheats at random in N levels; reports boards that never come to rest\n";

static void Show(std::shared_ptr<const LevelStructure> level, uint32_t seed) {
    GameCore core({}, StartLevel(std::move(level), 0, Match3GameReason::Common, {}, seed));
    fmt::print("{}draws {} state {}\nswaps {}\n", BoardText::Of(core), core.Random.GetCycle(), core.Random.State(),
               core.HintManager.GetAllPossibleMoves(false).size());
}

// Returns the goal as it is written in a level file: "TILE", "COLOR B".
static std::string NameOf(const LevelGoal& goal) {
    std::string name = EnumName(goal.Type);
    if (name.starts_with("REMOVE_")) name = name.substr(7);
    if (goal.Color != ChipColor::NONE) name += fmt::format(" {}", LevelText::colorLetters[static_cast<size_t>(goal.Color)]);
    if (goal.Bonus != BonusType::NONE) name += " " + EnumName(goal.Bonus);
    return name;
}

static char GroundAt(const GameCore& core, Point p) {
    if (const int turf = core.TileManager.GetTileLevel(p); turf > 0) return static_cast<char>('0' + turf);
    if (core.JamManager.JamExists(p)) return 'j';
    if (core.IvyManager.TunerExists(p)) return 'i';
    return core.Grid.CellExists(p.X, p.Y) ? '.' : '#';
}

// Returns how much of each goal is left, and a map of the ground: layers of turf, jam and ivy.
static std::string LeftToDo(const GameCore& core) {
    std::string text, ground;
    for (auto& goal : core.LevelTasksProgress.Tasks) text += fmt::format("goal {} {}\n", NameOf(goal), std::max(0, goal.CurrentAmount));
    for (int y = 0; y < core.Grid.Height; ++y, ground += '\n')
        for (int x = 0; x < core.Grid.Width; ++x) ground += GroundAt(core, {x, y});
    return ground.find_first_not_of(".#\n") == std::string::npos ? text : text + ground;
}

static void Play(std::shared_ptr<const LevelStructure> level, uint32_t seed, const std::string& movesPath) {
    const auto entries = HeadlessGame::ParseMoves(Files::ReadOrFail(movesPath), movesPath);
    HeadlessGame game(std::move(level), seed);
    std::vector<int> frames;
    for (auto& entry : entries) {
        if (!entry.frame) game.RunUntilStable();
        else if (game.core.Frame() > *entry.frame)
            throw Error(fmt::format("{}: frame {} is already over when \"{}\" should be played", movesPath, *entry.frame, entry.text));
        else game.RunTo(*entry.frame);
        if (game.IsOver()) break;
        frames.push_back(game.core.Frame());
        game.Play(entry);
    }
    game.RunUntilStable();
    game.PlayToTheEnd();
    for (size_t i = 0; i < frames.size(); ++i) fmt::print("{} @{} {}: {}\n", i + 1, frames[i], entries[i].text, game.News()[i]);
    const GameCore& core = game.core;
    fmt::print("{}{}result {} moves {} left {} coins {}\nhash {:016x}\n", BoardText::Of(core), LeftToDo(core), EnumName(game.Result()),
               core.TurnsManager.movesMade, core.TurnsManager.turns, core.EndLevelManager.GetRewardAmount(), core.Hash());
}

static void Bot(const std::shared_ptr<const LevelStructure>& level, int games) {
    const auto start = std::chrono::steady_clock::now();
    int wins = 0, moves = 0, left = 0;
    for (int i = 1; i <= games; ++i) {
        HeadlessGame game(level, static_cast<uint32_t>(i));
        for (game.RunUntilStable(); !game.IsOver() && game.PlayHint(); game.RunUntilStable()) {}
        moves += game.core.TurnsManager.movesMade;
        if (game.Result() == Match3GameResult::PlayerWin) {
            ++wins;
            left += game.core.TurnsManager.turns;
        }
    }
    const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    fmt::print("games {} wins {}\nmoves left {:.1f}\nmoves/s {:.0f}\n", games, wins, wins ? static_cast<double>(left) / wins : 0.0,
               moves / seconds);
}

static std::shared_ptr<const LevelStructure> Campaign(int number) {
    const auto path = Resources::FindFile(AppLevels::TextFile(number));
    if (!path) throw Error(fmt::format("The campaign has no level {}", number));
    return std::make_shared<const LevelStructure>(LevelFile::Read(*path));
}
static std::shared_ptr<const LevelStructure> Level(const std::string& fileOrNumber) {
    const auto number = TextParser::Int(fileOrNumber);
    return number ? Campaign(*number) : std::make_shared<const LevelStructure>(LevelFile::Read(fileOrNumber));
}

// Uses 200 cheats in each level, whatever is happening on the board; if a game ends, a new one begins with the next seed. A board is
// stuck if it no longer comes to rest.
static bool Cheats(int levels) {
    constexpr int cheatsEach = 200, longestUnrest = 20'000; // longestUnrest: in frames
    int stuck = 0;
    uint32_t seed = 0;
    SplitMix random(1);
    for (int i = 0; i < levels; ++i) {
        const int number = random.NextInt(1, AppLevelsMeta::levelNum + 1);
        const auto level = Campaign(number);
        for (int done = 0; done < cheatsEach;) {
            HeadlessGame game(level, ++seed);
            Match3CheatHelper cheats(game.core);
            for (; done < cheatsEach && !game.IsOver(); ++done) {
                game.RunTo(game.core.Frame() + random.NextInt(0, 30));
                game.core.TurnsManager.CheatSetTurnCount(30);
                if (game.IsReady()) game.PlayHint();
                cheats.AtRandom(random);
            }
            const int end = game.core.Frame() + longestUnrest;
            while (!game.IsReady() && !game.IsOver() && game.core.Frame() < end) game.RunTo(game.core.Frame() + 30);
            if (game.IsReady() || game.IsOver()) continue;
            ++stuck;
            fmt::print("level {} with seed {} doesn't come to rest\n{}", number, seed, BoardText::Of(game.core));
        }
    }
    fmt::print("{} levels, {} cheats, {} boards stuck\n", levels, levels * cheatsEach, stuck);
    return stuck == 0;
}

// Removes an option and its number from the words, and returns the number.
static std::optional<int64_t> TakeOption(std::vector<std::string>& words, const char* name) {
    const auto option = std::ranges::find(words, name);
    if (option == words.end()) return std::nullopt;
    const auto value = option + 1 == words.end() ? std::nullopt : TextParser::Long(option[1]);
    if (!value || *value < 1 || *value > 4294967295) throw Error(std::string(name) + " needs a number from 1");
    words.erase(option, option + 2);
    return value;
}

static int Run(std::vector<std::string> words) {
    const auto seed = TakeOption(words, "--seed"), games = TakeOption(words, "--games");
    const std::string command = words.empty() ? "" : words[0];
    if (command == "cheats" && words.size() == 2) {
        const auto levels = TextParser::Int(words[1]);
        if (!levels || *levels < 1) throw Error("cheats needs a number of levels");
        return Cheats(*levels) ? 0 : 1;
    }
    const bool isShow = command == "show" && words.size() == 2, isPlay = command == "play" && words.size() == 3,
               isBot = command == "bot" && words.size() == 2 && games;
    if (!isShow && !isPlay && !isBot) {
        std::fputs(usage, stderr);
        return 2;
    }
    const auto level = Level(words[1]);
    const uint32_t itsSeed = seed ? static_cast<uint32_t>(*seed) : level->Seed ? level->Seed : 1;
    try {
        if (isShow) Show(level, itsSeed);
        if (isPlay) Play(level, itsSeed, words[2]);
        if (isBot) Bot(level, static_cast<int>(*games));
    } catch (const Error& e) {
        const std::string text = e.what();
        throw Error(text.starts_with(words[1]) || (isPlay && text.starts_with(words[2])) ? text : words[1] + ": " + text);
    }
    return std::fflush(stdout) == 0 ? 0 : 1;
}

int main(int argc, char** argv) {
    if (PrintedHelp(argc, argv, usage)) return 0;
    EngineLog::SetPrinting(false);
    try {
        return Run({argv + 1, argv + argc});
    } catch (const std::exception& e) {
        fmt::print(stderr, "{}\n", e.what());
        return 1;
    }
}
