#pragma once

class Game;

// For developers: "play" leads straight into that room, whatever the player has reached. Throws when there is none of that number.
void BeginInRoom(Game& game, int roomId);
