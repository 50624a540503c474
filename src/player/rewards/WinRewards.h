#pragma once
#include "foundation/GameEnums.h"
#include "player/gamedata/LiveEvents.h"

// The rewards for winning a level, apart from the scores of live events.

class Player;
class GameDataModel;

// The data of a won game from which its rewards are calculated.
struct WonGame {
    int coins = 0; // from the fireworks at the end of the level
    Match3GameResult result{};
    LevelHardnessType hardness{};
    int turnsLeft = 0;
    std::optional<int> buildingId; // the building from which the level was played; none: the win gives no materials
};

// A booster or trick that a campaign level introduces.
struct NewItem {
    int levelNum = 0;
    ItemId itemId{};
    BoosterId boosterId{}; // the booster that the next level's popup introduces; LINE means none
    static constexpr int count = 3;
};

namespace WinRewards {

// Returns coins, materials, then coupons for the player's room. Each call chooses the materials at random again.
std::vector<Reward> Draw(const GameDataModel& tables, const LiveEvents& events, const Player& player, const WonGame& game, DateTime now);

// Returns more coupons for hard levels and for unused moves, and none for lessons.
int GetDecorCouponsOnLevelWin(const WonGame& game);

const NewItem* NewItemOf(int levelNum); // null if the level introduces nothing

}
