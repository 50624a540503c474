#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <unistd.h>
#include <benchmark/benchmark.h>
#include "commands/core/CommandsModule.h"
#include "commands/families/Bonuses.h"
#include "foundation/FileUtils.h"
#include "foundation/encoding/EncryptHelper.h"

// Measures how long a command takes for a player who has finished everything (2,100 levels, 44 buildings, 30 events), with an
// empty journal and with a full one. For comparison, also measures the save after a command: first creating its text, then
// writing it to the disk. Creating the text takes longer with a full journal, which also needs a snapshot of the whole state.

static constexpr double commandLimit = 2, ratioLimit = 2; // milliseconds; how many times as long

static std::string LateGame() {
    std::string levels, buildings, events, items;
    for (int i = 1; i <= 2100; ++i)
        levels += fmt::format(R"({}{{"id":{},"complete":true,"attempts":{},"sagaLoop":1}})", i > 1 ? "," : "", i, i % 7);
    for (int i = 0; i < 44; ++i) {
        buildings +=
            fmt::format(R"({}{{"id":{},"stateId":2,"levelId":{},"disenchantedTimes":5,"levelsPassed":40}})", i ? "," : "", i, 100 + i);
    }
    for (int i = 0; i < 30; ++i) {
        events += fmt::format(R"({}{{"id":{},"activated":1700000000000,"firstTry":{{"score":3,"playedLevels":[1,2,3,4,5,6,7,8,9]}}}})",
                              i ? "," : "", i);
    }
    for (int i = 1; i <= 132; ++i) items += fmt::format(R"({}{{"id":"material{}","count":{}}})", i > 1 ? "," : "", i, i);
    return fmt::format(
        R"({{"userId":"100001","language":"en","levels":[{}],"buildings":[{}],"bundleEvents":{{"events":[{}]}},"items":[{}]}})", levels,
        buildings, events, items);
}

static double Milliseconds(const std::function<void()>& call) {
    auto start = std::chrono::steady_clock::now();
    call();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

struct LateGamePlayer : PlayerListener {
    explicit LateGamePlayer(int waiting) {
        playerProxy.SetPlayer(DeserializePlayer(platform, LateGame()));
        changes.BeginJournal();
        Earn(waiting);
    }
    ~LateGamePlayer() override { std::filesystem::remove_all(folder); }

    // Runs commands that share one save. Returns two durations in milliseconds: for running the commands with their journal entries,
    // and for completing the journal at the save.
    std::pair<double, double> Earn(int times) {
        double earning = 0;
        double all = Milliseconds([&] {
            changes.InOneSave([&] {
                earning = Milliseconds([&] {
                    for (int i = 0; i < times; ++i)
                        commands.ExecuteOrFail(TransferRewardsCommand({ItemReward::Coins(1)}, StatRewardType::levelWin));
                });
            });
        });
        return {earning, all - earning};
    }
    void OnEvent(const UIEvent&) override {}
    void OnSaveError(SaveError, const std::string&) override {}

    // Creates a data folder with the file "use-zero-player", which turns off saving. Measure does each step of a save itself.
    static std::string FolderWithoutSave() {
        std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("cloverbay-bench-{}", getpid());
        std::filesystem::create_directories(folder);
        std::ofstream(folder / "use-zero-player");
        return folder.string();
    }
    std::string folder = FolderWithoutSave();
    Platform platform = PlatformImpl::DefaultInit();
    GameDataModel tables;
    LiveEvents events;
    Catalogue catalogue;
    Language language;
    Reports reports;
    PlayerProxy playerProxy{*this};
    PlayerSave save{folder, *this};
    CommandContext game{playerProxy, tables, events, catalogue, language, reports, *this, platform};
    PlayerChanges changes{game, save};
    CommandsModule commands{game, changes};
};

struct Times { // the best of several runs, in milliseconds
    double command = 1e9, text = 1e9, disk = 1e9;
};

static Times Measure(int waiting) {
    LateGamePlayer late(waiting);
    Times best;
    for (int run = 0; run < 20; ++run) {
        auto [earning, completion] = late.Earn(10);
        best.command = std::min(best.command, earning / 10);
        std::string bytes;
        double text = Milliseconds([&] { bytes = EncryptHelper::Encrypt(JsonHelper::SerializeToString(late.playerProxy.Get().ToDto())); });
        best.text = std::min(best.text, completion + text);
        best.disk = std::min(best.disk, Milliseconds([&] { FileUtils::WriteAllBytes(late.folder + "/PlayerProgress", bytes); }));
    }
    return best;
}

bool Bench(int, char**) {
    EngineLog::SetPrinting(false);
    // Allocates and frees a large block, as the real game does when it unpacks pictures. After that, the allocator keeps the
    // memory of long texts instead of returning it to the system.
    benchmark::DoNotOptimize(std::vector<char>(16 << 20).data());
    Times empty = Measure(0);
    Times full = Measure(1000);
    double ratio = full.command / empty.command;
    std::printf(
        "late game: a command with its journal entry %.3f ms (under %.0f); with 1,000 entries waiting %.3f ms, %.1f times as long "
        "(at most %.0f)\n",
        empty.command, commandLimit, full.command, ratio, ratioLimit);
    std::printf("           beside it the save: text %.2f ms, disk %.2f ms; with 1,000 entries %.2f and %.2f ms\n", empty.text, empty.disk,
                full.text, full.disk);
    return empty.command < commandLimit && ratio <= ratioLimit;
}
