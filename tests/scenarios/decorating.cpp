#include "player/state/PlayerDto.h"
#include "tests/Decorator.h"
#include "tests/Way.h"

// A finger furnishes all three rooms.
static const Way decorating({.begins = {.level = RoomDecors::firstRoomMinLevel + 1}, .ends = "86 steps, 3 rooms finished", .play = [](ScriptedPlayer& player) {
    player.ToMap();
    Decorator decorator(player);
    for (int id : RoomDecors::roomIds) decorator.FurnishRoom(id);
    return fmt::format("{} steps, {} rooms finished", decorator.steps, decorator.finished);
}, .playForKills = [](ScriptedPlayer& player) {
    player.ToMap();
    Decorator decorator(player);
    player.AllOrNothing("a room and its gift", [&] { decorator.EnterRoom(RoomDecors::firstRoomId); });
    decorator.WatchIntro();
    for (const char* step : {"the first step", "the second step"}) player.AllOrNothing(step, [&] { decorator.DoStep(); });
}, .look = [](ScriptedPlayer& player) {                 // on the way to the room the town tells stories, each a save of its own
    const PlayerDto state = player.game->playerProxy.Get().ToDto();
    PlayerDto kept;
    kept.items = state.items;
    kept.roomDecors = state.roomDecors;
    return JsonHelper::SerializeToString(kept);
}});
