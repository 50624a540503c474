#pragma once

// One frame of the game, for the window's loop, for pictures and for tests alike.
namespace Engine {

void AddComponentTypes();                       // the engine's own kinds of components
void Frame(double realSeconds);                 // input → … → end-of-frame waits; written down in Engine.cpp

}
