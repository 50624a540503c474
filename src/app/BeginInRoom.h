#pragma once

class Game;

// For developers: "play" opens that room, however far the player has come. Throws if there is no room with that number.
void BeginInRoom(Game& game, int roomId);
