#include "bench/app/EditorStroke.h"
#include <cstdio>
#include "bench/OwnWork.h"
#include "leveleditor/LevelEditorUI.h"
#include "match3/screens/Match3Utils.h"
#include "tests/FreshDataFolder.h"
#include "tests/ScriptedPlayer.h"

bool ShowEditorStroke() {
    const SilentWindow window;
    const FreshDataFolder data;
    AdmModule::isDeveloperRun = AdmModule::isEditorRun = true;
    double slowest = 0;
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
            for (int i = 0; i < 3; ++i) SilentWindow::Frame();        // its pictures come to the graphics card
            Pointer::Down(Match3Utils::GridToScreen({0, 4}));
            for (int x = 0; x < LEGrid::Width; ++x) {
                Pointer::Move(Match3Utils::GridToScreen({x, 4}));
                slowest = std::max(slowest, SilentWindow::Frame());
            }
            Pointer::Up(Match3Utils::GridToScreen({11, 4}));
            SilentWindow::Frame();
        }
        Content::Forget();
        World::Clear();
    }
    AdmModule::isDeveloperRun = AdmModule::isEditorRun = false;
    std::printf("a stroke in the editor: %.1f ms a frame of our own (under 2)\n", slowest);
    return slowest < 2;
}
