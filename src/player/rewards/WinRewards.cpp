#include "player/rewards/WinRewards.h"
#include "foundation/EvtType.h"
#include "foundation/Requirements.h"
#include "player/rewards/MaterialRewards.h"
#include "player/state/Lists.h"
#include "player/state/Player.h"

int WinRewards::GetDecorCouponsOnLevelWin(const WonGame& game) {
    Requirements::TrueOrFail(game.result == Match3GameResult::PlayerWin,
                             [&] { return fmt::format("Invalid result state: {}", EnumName(game.result)); });
    return game.hardness == LevelHardnessType::TUTOR ? 0 : game.turnsLeft + 20 * static_cast<int>(game.hardness) + 50;
}

std::vector<Reward> WinRewards::Draw(const GameDataModel& tables, const LiveEvents& events, const Player& player, const WonGame& game,
                                     DateTime now) {
    std::vector<Reward> rewards = {ItemReward::Coins(game.coins)};
    if (game.buildingId)
        for (ItemId material : MaterialRewards::Draw(tables.buildings, player.buildings, player.ActiveTownId(), *game.buildingId))
            rewards.push_back(ItemReward(material, 1));
    int coupons = player.roomDecors.HasAnyActiveRoom() ? GetDecorCouponsOnLevelWin(game) : 0;
    if (coupons > 0) {
        bool happyTimes = events.GetFirstActive(EvtType::happyTimes, player, now);
        rewards.push_back(ItemReward(ItemId::decorCoupon, happyTimes ? 2 * coupons : coupons));
    }
    return rewards;
}

const NewItem* WinRewards::NewItemOf(int levelNum) {
    static const std::vector<NewItem> all = {{3, ItemId::bomb, BoosterId::BOMB},         {5, ItemId::rocket, BoosterId::ROCKET},
                                             {7, ItemId::rainbow, BoosterId::LIGHTNING}, {23, ItemId::pick, BoosterId::LINE},
                                             {31, ItemId::hammer, BoosterId::LINE},      {38, ItemId::hand, BoosterId::LINE}};
    return FindBy(all, &NewItem::levelNum, levelNum);
}
