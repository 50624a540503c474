#pragma once
#include "player/gamedata/GameData.h"

// The building materials that a won level gives. The draw favours those that the town's next restoration step needs.

class Player;
class PlayerBuildings;
struct PlayerBuilding;

namespace MaterialRewards {

// `buildingId` is the building that the level was played from. Each entry is one unit; a material may appear several times.
std::vector<ItemId> Draw(const BuildingsTable& table, const PlayerBuildings& buildings, int townId, int buildingId);

// NextStep returns the cost of the next step in restoring the town's broken building. Missing returns those of its materials that
// the player still lacks. Both return nothing when all buildings are restored.
std::vector<ItemAndCount> NextStep(const BuildingsTable& table, const Player& player, int townId);
std::vector<ItemId> Missing(const BuildingsTable& table, const Player& player, int townId);

// The cost of a building's next restoration step, or of its last one when all are paid.
const std::vector<ItemAndCount>& CurrentStep(const BuildingMeta& meta, const PlayerBuilding& building);

}
