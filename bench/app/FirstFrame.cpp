#include "bench/app/FirstFrame.h"
#include <SDL2/SDL.h>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <sys/wait.h>
#include <unistd.h>
#include "app/AppComponents.h"
#include "app/Game.h"
#include "engine/Content.h"
#include "engine/Engine.h"
#include "engine/Files.h"
#include "engine/draw/Window.h"
#include "engine/scene/World.h"

static constexpr double limit = 0.5;                        // seconds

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

static bool PlayFirstFrame(double start) {
    const std::string folder = (std::filesystem::temp_directory_path() / fmt::format("cloverbay-first-{}", getpid())).string();
    Files::SetDataFolder(folder);
    Engine::Start();
    AddAppComponentTypes();
    Window::Open({"Cloverbay"});
    double seconds = 0;
    {
        Game game;
        game.Start();
        Engine::Frame(0.016, true);
        const SDL_Rect middle{960, 540, 1, 1};
        uint8_t pixel[4]{};
        SDL_RenderReadPixels(Window::Renderer(), &middle, SDL_PIXELFORMAT_ABGR8888, pixel, 4);
        seconds = Now() - start;
        if (pixel[0] + pixel[1] + pixel[2] == 0) throw Error("The first frame is empty");
        Content::Forget();
        World::Clear();
    }
    std::filesystem::remove_all(folder);
    std::printf("first frame: %.2f s (under %.2f)\n", seconds, limit);
    return seconds < limit;
}

// In a process of its own: whatever is measured next starts afresh.
bool ShowFirstFrame() {
    const double start = StartOfProcess();
    const pid_t child = fork();
    if (child == 0) {
        bool isQuick = false;
        try {
            isQuick = PlayFirstFrame(start);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "first frame: %s\n", error.what());
        }
        std::fflush(stdout);
        _exit(isQuick ? 0 : 1);
    }
    int status = 0;
    waitpid(child, &status, 0);
    return status == 0;
}
