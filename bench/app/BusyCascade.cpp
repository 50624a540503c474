#include "bench/app/BusyCascade.h"
#include <algorithm>
#include <chrono>
#include <cstdio>
#include "engine/Content.h"
#include "engine/Engine.h"
#include "engine/Errors.h"
#include "engine/scene/World.h"
#include "match3/board/LevelText.h"
#include "match3/screens/BoardView.h"

static constexpr const char* level = R"(moves 20
colours R G B Y O E
goal COLOR R 400

board
? ? ? ? ? ? ? ? ? ? ? ?
? ? ? ? ? ? ? ? ? ? ? ?
? ? ? ? ? ? ? ? ? ? ? ?
? ? ? ? ? ? ? ? ? ? ? ?
? ? ? ? ? BIG_BOMB BIG_BOMB ? ? ? ? ?
? ? ? ? ? ? ? ? ? ? ? ?
? ? ? ? ? ? ? ? ? ? ? ?
? ? ? ? ? ? ? ? ? ? ? ?
? ? ? ? ? ? ? ? ? ? ? ?
)";

bool ShowBusyCascade() {
    auto scene = Content::LoadScene("Match3Scene");
    while (!scene.IsDone()) Engine::Frame(1.0 / 60);
    auto* view = World::FindFirst<BoardView>();
    double slowest = 0;
    int grown = 0;
    {
        GameCore core({.views = view}, StartLevel(std::make_shared<LevelStructure>(LevelText::Parse(level, "busy").record), 0, Match3GameReason::Common, {}, 7));
        view->Open(core);
        core.StartGame();
        view->InvokeRepeating(0.03f, 0.03f, [&core] { core.FixedUpdate(); });
        for (int i = 0; i < 60; ++i) Engine::Frame(1.0 / 60, true);
        const int made = view->Effects().Made();
        core.InputManager.OnSwap({5, 4}, {6, 4}, Point::NaN());
        for (int frame = 0; frame < 600 && (frame < 30 || core.ProcessManager.ProcessExists() || view->IsMoving()); ++frame) {
            const auto start = std::chrono::steady_clock::now();
            Engine::Frame(1.0 / 60, true);
            slowest = std::max(slowest, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
        }
        if (core.TurnsManager.movesMade != 1) throw Error("The bombs were not swapped");
        grown = view->Effects().Made() - made;
        view->StopAll();
        view->Close();
    }
    World::DestroyScene();
    Engine::Frame(0);
    std::printf("busy cascade: %.1f ms a frame of our own (under 4); %d effects made meanwhile\n", slowest, grown);
    return slowest < 4;
}
