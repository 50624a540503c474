// A win must never be split: this ends the game by SIGKILL between the last fireworks and the next level, starts it again,
// and looks what is there. Before the win screen opens that is nothing of the win, afterwards all of it, once: the level,
// what it brings, and the points of a boat race and a piggy bank.
#include <csignal>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <sys/wait.h>
#include <unistd.h>
#include "app/Features.h"
#include "commands/core/PlayerDiff.h"
#include "commands/core/PlayerPatchManager.h"
#include "engine/Files.h"
#include "engine/SplitMix.h"
#include "engine/draw/Screen.h"
#include "foundation/CommonUtils.h"
#include "foundation/JsonRecord.h"
#include "tests/RunningEvents.h"
#include "tests/SameDay.h"
#include "tests/Tour.h"

namespace fs = std::filesystem;

// The whole game without a window, so many minutes after the same moment of the same day.
struct OpenGame {
    OpenGame(const std::string& folder, int minutes) {
        EngineLog::SetPrinting(false);
        EngineLog::SetListener([](const LogLine& line) {
            if (line.level == LogLevel::error) std::fprintf(stderr, "kill: %s\n", line.ToString().c_str());
        });
        Engine::Start();
        Features::AddComponents();
        Screen::SetDeviceSize({1920, 1080});
        Files::SetDataFolder(folder);
        BeginSameDay(minutes);
        game = std::make_unique<Game>();
        game->Start();
    }
    ~OpenGame() {
        Content::Forget();
        World::Clear();
    }
    std::unique_ptr<Game> game;
};

// What a win changes, and all the rest of the player's state.
struct Found {
    int levels = 0, attempts = 0, lives = 0, coins = 0, rockets = 0, others = 0, race = 0, piggy = 0;
    std::string whole;
    FIELDS(levels, attempts, lives, coins, rockets, others, race, piggy, whole)
    friend bool operator==(const Found& a, const Found& b) { return a.whole == b.whole; }
    std::string ToString() const {
        return fmt::format("{} levels won, {} attempts, {} lives, {} coins, {} rockets, {} other things, {} in the race, {} in the piggy bank",
                           levels, attempts, lives, coins, rockets, others, race, piggy);
    }
};

// The game is started again, and the player goes to the map.
static Found LookInto(const std::string& folder) {
    OpenGame open(folder, 20);                          // before a life comes back by itself
    Tour tour(*open.game);
    tour.Start();
    tour.Wait("the map", [&] { return open.game->fsm.Get<TownState>(); });
    tour.Frames(2);
    const Player& player = open.game->playerProxy.Get();
    const PlayerDto state = PlayerPatchManager::GetPlayerForPatchDto(player);
    Found found{.levels = player.CampaignProgress(), .lives = open.game->context.Lives().GetCurrentLivesNoInf(),
                .race = player.bundleEvents.Get(raceId).boatRace.GetScore(), .piggy = player.piggyBank.coins, .whole = JsonHelper::SerializeToString(state)};
    for (auto& level : state.levels.value_or(std::vector<ZqLevelDto>())) found.attempts += level.attempts;
    for (auto& item : state.items) (item.id == "coin" ? found.coins : item.id == "rocket" ? found.rockets : found.others) += item.count.value_or(0);
    return found;
}
static Found StartAgain(const fs::path& folder) {
    const std::string program = fs::read_symlink("/proc/self/exe");
    FILE* said = popen(fmt::format("'{}' look '{}'", program, folder.string()).c_str(), "r");
    std::string text;
    char buffer[65536];
    for (size_t count; (count = std::fread(buffer, 1, sizeof buffer, said)) > 0;) text.append(buffer, count);
    if (pclose(said) != 0) throw Error("The game doesn't start again");
    return JsonHelper::Deserialize<Found>(text);
}

// A game that stands in the last fireworks of a level. Each run goes on from there in a process of its own and says what it has reached.
class WonLevel {
public:
    explicit WonLevel(const fs::path& folder) : folder(folder), before(folder.string() + "-before"), open(folder.string(), 0),
        tour(*open.game, [this](const std::string& moment) { Say(moment); }) {
        tour.Play(4);
        BeginRaceAndPiggy(*open.game);
        tour.OpenNextLevel();                           // the fifth costs a life and brings rockets
        tour.WaitForLevel();
        PlayToTheWin();
        fs::rename(folder, before);
    }

    // Until `delay` microseconds after that moment; none: after the opening. Answers all that was said.
    std::string RunAndKill(const std::string& moment, int delay) {
        fs::remove_all(folder);
        fs::copy(before, folder);
        int ends[2];
        if (pipe2(ends, O_CLOEXEC) != 0) throw IoError("No pipe", errno);
        const pid_t child = fork();
        if (child == 0) {
            out = ends[1];
            GoOn();
        }
        close(ends[1]);
        std::string said;
        while (said.find(moment) == std::string::npos && Hear(ends[0], said)) {}
        usleep(static_cast<useconds_t>(delay));
        kill(child, SIGKILL);
        while (Hear(ends[0], said)) {}
        close(ends[0]);
        int status = 0;
        waitpid(child, &status, 0);
        if (!WIFSIGNALED(status) || WTERMSIG(status) != SIGKILL) throw Error("The game ended by itself");
        return said;
    }

private:
    void PlayToTheWin() {
        while (GameCore::Instance().GameStatistics.gameResultState != Match3GameResult::PlayerWin) {
            GameCore& core = GameCore::Instance();
            if (World::FindFirst<PreDefeatPopup>()) throw Error("Level 5 was not won");
            if (auto* lesson = World::FindFirst<TutorialMatch3>()) {
                if (auto* step = lesson->CurrentStep()) tour.DoLesson(*step);
            } else if (core.InputManager.IsInputAllowed() && core.ProcessManager.FieldIsStable() && !Pointer::IsOverUi()) {
                if (auto move = Tour::ChooseMove(core)) tour.Play(*move);
            }
            tour.Frames(0.02f);
        }
        while (!GameCore::Instance().EndLevelManager.GetRewardAmount()) tour.Frames(0.02f);
    }
    void Say(const std::string& moment) {
        if (out >= 0 && write(out, (moment + "\n").c_str(), moment.size() + 1) < 0) _exit(1);
    }
    static bool Hear(int end, std::string& said) {
        char buffer[256];
        const ssize_t count = read(end, buffer, sizeof buffer);
        if (count > 0) said.append(buffer, static_cast<size_t>(count));
        return count > 0;
    }
    [[noreturn]] void GoOn() {
        try {
            Match3EventManager::OnEventAction.Add([this](const Match3Event& event) {
                if (event.kind == Match3Event::OnWin) Say("storing");
            });
            Clock::SetTimeScale(5);                     // as a tap into the fireworks does
            tour.Wait("the win screen", [] { return World::FindFirst<WinScreen>(); });
            Say("stored");
            tour.TakeWin();
            tour.OpenNextLevel();
            tour.Frames(1);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "kill: %s\n", error.what());
            _exit(1);
        }
        Say("next-level");
        for (;;) pause();
    }

    const fs::path folder, before;
    int out = -1;
    OpenGame open;
    Tour tour;
};

static int Kill(int kills, const fs::path& folder) {
    using Time = std::chrono::steady_clock;
    WonLevel level(folder);
    level.RunAndKill("", 0);
    const Found nothing = StartAgain(folder);
    level.RunAndKill("stored\n", 0);
    const Found all = StartAgain(folder);
    const Time::time_point begin = Time::now();
    level.RunAndKill("next-level\n", 0);
    const int wholeWay = static_cast<int>(std::chrono::duration_cast<std::chrono::microseconds>(Time::now() - begin).count());
    const Found allAndSeen = StartAgain(folder);        // the next popup has presented the new booster
    std::printf("without the win: %s\nwith it: %s\n", nothing.ToString().c_str(), all.ToString().c_str());
    if (all.levels != nothing.levels + 1 || all.lives != nothing.lives + 1 || all.rockets != nothing.rockets + 3 || all.coins <= nothing.coins || all.others <= nothing.others || all.race != nothing.race + 1 || all.piggy != nothing.piggy + 3 * (all.coins - nothing.coins))
        throw Error("That is not what a win brings");

    SplitMix random(static_cast<uint32_t>(getpid()));
    int lost = 0, repeated = 0;
    for (int i = 0; i < kills; ++i) {                   // every other one falls while the win is being stored
        const std::string said = i % 2 == 0 ? level.RunAndKill("", random.NextInt(0, wholeWay)) : level.RunAndKill("storing\n", random.NextInt(0, 5'000));
        const bool wasBegun = said.contains("storing\n"), wasStored = said.contains("stored\n");
        const Found found = StartAgain(folder);
        if ((found == nothing && !wasStored) || ((found == all || found == allAndSeen) && wasBegun)) continue;
        const bool isTooMuch = found.coins > all.coins || found.rockets > all.rockets || found.others > all.others || found.race > all.race || !wasBegun;
        ++(isTooMuch ? repeated : lost);
        std::printf("kill %d: %s\n%s\n", i + 1, found.ToString().c_str(), DiffPlayers(DeserializeToDto(all.whole), DeserializeToDto(found.whole)).c_str());
    }
    std::printf("%d kills, %d lost, %d repeated\n", kills, lost, repeated);
    return lost + repeated == 0 ? 0 : 1;
}

int main(int count, char** words) {
    const std::vector<std::string> arguments(words + 1, words + count);
    const fs::path folder = fs::temp_directory_path() / fmt::format("cloverbay-kill-{}", getpid());
    int result = 1;
    try {
        if (arguments.size() == 2 && arguments[0] == "look") {
            std::fputs(JsonHelper::SerializeToString(LookInto(arguments[1])).c_str(), stdout);
            return 0;
        }
        if (arguments.size() != 1) {
            std::fputs("kill N     ends the game N times while a win is on show, and looks what is left of it\n", stderr);
            return 2;
        }
        result = Kill(CommonUtils::GetInt(arguments[0]), folder);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "kill: %s\n", error.what());
    }
    for (auto& left : {folder.string(), folder.string() + "-before"}) fs::remove_all(left);
    return result;
}
