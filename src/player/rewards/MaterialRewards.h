#pragma once
#include "player/gamedata/GameData.h"

// The building materials that won levels give, and that the restoration of the town's buildings costs.

class Player;
class PlayerBuildings;
struct PlayerBuilding;

namespace MaterialRewards {

// Chooses the materials that a won level gives. Those that the town's next restoration step needs are more likely. `buildingId`
// is the building that the level was played from. Each entry of the result is one unit; a material may appear several times.
std::vector<ItemId> Draw(const BuildingsTable& table, const PlayerBuildings& buildings, int townId, int buildingId);

// NextStep returns the cost of the next step in restoring the town's broken building. Missing returns those of its materials that
// the player still lacks. Both return nothing when all buildings are restored.
std::vector<ItemAndCount> NextStep(const BuildingsTable& table, const Player& player, int townId);
std::vector<ItemId> Missing(const BuildingsTable& table, const Player& player, int townId);

// The cost of a building's next restoration step, or of its last one when all are paid.
const std::vector<ItemAndCount>& CurrentStep(const BuildingMeta& meta, const PlayerBuilding& building);

}
