#pragma once
#include "player/gamedata/GameData.h"

// Which boosters are open, what they cost, and what more moves cost.

class Player;

namespace BoosterHelper {
bool IsBoosterUnlocked(const GameDataModel& model, const Player& player, BoosterId boosterId);
OrderedMap<std::string, int> GetBoostersPrice(const GameDataModel& model, const std::vector<BoosterId>& boosters);
bool IsBooster(std::string_view itemId);
std::string MaybeGetBoosterAlternativeIconPath(ItemId itemId);         // the picture that the board uses
}

namespace PriceHelper {
// What more moves cost after so many purchases in one level. Behind the last attempt of the table the dearest row goes on.
const RebuyMovesMeta& GetBuyExtraTurnsRebuyMoves(const GameDataModel& model, int continuedTimes);
}
