#include "tools/levels/Measure.h"
#include <atomic>
#include <cstring>
#include <sys/mman.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <fmt/format.h>

double Measured::Rate(int moves) const {
    return needed.empty() ? 0
                          : 100.0 * static_cast<double>(std::ranges::upper_bound(needed, std::min(moves, longest)) - needed.begin()) /
                                static_cast<double>(needed.size());
}

static constexpr int plenty = 500; // moves; so many that no game ends before its goals are reached

// Watches the goals while a game is played.
class Watcher {
public:
    explicit Watcher(const GameCore& core) : core(core), open(Open()), work(WorkLeft(core)), doneAfter(open.size()) {}

    void AfterMove() {
        const std::vector<int> openBefore = std::exchange(open, Open());
        const int workBefore = std::exchange(work, WorkLeft(core));
        bool isNearer = work < workBefore;
        for (size_t i = 0; i < open.size(); ++i) {
            isNearer |= open[i] < openBefore[i];
            if (open[i] > 0) doneAfter[i] = core.TurnsManager.movesMade + 1;
        }
        standstill = isNearer ? 0 : standstill + 1;
        longest = std::max(longest, standstill);
    }
    void AddTo(Measured& result) const {
        static constexpr double early = 0.4; // a goal is early if it is reached within this share of the game's moves
        result.standstills.push_back(longest);
        result.earlyGoals.resize(open.size());
        for (size_t i = 0; i < open.size(); ++i) result.earlyGoals[i] += doneAfter[i] < early * core.TurnsManager.movesMade;
    }

private:
    std::vector<int> Open() const {
        std::vector<int> amounts;
        for (auto& goal : core.LevelTasksProgress.Tasks) amounts.push_back(goal.CurrentAmount);
        return amounts;
    }

    const GameCore& core;
    std::vector<int> open; // how much of each goal is left
    int work;
    std::vector<int> doneAfter; // for each goal: the number of moves until it was reached
    int standstill = 0, longest = 0;
};

struct ReshuffleCounter : BoardViews {
    explicit ReshuffleCounter(int& count) : count(count) {}
    void Show(const Visual& visual) override { count += visual.kind == Visual::Kind::shuffle; }
    int& count;
};

static void PlayOne(Bot bot, const std::shared_ptr<const LevelStructure>& level, uint32_t seed, IRandom& ties, Measured& result) {
    ReshuffleCounter reshuffles(result.reshuffles);
    HeadlessGame game(level, seed, {.views = &reshuffles});
    const GameCore& core = game.core;
    game.RunUntilStable();
    Watcher watcher(core);
    int needed = 1;
    while (!game.IsOver() && !core.LevelTasksProgress.IsComplete() && core.TurnsManager.movesMade < Measured::longest) {
        // How many moves the player must have at the start to get this far. Moves won during the game are subtracted.
        needed = std::max(needed, 1 + plenty - core.TurnsManager.turns);
        const auto possible = core.HintManager.GetAllPossibleMoves(false);
        if (possible.empty()) break;
        if (core.TurnsManager.movesMade == 0) result.blindStarts += std::ranges::all_of(possible, &Move::IsDoubleClick);
        result.offered += static_cast<int>(possible.size());
        ++result.moves;
        PlayMove(game, ChooseMove(bot, core, ties, possible));
        game.RunUntilStable();
        watcher.AfterMove();
    }
    watcher.AddTo(result);
    const bool isDone = core.LevelTasksProgress.IsComplete();
    result.dead += !isDone && core.TurnsManager.movesMade < Measured::longest;
    result.needed.push_back(isDone ? needed : Measured::longest + 1);
    if (isDone) result.played.push_back(core.TurnsManager.movesMade);
}

Measured Measure(const LevelStructure& level, Bot bot, int games, bool areSame) {
    auto endless = std::make_shared<LevelStructure>(level);
    endless->MovesCount = plenty;
    Measured result;
    for (int number = 0; number < games; ++number) {
        const uint32_t seed = static_cast<uint32_t>(level.LevelId * 1000 + number);
        HashRandom ties(seed);
        try {
            PlayOne(bot, endless, areSame ? level.Seed : seed, ties, result);
        } catch (const std::exception& e) {
            throw Error(fmt::format("level {}: the game with seed {} fails: {}", level.LevelId, seed, e.what()));
        }
    }
    std::ranges::sort(result.needed);
    return result;
}

// ---- worker processes

// Runs in a worker process: takes one job after the other until none is left. Writes to the pipe for each job: its number, the
// length of the result, and the result.
[[noreturn]] static void Work(int pipeEnd, size_t jobs, std::atomic<size_t>& next, const std::function<std::string(size_t)>& run) {
    for (size_t job; (job = next.fetch_add(1)) < jobs;) {
        std::string text;
        try {
            text = run(job);
        } catch (const std::exception& e) {
            text = std::string(e.what()) + "\n";
        }
        const size_t head[2] = {job, text.size()};
        text.insert(0, reinterpret_cast<const char*>(head), sizeof head);
        for (size_t sent = 0; sent < text.size();) {
            const ssize_t count = write(pipeEnd, text.data() + sent, text.size() - sent);
            if (count <= 0) _exit(1);
            sent += static_cast<size_t>(count);
        }
    }
    _exit(0);
}

static void ReadResults(int pipeEnd, std::vector<std::string>& results) {
    std::string text;
    char buffer[65536];
    for (ssize_t count; (count = read(pipeEnd, buffer, sizeof buffer)) > 0;) text.append(buffer, static_cast<size_t>(count));
    for (size_t at = 0; at + 2 * sizeof(size_t) <= text.size();) {
        size_t head[2];
        std::memcpy(head, text.data() + at, sizeof head);
        results[head[0]] = text.substr(at + sizeof head, head[1]);
        at += sizeof head + head[1];
    }
}

std::vector<std::string> InParallel(size_t jobs, const std::function<std::string(size_t)>& run) {
    const size_t workers = std::min<size_t>(jobs, std::max(1u, std::thread::hardware_concurrency()));
    auto* next = static_cast<std::atomic<size_t>*>(
        mmap(nullptr, sizeof(std::atomic<size_t>), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    if (next == MAP_FAILED) throw IoError("no memory to share with the workers");
    new (next) std::atomic<size_t>(0);
    std::vector<std::pair<int, pid_t>> running;
    std::fflush(stdout);
    for (size_t i = 0; i < workers; ++i) {
        int ends[2];
        if (pipe(ends) != 0) throw IoError("no pipe to a worker");
        const pid_t child = fork();
        if (child < 0) throw IoError("no worker process can be started");
        if (child == 0) {
            close(ends[0]);
            Work(ends[1], jobs, *next, run);
        }
        close(ends[1]);
        running.emplace_back(ends[0], child);
    }
    std::vector<std::string> results(jobs);
    bool hasFailed = false;
    for (auto& [pipeEnd, child] : running) {
        ReadResults(pipeEnd, results);
        close(pipeEnd);
        int status = 0;
        waitpid(child, &status, 0);
        hasFailed |= status != 0;
    }
    munmap(next, sizeof *next);
    if (hasFailed) throw Error("a worker process has crashed");
    return results;
}
