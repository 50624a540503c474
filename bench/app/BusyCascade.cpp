#include "bench/app/BusyCascade.h"
#include <cstdio>
#include "bench/OwnWork.h"
#include "engine/draw/SceneDrawing.h"
#include "tests/helpers/BusyBoard.h"
#include "tests/helpers/ContentFolder.h"
#include "tests/helpers/FreshDataFolder.h"
#include "tests/helpers/ScriptedPlayer.h"

bool ShowBusyCascade() {
    const SilentWindow window;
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
        hand.Wait("the first move", [] {
            return GameCore::Instance().InputManager.IsInputAllowed() && !Pointer::IsOverUi() &&
                   !UiManager::GetUI<Match3_StripUI>()->IsShowed();
        });
        auto& board = *World::FindFirst<BoardView>();
        const GameCore& core = GameCore::Instance();
        auto frame = [&] {
            const double milliseconds = SilentWindow::Frame();
            drawnAtOnce = std::max(drawnAtOnce, SceneDrawing::LastFrame().triangles);
            return milliseconds;
        };
        // The time of these frames doesn't count, because they upload the board's pictures to the GPU.
        for (int i = 0; i < 30; ++i) frame();
        const int drawnAtRest = std::exchange(drawnAtOnce, 0);
        Pointer::Down(Match3Utils::GridToScreen(busyMove.Pos1));
        slowest = std::max(slowest, frame());
        Pointer::Move(Match3Utils::GridToScreen(busyMove.Pos2));
        slowest = std::max(slowest, frame());
        Pointer::Up(Match3Utils::GridToScreen(busyMove.Pos2));
        do slowest = std::max(slowest, frame());
        while (core.ProcessManager.ProcessExists() || board.IsMoving());
        if (core.TurnsManager.movesMade != 1 || drawnAtOnce < drawnAtRest * 5 / 4)
            throw Error(fmt::format("The bombs didn't go off: {} triangles at rest, then {}", drawnAtRest, drawnAtOnce));
        Content::Forget();
        World::Clear();
    }
    std::printf("busy cascade: slowest frame %.1f ms of CPU time (under 2); up to %d triangles\n", slowest, drawnAtOnce);
    return slowest < 2;
}
