#pragma once
#include "engine/draw/Texture.h"

// All pieces and bonuses three times: in colour, in grey, and as somebody without green cones sees them.
Pixels DrawPieces();
