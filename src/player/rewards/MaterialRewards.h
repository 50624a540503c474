#pragma once
#include "player/gamedata/GameData.h"

// Which building materials a won level gives. The draw leans towards what the town's building site needs next.

class Player;
class PlayerBuildings;
struct PlayerBuilding;

namespace MaterialRewards {

// `buildingId`: where the level was played from. One entry is one unit; a material may come twice.
std::vector<ItemId> Draw(const BuildingsTable& table, const PlayerBuildings& buildings, int townId, int buildingId);

// What the next step of the town's broken house costs, and what of it the player still lacks. Nothing when all houses are whole.
std::vector<ItemAndCount> NextStep(const BuildingsTable& table, const Player& player, int townId);
std::vector<ItemId> Missing(const BuildingsTable& table, const Player& player, int townId);

// What the next restoration step of a building costs; the last step, once all are paid.
const std::vector<ItemAndCount>& CurrentStep(const BuildingMeta& meta, const PlayerBuilding& building);

}
