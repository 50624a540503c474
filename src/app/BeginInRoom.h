#pragma once

class Game;

// For developers: makes "play" on the start screen open this room, whatever the player's progress is. Throws if no room has that
// number.
void BeginInRoom(Game& game, int roomId);
