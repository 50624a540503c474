#include "bench/app/EditorStroke.h"
#include <cstdio>
#include <ctime>
#include "engine/draw/Window.h"
#include "leveleditor/LevelEditorUI.h"
#include "match3/screens/Match3Utils.h"
#include "tests/FreshDataFolder.h"
#include "tests/ScriptedPlayer.h"

static double WorkedMilliseconds() {                    // of this thread: other programs don't count
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) * 1e-6;
}

bool ShowEditorStroke() {
    setenv("GALLIUM_NOOP", "1", 1);
    Window::Open({"bench"});
    const FreshDataFolder data;
    AdmModule::isDeveloperRun = AdmModule::isEditorRun = true;
    double slowest = 0;
    {
        Game game;
        game.Start();
        ScriptedPlayer hand(game);
        hand.Wait("the editor", [] { return UiManager::GetUI<LevelEditorUI>(); });
        LECore& core = LECore::Instance();
        auto frame = [&] {
            const double start = WorkedMilliseconds();
            Engine::Frame(1.0 / 60, true);
            const double milliseconds = WorkedMilliseconds() - start;
            Window::Present();
            return milliseconds;
        };
        for (int edit = 0; edit < 10'000; ++edit) {
            const Point cell(edit % LEGrid::Width, edit / LEGrid::Width % LEGrid::Height);
            for (const char* layer : {"_tile", "_lockModifierCreate", "_ice1", "_normalRed"}) ToolOf(layer).Click(core.drawing.Grid, cell, false);
            core.AddInputAction();
        }
        for (auto& tool : LETools()) {
            core.InputManager.SetState(&tool);
            for (int i = 0; i < 3; ++i) frame();        // its pictures come to the graphics card
            Pointer::Down(Match3Utils::GridToScreen({0, 4}));
            for (int x = 0; x < LEGrid::Width; ++x) {
                Pointer::Move(Match3Utils::GridToScreen({x, 4}));
                slowest = std::max(slowest, frame());
            }
            Pointer::Up(Match3Utils::GridToScreen({11, 4}));
            frame();
        }
        Content::Forget();
        World::Clear();
    }
    AdmModule::isDeveloperRun = AdmModule::isEditorRun = false;
    Window::Close();
    std::printf("a stroke in the editor: %.1f ms a frame of our own (under 4)\n", slowest);
    return slowest < 4;
}
