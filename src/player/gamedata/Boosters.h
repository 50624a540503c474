#pragma once
#include "player/gamedata/GameData.h"

// Which boosters are unlocked, what they cost, and what extra moves cost.

class Player;

namespace BoosterHelper {
bool IsBoosterUnlocked(const GameDataModel& model, const Player& player, BoosterId boosterId);
OrderedMap<std::string, int> GetBoostersPrice(const GameDataModel& model, const std::vector<BoosterId>& boosters);
bool IsBooster(std::string_view itemId);
std::string MaybeGetBoosterAlternativeIconPath(ItemId itemId);         // the picture that the board uses
}

namespace PriceHelper {
// The price of extra moves after `continuedTimes` purchases in one level. Beyond the table's last attempt, the most expensive row
// applies.
const RebuyMovesMeta& GetBuyExtraTurnsRebuyMoves(const GameDataModel& model, int continuedTimes);
}
