#pragma once
#include "app/Game.h"
#include "commands/families/BoatRaceCommands.h"
#include "commands/families/EventLifecycle.h"
#include "foundation/EvtType.h"

// A boat race under way and a piggy bank, as the events file and the game server would send them.

constexpr int raceId = 12, piggyId = 2;

inline void BeginRaceAndPiggy(Game& game) {
    const DateTime now = ServerTime::GetUtcNow();
    auto& events = game.liveEvents.loaded.emplace();
    for (auto [id, type] : {std::pair(raceId, EvtType::boatRace), {piggyId, EvtType::piggy}}) {
        events.push_back({.id = id,
                          .tpe = type,
                          .name = EnumName(type),
                          .start = now,
                          .pass = now + TimeSpan::FromDays(3),
                          .end = now + TimeSpan::FromDays(4)});
        if (!game.playerProxy.Get().bundleEvents.Contains(id)) game.commandsOld.Execute(ActivateBundleEventCommand{events.back()});
    }
    if (!game.playerProxy.Get().bundleEvents.Get(raceId).boatRace.HaveSession())
        game.commands.ExecuteOrFail(BRCreateSessionCommand{raceId, "group", now, BoatRaceStartContext::manual});
}
