#include "bench/app/TownStart.h"
#include <chrono>
#include <cstdio>
#include "app/Features.h"
#include "bench/OwnWork.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Window.h"
#include "tests/helpers/FreshDataFolder.h"
#include "tests/helpers/SameDay.h"
#include "tests/helpers/Way.h"

static constexpr double startLimit = 2, picturesLimit = 130, dragLimit = 2; // seconds, megabytes, milliseconds

// Returns how many bytes of pictures are loaded again on the way back from a level: 0 if the town's pictures have stayed on the
// GPU.
static int64_t BytesReadOnTheWayBack(ScriptedPlayer& player) {
    auto onCard = [] {
        Engine::Frame(1.0 / 60, true);
        return Atlas::GpuBytes("ui") + Atlas::GpuBytes("towns") + Atlas::GpuBytes("town-1");
    };
    player.game->PlayLevel(StartLevel(player.game->levels.GetLevelStructure(31)));
    player.WaitForLevel();
    const int64_t before = onCard();
    player.game->GoToTown(nullptr);
    player.WaitForMap();
    player.Frames(1);
    return onCard() - before;
}

void PlayTownStart(const std::string& folder) {
    using Time = std::chrono::steady_clock;
    setenv("GALLIUM_NOOP", "1", 1); // the driver draws nothing; see SilentWindow
    EngineLog::SetPrinting(false);
    Engine::Start();
    Features::AddComponents();
    Window::Open({"bench"});
    GameSession session(folder, sameDayTicks);
    Engine::Frame(0.016, true);
    const Time::time_point firstFrame = Time::now();
    auto canStart = [] {
        auto* screen = World::FindFirst<AppStartScreen>();
        return screen && screen->playBtn->IsInteractable() && screen->playBtn->object->IsActiveInTree();
    };
    while (!canStart() && Time::now() < firstFrame + std::chrono::seconds(10)) Engine::RunIteration();
    const double seconds = std::chrono::duration<double>(Time::now() - firstFrame).count();

    ScriptedPlayer player(session);
    player.ToMap();
    player.Rest();
    double slowest = 0;
    for (int turn = 0; turn < 8; ++turn) {
        Pointer::Down({960, 540});
        for (int i = 0; i < 40; ++i) {
            const Vec2 way = Vec2{turn % 2 ? 20.0f : -20.0f, turn % 4 < 2 ? 10.0f : -10.0f} * static_cast<float>(i);
            Pointer::Move(Vec2{960, 540} + way);
            const double start = WorkedMilliseconds();
            Engine::Frame(1.0 / 60, true);
            // After four turns, every part of the map has been drawn once.
            if (turn >= 4) slowest = std::max(slowest, WorkedMilliseconds() - start);
            Window::Present();
        }
        Pointer::Up({960, 540});
    }
    if (const int64_t read = BytesReadOnTheWayBack(player))
        throw Error(fmt::format("The way back from a level loads {} bytes of pictures again", read));
    std::printf("%f %f %f\n", seconds, static_cast<double>(Atlas::GpuBytes("town-1")) / 1e6, slowest);
}

bool ShowTownStart(const std::string& program) {
    const FreshDataFolder data;
    {
        GameSession session(data.Text(), sameDayTicks);
        ScriptedPlayer player(session);
        BeginAnew(player, {.jump = "fishman"});
    }
    double quickest = 1e9, pictures = 0, slowest = 0;
    for (int i = 0; i < 3; ++i) {
        FILE* run = popen(fmt::format("'{}' town-start '{}'", program, data.Text()).c_str(), "r");
        double seconds = 0;
        const bool isRead = run && std::fscanf(run, "%lf %lf %lf", &seconds, &pictures, &slowest) == 3;
        if (!run || pclose(run) != 0 || !isRead) throw Error("The game failed before it reached the town");
        quickest = std::min(quickest, seconds);
    }
    std::printf(
        "town: start screen %.2f s after the first frame (under %.2f), %.0f MB of pictures on the GPU (under %.0f),\n"
        "      slowest frame of a drag %.1f ms of CPU time (under %.0f)\n",
        quickest, startLimit, pictures, picturesLimit, slowest, dragLimit);
    return quickest < startLimit && pictures < picturesLimit && slowest < dragLimit;
}
