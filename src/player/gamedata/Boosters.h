#pragma once
#include "player/gamedata/GameData.h"

// Functions for unlocked boosters, and for the prices of boosters and extra moves.

class Player;

namespace BoosterHelper {
bool IsBoosterUnlocked(const GameDataModel& model, const Player& player, BoosterId boosterId);
OrderedMap<std::string, int> GetBoostersPrice(const GameDataModel& model, const std::vector<BoosterId>& boosters);
bool IsBooster(std::string_view itemId);
std::string MaybeGetBoosterAlternativeIconPath(ItemId itemId);         // the icon used on the board
}

namespace PriceHelper {
// Returns the price of extra moves after `continuedTimes` purchases in one level. For purchases that have no row in the table, the
// most expensive row applies.
const RebuyMovesMeta& GetBuyExtraTurnsRebuyMoves(const GameDataModel& model, int continuedTimes);
}
