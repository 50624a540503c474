#pragma once
class Player;

// Handles a level during which the player closes the game.
namespace LevelUnderWay {
void Begins(const Player& player, bool hasCostLife);
void MoveMade();
void Ends();
void SaveWinIfReached();                                // stores the win if the goals are reached when the game is closed or hidden

// What became of the life if the last run ended during a level. It is owed if there had been no move.
enum class Life { kept, owed, lost };
Life TakeLast(const Player& player);                    // also forgets it: the next call returns `kept`
}
