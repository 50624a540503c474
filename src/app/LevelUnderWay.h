#pragma once

// Handles a level during which the player closes the game.
namespace LevelUnderWay {
void Begins(bool costsLife);
void Ends();
bool TakeLostHeart();                                   // true once, if the last run ended during a level that had cost a heart
void KeepWin();                                         // stores the win if the goals are reached when the game is closed or hidden
}
