#include "bench/app/GemFever.h"
#include <cstdio>
#include "bench/OwnWork.h"
#include "commands/families/EventLifecycle.h"
#include "foundation/EvtType.h"
#include "foundation/GameSettings.h"
#include "offers/StepPopups.h"
#include "tests/helpers/FreshDataFolder.h"
#include "tests/helpers/ScriptedPlayer.h"

bool ShowGemFever() {
    const SilentWindow window;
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
        const BundleEventMeta fever{
            .id = 1, .tpe = EvtType::gemFever, .start = now, .pass = now + TimeSpan::FromDays(2), .end = now + TimeSpan::FromDays(2)};
        game.liveEvents.loaded = {fever};
        game.commandsOld.Execute(ActivateBundleEventCommand{fever});
        hand.Wait("the event's button", [] { return World::FindFirst<StepOfferBtn>(); });
        for (int frame = 0; frame < 120; ++frame) SilentWindow::Frame();
        // A finger's tap: the popup is created in the frame that handles the tap, and first drawn in the next one.
        const Vec2 button = Hand::PlaceOf(*World::FindFirst<StepOfferBtn>()->rootClickable);
        for (int frame = 0; frame < 60; ++frame) {
            if (frame == 0) Pointer::Down(button);
            if (frame == 1) Pointer::Up(button);
            slowest = std::max(slowest, SilentWindow::Frame());
        }
        const size_t cards = World::FindAll<StepTab>().size();
        if (cards != GemFeverGemRiverRewards::Steps(EvtType::gemFever).size()) throw Error(fmt::format("There are {} cards", cards));
        Content::Forget();
        World::Clear();
    }
    GameSettings::Set(before);
    std::printf("gem fever opens: slowest frame %.1f ms of CPU time (under 8)\n", slowest);
    return slowest < 8;
}
