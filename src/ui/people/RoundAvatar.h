#pragma once
#include "engine/draw/Texture.h"

// Turns a photograph into a round badge with a white rim, like the built-in faces. Only the square in its middle is used.
Pixels RoundAvatar(const Pixels& photograph);
