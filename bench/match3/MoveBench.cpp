#include <array>
#include <cstdio>
#include "bench/Quietest.h"
#include "engine/EngineLog.h"
#include "engine/SplitMix.h"
#include "match3/board/LevelText.h"
#include "match3/moves/HeadlessGame.h"

// Compares a move in the real game, which applies all rules in every frame, with a move on a bare board of the same size and with
// the same number of colours. The bare board only lists all legal swaps, plays one, clears the lines, drops the pieces and
// refills until nothing matches. The real move may take ten times as long.
namespace {

// ratioLimit: a real move's time divided by a bare one's. buildLimit: the time for building a level, in microseconds.
constexpr double ratioLimit = 10, buildLimit = 2000;

class BareBoard {
public:
    BareBoard() {
        for (auto& cell : cells) cell = Random(5);
        Settle();
    }
    bool Move() {
        swaps.clear();
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x) {
                if (x + 1 < size) Try(y * size + x, y * size + x + 1);
                if (y + 1 < size) Try(y * size + x, y * size + x + size);
            }
        if (swaps.empty()) return false;
        auto [a, b] = swaps[static_cast<size_t>(Random(static_cast<int>(swaps.size())))];
        std::swap(cells[static_cast<size_t>(a)], cells[static_cast<size_t>(b)]);
        Settle();
        return true;
    }

private:
    static constexpr int size = 9;
    int Random(int n) { return random.NextInt(0, n); }
    int& At(int i) { return cells[static_cast<size_t>(i)]; }
    bool Lines(int i) {
        const int x = i % size, y = i / size, color = At(i);
        int across = 1, upright = 1;
        for (int k = x - 1; k >= 0 && At(y * size + k) == color; --k) ++across;
        for (int k = x + 1; k < size && At(y * size + k) == color; ++k) ++across;
        for (int k = y - 1; k >= 0 && At(k * size + x) == color; --k) ++upright;
        for (int k = y + 1; k < size && At(k * size + x) == color; ++k) ++upright;
        return across >= 3 || upright >= 3;
    }
    void Try(int a, int b) {
        if (At(a) == At(b)) return;
        std::swap(At(a), At(b));
        if (Lines(a) || Lines(b)) swaps.emplace_back(a, b);
        std::swap(At(a), At(b));
    }
    void Settle() {
        while (true) {
            std::array<bool, size * size> gone{};
            bool any = false;
            for (int i = 0; i < size * size; ++i) any |= gone[static_cast<size_t>(i)] = Lines(i);
            if (!any) return;
            for (int x = 0; x < size; ++x) {
                int to = size - 1;
                for (int y = size - 1; y >= 0; --y)
                    if (!gone[static_cast<size_t>(y * size + x)]) At(to-- * size + x) = At(y * size + x);
                while (to >= 0) At(to-- * size + x) = Random(5);
            }
        }
    }
    std::array<int, size * size> cells{};
    std::vector<std::pair<int, int>> swaps;
    SplitMix random{1};
};

std::shared_ptr<const LevelStructure> SpeedLevel() {
    static const auto level = std::make_shared<const LevelStructure>(LevelFile::Read(SOURCE_DIR "/content/levels/speed.json"));
    return level;
}

void BareMove(benchmark::State& state) {
    BareBoard board;
    for (auto _ : state)
        if (!board.Move()) board = BareBoard();
}
void Move(benchmark::State& state) {
    uint32_t seed = 1;
    auto game = std::make_unique<HeadlessGame>(SpeedLevel(), seed);
    game->RunUntilStable();
    for (auto _ : state) {
        if (game->IsOver() || !game->PlayHint()) {
            game.reset();
            game = std::make_unique<HeadlessGame>(SpeedLevel(), ++seed);
        }
        game->RunUntilStable();
    }
}
void BuildLevel(benchmark::State& state) {
    uint32_t seed = 0;
    for (auto _ : state) GameCore core({}, StartLevel(SpeedLevel(), 0, Match3GameReason::Common, {}, ++seed));
}

// The numbers of moves are fixed, so that each run plays the same games.
BENCHMARK(BareMove)->Unit(benchmark::kMicrosecond)->Iterations(20'000)->Repetitions(20);
BENCHMARK(Move)->Unit(benchmark::kMicrosecond)->Iterations(3'000)->Repetitions(20);
BENCHMARK(BuildLevel)->Unit(benchmark::kMicrosecond)->Iterations(200)->Repetitions(20);

}

bool Bench(int, char**) {
    EngineLog::SetPrinting(false);
    const auto microseconds = Quietest::Run();
    const double ours = microseconds.at("Move"), ratio = ours / microseconds.at("BareMove"), build = microseconds.at("BuildLevel");
    std::printf("a bot's move: %.1f µs, %.1f × a bare board's (at most %.0f); a level is built in %.0f µs (under %.0f)\n", ours, ratio,
                ratioLimit, build, buildLimit);
    return ratio <= ratioLimit && build < buildLimit;
}
