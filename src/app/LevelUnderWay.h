#pragma once
class Player;
class PlayerLives;

// Handles a level during which the player closes the game.
namespace LevelUnderWay {
void Begins(const PlayerLives& before, bool costsLife);         // before: as they were before the level took one
void MoveMade();
void Ends();
void SaveWinIfReached();                                // stores the win if the goals are reached when the game is closed or hidden

// What became of the life if the last run ended during a level. It is owed if there had been no move.
enum class Life { kept, owed, lost };
Life TakeLast(const Player& player);                    // also forgets it: the next call returns `kept`
}
