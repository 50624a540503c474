#pragma once

class Game;

// For developers: the start screen's "play" opens this room, however far the player has come. Throws if no room has that number.
void BeginInRoom(Game& game, int roomId);
