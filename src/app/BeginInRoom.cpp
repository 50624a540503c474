#include "app/BeginInRoom.h"
#include "app/Game.h"
#include "app/States.h"

void BeginInRoom(Game& game, int roomId) {
    const auto room = RoomDecors::addressById.find(roomId);
    if (room == RoomDecors::addressById.end()) throw ArgumentError(fmt::format("There is no room {}", roomId));
    game.ownStart = [&game, scene = room->second] { game.fsm.Go<ToRoomDecorState>(game, scene); };
}
