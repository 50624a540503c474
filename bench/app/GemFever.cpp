#include "bench/app/GemFever.h"
#include <cstdio>
#include <ctime>
#include "commands/families/EventLifecycle.h"
#include "engine/draw/Window.h"
#include "events/offers/StepPopups.h"
#include "foundation/EvtType.h"
#include "foundation/GameSettings.h"
#include "tests/FreshDataFolder.h"
#include "tests/ScriptedPlayer.h"

static double WorkedMilliseconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) * 1e-6;
}

bool ShowGemFever() {
    setenv("GALLIUM_NOOP", "1", 1);
    Window::Open({"bench"});
    const FreshDataFolder data;
    const GameSettings before = GameSettings::Get();
    GameSettings::UseStore("scripted");
    double slowest = 0;
    {
        Game game;
        game.Start();
        ScriptedPlayer hand(game);
        hand.WinFirstLevels(1);
        hand.Rest();
        const DateTime now = ServerTime::GetUtcNow();
        const BundleEventMeta fever{.id = 1, .tpe = EvtType::gemFever, .start = now, .pass = now + TimeSpan::FromDays(2), .end = now + TimeSpan::FromDays(2)};
        game.liveEvents.loaded = {fever};
        game.commandsOld.Execute(ActivateBundleEventCommand{fever});
        hand.Wait("the event's button", [] { return World::FindFirst<StepOfferBtn>(); });
        for (int frame = 0; frame < 120; ++frame) Engine::Frame(1.0 / 60, true), Window::Present();
        for (int frame = 0; frame < 60; ++frame) {
            const double start = WorkedMilliseconds();
            if (frame == 0) World::FindFirst<StepOfferBtn>()->rootClickable->Press();
            Engine::Frame(1.0 / 60, true);
            slowest = std::max(slowest, WorkedMilliseconds() - start);
            Window::Present();
        }
        const size_t cards = World::FindAll<StepTab>().size();
        if (cards != GemFeverGemRiverRewards::Steps(EvtType::gemFever).size()) throw Error(fmt::format("There are {} cards", cards));
        Content::Forget();
        World::Clear();
    }
    GameSettings::Set(before);
    Window::Close();
    std::printf("gem fever opens: %.1f ms in its slowest frame (under 8)\n", slowest);
    return slowest < 8;
}
