#pragma once
#include "engine/draw/Texture.h"

// A square photograph as a face in a badge, like the built-in ones: cut round, with the same white rim.
Pixels RoundFace(const Pixels& photograph);
