#include "player/state/PlayerDto.h"
#include "tests/Decorator.h"
#include "tests/Way.h"

static const Beginning somebodyNew{.level = RoomDecors::firstRoomMinLevel + 1};

// A finger furnishes all three rooms. Another player forgets the first one.
static std::string Play(ScriptedPlayer& player) {
    player.ToMap();
    Decorator decorator(player);
    for (int id : RoomDecors::roomIds) decorator.FurnishRoom(id);

    BeginAnew(player, somebodyNew);
    player.ToMap();
    Decorator forgetful(player);
    forgetful.LetRoomRunOut();
    return fmt::format("{} steps by hand, {} rooms finished, {} run out", decorator.steps, decorator.finished, forgetful.runOut);
}

static void FurnishForKills(ScriptedPlayer& player) {
    player.ToMap();
    Decorator(player).FurnishRoom(RoomDecors::firstRoomId);
}

// The state to compare has only what a room changes: on the way there the town tells stories, each of which is a save of its own.
static std::string Look(ScriptedPlayer& player) {
    const PlayerDto state = player.game->playerProxy.Get().ToDto();
    PlayerDto kept;
    kept.items = state.items;
    kept.roomDecors = state.roomDecors;
    return JsonHelper::SerializeToString(kept);
}

static const Way decorating({.begins = somebodyNew,
                             .ends = "86 steps by hand, 3 rooms finished, 1 run out",
                             .play = Play,
                             .playForKills = FurnishForKills,
                             .look = Look});
