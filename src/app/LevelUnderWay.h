#pragma once
class Player;
class PlayerLives;

// If the player closes the game during a level, a win isn't lost, and neither is the life if no move was made.
namespace LevelUnderWay {
void Begins(const PlayerLives& before, bool costsLife); // `before`: the lives before the level took one
void MoveMade();
void Ends();
// Call when the game is closed or hidden. If the level's goals are already reached, stores the win.
void SaveWinIfReached();

// The state of the life that a level took, if the game was closed during that level. `owed`: the life must be given back, because
// the player had made no move. `lost`: the player had made a move. `kept`: no life is missing.
enum class Life { kept, owed, lost };
Life TakeLast(const Player& player); // forgets the result: the next call returns `kept`
}
