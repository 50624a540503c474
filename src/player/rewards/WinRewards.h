#pragma once
#include "foundation/GameEnums.h"
#include "player/gamedata/LiveEvents.h"

// What a won level gives, beside the scores of live events.

class Player;
class GameDataModel;

// What the rules ask of the game that was won.
struct WonGame {
    int coins = 0;                                     // of its fireworks
    Match3GameResult result{};
    LevelHardnessType hardness{};
    int turnsLeft = 0;
    std::optional<int> buildingId;                     // where it was played from; none gives no materials
};

// A booster or trick that a campaign level introduces.
struct NewItem {
    int levelNum = 0;
    ItemId itemId{};
    BoosterId boosterId{};                             // whose introduction waits in the next level's popup; LINE: none
    static constexpr int count = 3;
};

namespace WinRewards {

// Coins, materials, then coupons for the player's room. Materials are drawn anew each time.
std::vector<Reward> Draw(const GameDataModel& tables, const LiveEvents& events, const Player& player, const WonGame& game, DateTime now);

// More for hard levels and saved moves, none for lessons.
int GetDecorCouponsOnLevelWin(const WonGame& game);

const NewItem* NewItemOf(int levelNum);                // null: that level has none

}
