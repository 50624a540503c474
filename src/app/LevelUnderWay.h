#pragma once

// What becomes of a level that somebody closes the game in.
namespace LevelUnderWay {
void Begins(bool costsLife);
void Ends();
bool TakeLostHeart();                                   // once: the last run ended in the midst of one, and that has cost a heart
void KeepWin();                                         // closed or put aside: when its goals are reached it is won all the same
}
