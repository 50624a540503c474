#pragma once
#include "player/gamedata/GameData.h"

// Functions for unlocked boosters, and for the prices of boosters and extra moves.

class Player;

namespace BoosterHelper {
bool IsBoosterUnlocked(const GameDataModel& model, const Player& player, BoosterId boosterId);
OrderedMap<std::string, int> GetBoostersPrice(const GameDataModel& model, const std::vector<BoosterId>& boosters);
bool IsBooster(std::string_view itemId);
// Returns the picture on the board for a booster that has its own picture there, otherwise the item's usual icon.
std::string MaybeGetBoosterAlternativeIconPath(ItemId itemId);
}

namespace PriceHelper {
// Returns the price of extra moves after `continuedTimes` purchases in one level. For purchases that have no row in the table, the
// most expensive row applies.
const RebuyMovesMeta& GetBuyExtraTurnsRebuyMoves(const GameDataModel& model, int continuedTimes);
}
