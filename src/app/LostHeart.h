#pragma once

// A level that somebody closes the game in has cost a heart. The next start tells it.
namespace LostHeart {
void OnLevelBegins(bool costsLife);
void OnLevelEnds();
bool TakeNews();                                        // once: the last run ended in the midst of one
void KeepWin();                                         // closed or put aside: a level whose goals are reached is won all the same
}
