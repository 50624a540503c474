#pragma once
#include "player/state/Items.h"
#include "player/state/Towns.h"

// Numbers of this game's campaign and towns.

namespace ZqConstants {

inline constexpr int firstLevelNum = 1;
// Later passes through the campaign begin at this level, and so skip the first lessons.
inline constexpr int sagaLoop2ndStartFrom = 50;
inline constexpr int firstMaterialId = 1;
inline constexpr int lastMaterialId = 132;
inline constexpr int firstBuildingId = TownInfos::firstBuildingId;
inline constexpr int lastBuildingId = TownInfos::lastBuildingId;

ItemId MaterialItemId(int materialId);

}
