#include "player/state/Towns.h"
#include "engine/Errors.h"

namespace TownInfos {

static constexpr TownInfo townsById[] = {
    {firstTownId, firstBuildingId, 26, 0},
    {secondTownId, 27, lastBuildingId, secondTownUnlockBuildingId},
};

std::span<const TownInfo> All() { return townsById; }

const TownInfo& GetTownByBuildingIdOrFail(int buildingId) {
    for (const TownInfo& town : townsById)
        if (town.CanContainBuilding(buildingId)) return town;
    throw InvalidOperationError(fmt::format("Town not found by buildingId: {}", buildingId));
}

const TownInfo& GetOrFail(int townId) {
    for (const TownInfo& town : townsById)
        if (town.id == townId) return town;
    throw OutOfRangeError(fmt::format("Key {} not found in TownInfos.townsById", townId));
}

}
