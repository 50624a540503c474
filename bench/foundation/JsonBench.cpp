#include <cstdio>
#include <nlohmann/json.hpp>
#include "bench/Quietest.h"
#include "engine/json/JsonRecord.h"
#include "engine/json/OrderedMap.h"

// Measures a record like the saved state of a player who has played for years. Our targets, compared with a common JSON library:
// writing the record takes at most 0.6 of the time in which the library writes a tree that it has already built. Reading takes at
// most 0.2 of the time in which the library parses the text.

struct LevelRow {
    int id = 0;
    bool complete = true;
    int attempts = 0;
    std::optional<int> sagaLoop;
    FIELDS(id, complete, attempts, sagaLoop)
};
struct FriendRow {
    std::string id, name;
    std::optional<std::string> picture;
    double share = 0;
    FIELDS(id, name, picture, share)
};
struct EventRow {
    int id = 0;
    int64_t activated = 0;
    std::optional<OrderedMap<int, int>> attempts;
    std::vector<int> rewardsTaken;
    FIELDS(id, activated, attempts, rewardsTaken)
};
struct LatePlayer {
    std::string userId;
    int64_t lastVisit = 0;
    std::vector<LevelRow> levels;
    std::vector<FriendRow> friends;
    std::vector<EventRow> events;
    FIELDS(userId, lastVisit, levels, friends, events)
};

static LatePlayer MakePlayer() {
    LatePlayer player{.userId = "d-7f3a90c1b5", .lastVisit = 1714566896789};
    for (int i = 1; i <= 2100; ++i) player.levels.push_back({i, true, i * 7 % 13 + 1, i % 10 ? std::optional<int>() : 1});
    for (int i = 0; i < 200; ++i)
        player.friends.push_back(
            {"f" + std::to_string(i), "Екатерина Звёздная " + std::to_string(i), "avatar/" + std::to_string(i), i / 7.0});
    for (int i = 0; i < 60; ++i)
        player.events.push_back({i, 1714566896789 + i * 86'400'000LL, OrderedMap<int, int>{{i, 2}, {i + 1, 1}}, {1, 2, 3, i}});
    return player;
}
static const std::string text = JsonHelper::SerializeToString(MakePlayer());

static void WriteLibrary(benchmark::State& state) {
    const auto tree = nlohmann::json::parse(text);
    for (auto _ : state) benchmark::DoNotOptimize(tree.dump());
}
static void WriteOurs(benchmark::State& state) {
    const LatePlayer player = MakePlayer();
    for (auto _ : state) benchmark::DoNotOptimize(JsonHelper::SerializeToString(player));
}
static void ReadLibrary(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(nlohmann::json::parse(text));
}
static void ReadOurs(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(JsonHelper::Deserialize<LatePlayer>(text));
}
static void TreeOurs(benchmark::State& state) {
    const LatePlayer player = MakePlayer();
    for (auto _ : state) benchmark::DoNotOptimize(JsonHelper::ToTree(player));
}
BENCHMARK(WriteLibrary)->Unit(benchmark::kMicrosecond)->MinTime(0.05)->Repetitions(10);
BENCHMARK(WriteOurs)->Unit(benchmark::kMicrosecond)->MinTime(0.05)->Repetitions(10);
BENCHMARK(ReadLibrary)->Unit(benchmark::kMicrosecond)->MinTime(0.05)->Repetitions(10);
BENCHMARK(ReadOurs)->Unit(benchmark::kMicrosecond)->MinTime(0.05)->Repetitions(10);
BENCHMARK(TreeOurs)->Unit(benchmark::kMicrosecond)->MinTime(0.05)->Repetitions(10);

bool Bench(int, char**) {
    constexpr double readLimit = 0.2, writeLimit = 0.6;
    const auto microseconds = Quietest::Run();
    const double read = microseconds.at("ReadOurs") / microseconds.at("ReadLibrary"),
                 written = microseconds.at("WriteOurs") / microseconds.at("WriteLibrary");
    std::printf("JSON of a large save: read in %.2f × a common library's time (at most %.1f), written in %.2f × (at most %.1f)\n", read,
                readLimit, written, writeLimit);
    std::printf("a save of 200 kB: %.0f µs until it is safely on the disk, %.0f µs without waiting for that\n",
                microseconds.at("SafeWrite"), microseconds.at("WriteWithoutSync"));
    return read <= readLimit && written <= writeLimit;
}
