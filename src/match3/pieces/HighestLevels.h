#pragma once
#include "match3/pieces/LayerRow.h"

// The highest level of each layer. Level files must not contain higher ones, and there is a picture for each level. Layers that
// aren't listed have no levels.
constexpr int HighestLevel(LayerKind kind) {
    using enum LayerKind;
    // clang-format off
    switch (kind) {
    case BLOCK: case GRANITE: case METAL_WEB: return 2;
    case COGWHEEL: case BLACK: return 3;
    case BOX: case LOCK: case GROUND_WITH_CHIP: return 4;
    case ICE: case GLASS: case STONE: case GROUND: case GROUND_WITH_GOLD: case FLOWER: case EXTRA_MOVES: return 5;
    default: return 0;
    }
    // clang-format on
}
constexpr int highestTurf = 3, highestWall = 3; // not counting walls that never break
