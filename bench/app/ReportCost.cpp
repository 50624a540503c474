#include "bench/app/ReportCost.h"
#include <chrono>
#include "app/Features.h"
#include "app/Game.h"
#include "commands/families/Settings.h"
#include "engine/Engine.h"
#include "engine/files/AtomicWrite.h"
#include "engine/files/Content.h"
#include "engine/files/Files.h"
#include "foundation/GameSettings.h"
#include "tests/helpers/FreshDataFolder.h"

static constexpr int rounds = 20, reports = 10;

static double MicrosecondsEach(const std::function<void()>& write) {
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < reports; ++i) write();
    return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count() / reports;
}

bool ShowReportCost() {
    EngineLog::SetPrinting(false);
    Engine::Start();
    Features::AddComponents();
    const FreshDataFolder data;
    const GameSettings before = GameSettings::Get();
    GameSettings::UseServer("http://127.0.0.1:9"); // no server listens there
    double report = 1e9, files = 1e9;              // microseconds
    {
        Game game;
        game.Start();
        for (int i = 0; i < 600 && !game.playerProxy.HasPlayer(); ++i) Engine::RunIteration();
        game.commands.ExecuteOrFail(SetAcceptedGDPRCommand());
        game.stats.OnInventory();
        const std::string text = Files::ReadOrFail(data / "stat2/1"), counters = Files::ReadOrFail(data / "stat2/current");
        int number = 0;
        for (int round = 0; round < rounds; ++round) { // measures both in turn, because the disk has faster and slower moments
            const double fourFiles = MicrosecondsEach([&] {
                for (const char* beside : {"/stat2/x", "/stat-duvade/x"})
                    for (const std::string* content : {&text, &counters})
                        AtomicWrite(data.Text() + beside + std::to_string(++number), *content, Flush::later);
            });
            files = std::min(files, fourFiles);
            report = std::min(report, MicrosecondsEach([&] { game.stats.OnInventory(); }));
        }
        Content::Forget();
        World::Clear();
    }
    GameSettings::Set(before);
    std::printf("a report to both services: %.1f × the same four files written without a flush (under 2)\n", report / files);
    return report / files < 2;
}
