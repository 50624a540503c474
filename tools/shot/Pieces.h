#pragma once
#include "engine/draw/Texture.h"

// All pieces and bonuses three times: in colour, in grey, and as seen by people without green cones.
Pixels DrawPieces();
