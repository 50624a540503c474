#include "bench/app/FirstFrame.h"
#include <SDL2/SDL.h>
#include <cstdio>
#include <ctime>
#include <fstream>
#include <sstream>
#include "app/Features.h"
#include "app/Game.h"
#include "app/StartScreens.h"
#include "engine/Content.h"
#include "engine/Engine.h"
#include "engine/EngineLog.h"
#include "engine/draw/Window.h"
#include "engine/scene/World.h"
#include "tests/FreshDataFolder.h"

static constexpr double limit = 0.5, buttonLimit = 1;       // seconds

static double Now() {
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}
// The system counts it in hundredths of a second.
static double StartOfProcess() {
    std::string stat;
    std::getline(std::ifstream("/proc/self/stat"), stat);
    std::istringstream fields(stat.substr(stat.rfind(')') + 2));
    std::string field;
    for (int i = 3; i <= 22; ++i) fields >> field;
    return std::stod(field) / static_cast<double>(sysconf(_SC_CLK_TCK));
}

void PlayFirstFrame() {
    const double start = StartOfProcess();
    const FreshDataFolder data;
    EngineLog::SetPrinting(false);
    Engine::Start();
    Features::AddComponents();
    Window::Open({"Cloverbay"});
    Game game;
    game.Start();
    Engine::Frame(0.016, true);
    const SDL_Rect middle{960, 540, 1, 1};
    uint8_t pixel[4]{};
    SDL_RenderReadPixels(Window::Renderer(), &middle, SDL_PIXELFORMAT_ABGR8888, pixel, 4);
    const double seconds = Now() - start;
    // A new player's first button belongs to the consent.
    auto canBePressed = [] {
        auto* consent = World::FindFirst<AppStartGDPRScreen>();
        return consent && consent->acceptBtn->IsInteractable() && consent->State() == UITaskState::running;
    };
    while (!canBePressed() && Now() - start < 10) Engine::Turn();
    const double untilButton = Now() - start - seconds;
    Content::Forget();
    World::Clear();
    if (pixel[0] + pixel[1] + pixel[2] == 0) throw Error("The first frame is empty");
    std::printf("%f %f\n", seconds, untilButton);
}

bool ShowFirstFrame(const std::string& program) {
    double quickest = 1e9, quickestButton = 1e9;
    for (int i = 0; i < 5; ++i) {
        FILE* run = popen(("'" + program + "' first-frame").c_str(), "r");
        double seconds = 0, untilButton = 0;
        const bool isRead = run && std::fscanf(run, "%lf %lf", &seconds, &untilButton) == 2;
        if (!run || pclose(run) != 0 || !isRead) throw Error("The game doesn't come to its first frame");
        quickest = std::min(quickest, seconds);
        quickestButton = std::min(quickestButton, untilButton);
    }
    std::printf("first frame: %.2f s (under %.2f)\nfirst button: %.2f s later (under %.2f)\n", quickest, limit, quickestButton, buttonLimit);
    return quickest < limit && quickestButton < buttonLimit;
}
