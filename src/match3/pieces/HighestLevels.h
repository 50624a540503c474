#pragma once
#include "match3/pieces/LayerRow.h"

// The highest levels that level files may contain. There is a picture for each level.
inline int HighestLevel(LayerKind kind) { return RowOf(kind).levels; } // 0 if the layer has no levels
constexpr int highestTurf = 3, highestWall = 3;                        // not counting walls that never break
