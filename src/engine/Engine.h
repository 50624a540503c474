#pragma once

// One frame of the game, for the window's loop, for pictures and for tests alike.
namespace Engine {

void Start();                                   // the engine's kinds of components and the style sheet; once

// input → … → draw → … → end-of-frame waits; written down in Engine.cpp. Without `draws` nothing goes to the window.
void Frame(double realSeconds, bool draws = false);

// One turn of the open window's loop: what the player did, a frame, its picture. False when the player wants to leave.
bool Turn();

}
