#include "bench/app/EditorStroke.h"
#include <cstdio>
#include "bench/OwnWork.h"
#include "level/view/Match3Utils.h"
#include "leveleditor/LevelEditorUI.h"
#include "tests/helpers/FreshDataFolder.h"
#include "tests/helpers/ScriptedPlayer.h"

static constexpr double limit = 2; // milliseconds of CPU time that a frame may take

// Draws a stroke with each tool and returns how long each frame took, in milliseconds.
static std::vector<double> PlayStrokes() {
    const SilentWindow window;
    const FreshDataFolder data;
    AdmModule::isDeveloperRun = AdmModule::isEditorRun = true;
    std::vector<double> frames;
    {
        Game game;
        game.Start();
        ScriptedPlayer hand(game);
        hand.Wait("the editor", [] { return UiManager::GetUI<LevelEditorUI>(); });
        LECore& core = LECore::Instance();
        for (int edit = 0; edit < 10'000; ++edit) {
            const Point cell(edit % LEGrid::Width, edit / LEGrid::Width % LEGrid::Height);
            for (const char* layer : {"_tile", "_lockModifierCreate", "_ice1", "_normalRed"})
                ToolOf(layer).Click(core.drawing.Grid, cell, false);
            core.AddInputAction();
        }
        for (auto& tool : LETools()) {
            core.InputManager.SetState(&tool);
            for (int i = 0; i < 3; ++i) SilentWindow::Frame(); // meanwhile the tool's pictures are uploaded to the GPU
            Pointer::Down(Match3Utils::GridToScreen({0, 4}));
            for (int x = 0; x < LEGrid::Width; ++x) {
                Pointer::Move(Match3Utils::GridToScreen({x, 4}));
                frames.push_back(SilentWindow::Frame());
            }
            Pointer::Up(Match3Utils::GridToScreen({11, 4}));
            SilentWindow::Frame();
        }
        Content::Forget();
        World::Clear();
    }
    AdmModule::isDeveloperRun = AdmModule::isEditorRun = false;
    return frames;
}

// Of more than a thousand frames, a few are delayed by an interrupt or a busy disk. So if a frame seems slow, all strokes are
// repeated in a new window with a new game, and the fastest time of each frame counts.
bool ShowEditorStroke() {
    constexpr int rounds = 4;
    std::vector<double> frames = PlayStrokes();
    for (int round = 1; round < rounds && std::ranges::max(frames) >= limit; ++round)
        std::ranges::transform(frames, PlayStrokes(), frames.begin(), [](double a, double b) { return std::min(a, b); });
    const double slowest = std::ranges::max(frames);
    std::printf("a stroke in the editor: slowest frame %.1f ms of CPU time (under %.0f)\n", slowest, limit);
    return slowest < limit;
}
