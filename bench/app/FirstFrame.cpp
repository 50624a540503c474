#include "bench/app/FirstFrame.h"
#include <array>
#include <cstdio>
#include <ctime>
#include <fstream>
#include <sstream>
#include <unistd.h>
#include <SDL2/SDL.h>
#include "app/Features.h"
#include "app/Game.h"
#include "app/StartScreens.h"
#include "commands/families/Settings.h"
#include "engine/Engine.h"
#include "engine/EngineLog.h"
#include "engine/draw/Window.h"
#include "engine/files/Content.h"
#include "engine/scene/World.h"
#include "foundation/GameSettings.h"
#include "tests/helpers/FreshDataFolder.h"

static constexpr const char* nobody = "http://127.0.0.1:9"; // no server listens there
// In seconds: how much later than in a bare window the first frame may appear, and how long after that frame the first button.
static constexpr double limit = 0.12, buttonLimit = 1;

static double Now() {
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}
// The time at which this process started, in seconds since the system's start. Accurate to a hundredth of a second.
static double StartOfProcess() {
    std::string stat;
    std::getline(std::ifstream("/proc/self/stat"), stat);
    std::istringstream fields(stat.substr(stat.rfind(')') + 2));
    std::string field;
    for (int i = 3; i <= 22; ++i) fields >> field;
    return std::stod(field) / static_cast<double>(sysconf(_SC_CLK_TCK));
}

static std::array<uint8_t, 4> ReadMiddle() { // waits until everything is drawn
    const SDL_Rect middle{960, 540, 1, 1};
    std::array<uint8_t, 4> pixel{};
    SDL_RenderReadPixels(Window::Renderer(), &middle, SDL_PIXELFORMAT_ABGR8888, pixel.data(), 4);
    return pixel;
}

void PlayBareWindow() {
    const double start = StartOfProcess();
    Window::Open({"Cloverbay"});
    SDL_RenderClear(Window::Renderer());
    ReadMiddle();
    std::printf("%f 0\n", Now() - start);
}
void PlayFirstFrame(const std::string& folder) {
    const double start = StartOfProcess();
    const FreshDataFolder data;
    if (!folder.empty()) Files::SetDataFolder(folder);
    EngineLog::SetPrinting(false);
    Engine::Start();
    if (!folder.empty()) GameSettings::UseServer(nobody);
    Features::AddComponents();
    Window::Open({"Cloverbay"});
    Game game;
    game.Start();
    Engine::Frame(0.016, true);
    const auto pixel = ReadMiddle();
    const double seconds = Now() - start;
    // A new player's first button is on the consent screen.
    auto canBePressed = [] {
        auto* consent = World::FindFirst<AppStartGDPRScreen>();
        return consent && consent->acceptBtn->IsInteractable() && consent->State() == UITaskState::running;
    };
    while (folder.empty() && !canBePressed() && Now() - start < 10) Engine::RunIteration();
    const double untilButton = Now() - start - seconds;
    Content::Forget();
    World::Clear();
    if (pixel[0] + pixel[1] + pixel[2] == 0) throw Error("The first frame is empty");
    std::printf("%f %f\n", seconds, untilButton);
}

// Fills the folder with the files of a player who has agreed to reports, but whose servers have been unreachable for a month.
static void FillFolder(const std::string& folder) {
    Files::SetDataFolder(folder);
    EngineLog::SetPrinting(false);
    Engine::Start();
    Features::AddComponents();
    GameSettings::UseServer(nobody);
    Game game;
    game.Start();
    while (!game.playerProxy.HasPlayer()) Engine::RunIteration();
    game.commands.ExecuteOrFail(SetAcceptedGDPRCommand());
    while (Files::List(folder + "/stat2").size() < 1000) game.stats.OnInventory();
    Content::Forget();
    World::Clear();
}

struct Launch {
    std::string words;                // arguments of the measured program
    double frame = 1e9, button = 1e9; // seconds, of the fastest run
};
static void Measure(const std::string& program, Launch& launch) {
    FILE* run = popen(("'" + program + "' " + launch.words).c_str(), "r");
    double seconds = 0, untilButton = 0;
    const bool isRead = run && std::fscanf(run, "%lf %lf", &seconds, &untilButton) == 2;
    if (!run || pclose(run) != 0 || !isRead) throw Error("The game failed before its first frame");
    launch.frame = std::min(launch.frame, seconds);
    launch.button = std::min(launch.button, untilButton);
}

bool ShowFirstFrame(const std::string& program) {
    const FreshDataFolder data;
    FillFolder(data.path);
    Launch bare{"bare-window"}, fresh{"first-frame ''"}, full{"first-frame '" + data.path.string() + "'"};
    for (int i = 0; i < 5; ++i)
        for (Launch* launch : {&bare, &fresh, &full}) Measure(program, *launch);
    const double ours = std::max(fresh.frame, full.frame) - bare.frame;
    std::printf(
        "first frame: %.2f s, with 2,000 files of reports waiting %.2f s; %.2f s more than a bare window (under %.2f)\n"
        "first button: %.2f s later (under %.2f)\n",
        fresh.frame, full.frame, ours, limit, fresh.button, buttonLimit);
    return ours < limit && fresh.button < buttonLimit;
}
