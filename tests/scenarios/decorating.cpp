#include "player/state/PlayerDto.h"
#include "tests/helpers/Decorator.h"
#include "tests/helpers/Way.h"

static const Beginning somebodyNew{.level = RoomDecors::firstRoomMinLevel + 1};

// One player furnishes all three rooms. Another one begins the first room and doesn't finish it within its week.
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

// Returns the part of the player's state that ./run kill compares. It contains only what a room changes, because the town's
// stories change other parts on the way to the room.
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
