#include "bench/app/BusyCascade.h"
#include <cstdio>
#include "bench/app/OwnTime.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/draw/Window.h"
#include "tests/BusyBoard.h"
#include "tests/ContentFolder.h"
#include "tests/FreshDataFolder.h"
#include "tests/ScriptedPlayer.h"

// The whole game in a window of its usual size. Everything is handed to the graphics driver, which draws nothing: without a card
// its share would be all that is measured.
bool ShowBusyCascade() {
    setenv("GALLIUM_NOOP", "1", 1);
    Window::Open({"bench"});
    const FreshDataFolder data;
    ContentFolder content("levels/campaign/1.level", busyBoard);
    double slowest = 0;
    int drawnAtOnce = 0;
    {
        Game game;
        game.Start();
        ScriptedPlayer hand(game);
        hand.Start();
        hand.WaitForLevel();
        hand.Wait("the first move", [] { return GameCore::Instance().InputManager.IsInputAllowed() && !Pointer::IsOverUi() && !UiManager::GetUI<Match3_StripUI>()->IsShowed(); });
        auto& board = *World::FindFirst<BoardView>();
        const GameCore& core = GameCore::Instance();
        auto frame = [&] {
            const double start = WorkedMilliseconds();
            Engine::Frame(1.0 / 60, true);
            const double milliseconds = WorkedMilliseconds() - start;
            Window::Present();
            drawnAtOnce = std::max(drawnAtOnce, SceneDrawing::LastFrame().triangles);
            return milliseconds;
        };
        for (int i = 0; i < 30; ++i) frame();           // pictures come to the graphics card when they are first drawn
        const int drawnAtRest = std::exchange(drawnAtOnce, 0);
        Pointer::Down(Match3Utils::GridToScreen(busyMove.Pos1));
        slowest = std::max(slowest, frame());
        Pointer::Move(Match3Utils::GridToScreen(busyMove.Pos2));
        slowest = std::max(slowest, frame());
        Pointer::Up(Match3Utils::GridToScreen(busyMove.Pos2));
        do slowest = std::max(slowest, frame());
        while (core.ProcessManager.ProcessExists() || board.IsMoving());
        if (core.TurnsManager.movesMade != 1 || drawnAtOnce < drawnAtRest * 5 / 4) throw Error(fmt::format("The bombs didn't go off: {} triangles at rest, then {}", drawnAtRest, drawnAtOnce));
        Content::Forget();
        World::Clear();
    }
    Window::Close();
    std::printf("busy cascade: %.1f ms a frame of our own (under 4); up to %d triangles\n", slowest, drawnAtOnce);
    return slowest < 4;
}
