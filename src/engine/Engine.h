#pragma once
#include <chrono>
#include <functional>

// One frame of the game, for the window's loop, for pictures and for tests alike.
namespace Engine {

void Start();                                   // the engine's kinds of components and the style sheet; once

// input → … → draw → … → end-of-frame waits; written down in Engine.cpp. Without `draws` nothing goes to the window.
void Frame(double realSeconds, bool draws = false);

// One turn of the open window's loop: what the player did, a frame, its picture. False when the player wants to leave.
bool Turn();

// For as long as `isQuiet` says so, and nobody touches anything, every second frame is left out: that spares batteries.
void RestWhile(std::function<bool()> isQuiet);

// Turns until `turn` answers false, then the end. In a browser it returns at once: the page calls each turn, so whatever they
// need must outlive main().
int Run(std::function<bool()> turn, std::function<int()> end);

// For Engine.cpp: waits, but never in a browser, which has a pace of its own and lets hidden pages rest.
void HoldBack(std::chrono::steady_clock::time_point until);

}
