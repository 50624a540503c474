#pragma once
#include <span>

// The two towns and their buildings. Building ids continue from one town to the next.
struct TownInfo {
    int id;
    int firstBuildingId;
    int lastBuildingId;
    int availableAfterBuildingId;

    constexpr bool CanContainBuilding(int buildingId) const { return firstBuildingId <= buildingId && buildingId <= lastBuildingId; }
};

namespace TownInfos {

inline constexpr int firstBuildingId = 0;
inline constexpr int lastBuildingId = 43;
inline constexpr int secondTownUnlockBuildingId = 6;
inline constexpr int firstTownId = 1;
inline constexpr int secondTownId = 2;
inline constexpr int lastTownId = 2;

std::span<const TownInfo> All();
const TownInfo& GetTownByBuildingIdOrFail(int buildingId);
const TownInfo& GetOrFail(int townId);

}
