#pragma once

// One frame of the game, for the window's loop, for pictures and for tests alike.
namespace Engine {

void Start();                                   // the engine's kinds of components and the style sheet; once
void Frame(double realSeconds);                 // input → … → end-of-frame waits; written down in Engine.cpp

}
