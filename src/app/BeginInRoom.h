#pragma once

class Game;

// For developers: the start screen's "play" then opens this room, whatever the player's progress is. Throws if no room has that
// number.
void BeginInRoom(Game& game, int roomId);
