#include <algorithm>
#include <array>
#include <cstdio>
#include "bench/OwnWork.h"
#include "engine/EngineLog.h"
#include "engine/SplitMix.h"
#include "match3/board/HeadlessGame.h"
#include "match3/levelfiles/LevelText.h"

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
    void Move() {
        swaps.clear();
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x) {
                if (x + 1 < size) Try(y * size + x, y * size + x + 1);
                if (y + 1 < size) Try(y * size + x, y * size + x + size);
            }
        if (swaps.empty()) {
            *this = BareBoard();
            return;
        }
        auto [a, b] = swaps[static_cast<size_t>(Random(static_cast<int>(swaps.size())))];
        std::swap(cells[static_cast<size_t>(a)], cells[static_cast<size_t>(b)]);
        Settle();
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

// Always plays the hint, and begins the next game when one is over.
class RealBoard {
public:
    RealBoard() { Begin(); }
    void Move() {
        if (game->IsOver() || !game->PlayHint()) Begin();
        game->RunUntilStable();
    }

private:
    void Begin() {
        game.reset(); // there can be only one
        game = std::make_unique<HeadlessGame>(SpeedLevel(), ++seed);
        game->RunUntilStable();
    }
    uint32_t seed = 0;
    std::unique_ptr<HeadlessGame> game;
};

template<class Action> double Microseconds(int times, Action&& action) {
    const double start = WorkedMilliseconds();
    for (int i = 0; i < times; ++i) action();
    return (WorkedMilliseconds() - start) * 1000 / times;
}
double Median(std::vector<double> values) {
    const auto middle = values.begin() + std::ssize(values) / 2;
    std::ranges::nth_element(values, middle);
    return *middle;
}

}

bool Bench(int, char**) {
    EngineLog::SetPrinting(false);
    std::vector<double> builds, moves, ratios;
    for (int round = 0; round < 50; ++round)
        builds.push_back(Microseconds(20, [] { GameCore core({}, StartLevel(SpeedLevel(), 0, Match3GameReason::Common, {}, 1)); }));
    // The two boards take turns, because the processor may change its speed at any time. Each round plays the same games.
    for (int round = 0; round < 21; ++round) {
        BareBoard bare;
        RealBoard real;
        const double reference = Microseconds(20'000, [&] { bare.Move(); });
        moves.push_back(Microseconds(3'000, [&] { real.Move(); }));
        ratios.push_back(moves.back() / reference);
    }
    const double ratio = Median(ratios), build = Median(builds);
    std::printf("a bot's move: %.1f µs, %.1f × a bare board's (at most %.0f); a level is built in %.0f µs (under %.0f)\n", Median(moves),
                ratio, ratioLimit, build, buildLimit);
    return ratio <= ratioLimit && build < buildLimit;
}
