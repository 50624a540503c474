#pragma once
#include "engine/json/OrderedMap.h"
#include "player/state/Items.h"

// Everything that the game gives to the player, or takes from them if the count is negative: items, lives, and periods in which
// either of them is unlimited.

class Player;

enum class RewardType { Item = 1, Life, UnlimitedLives, UnlimitedItems };
ENUM_NAMES(RewardType, Item, Life, UnlimitedLives, UnlimitedItems)

// The source of granted rewards; the names are those used in analytics.
// clang-format off
enum class StatRewardType {
    dailyBonus, playerReturn, serverReward, inAppPurchase, braceletReward, appUpdateReward, goal, levelOfTheDay,
    firstTryReward1, firstTryReward2, firstTryReward3, tutorReward, facebookLogin, giftLink, levelWin, wheelOfFortune,
    wheelOfFortuneBox, RoomDecorFinish, SegmentOfferPopup, SegmentOfferPopupSoldOut, duvadeOffer, restoreBuilding,
    buyExtraTurns, startMatch3, gemFeverReward, gemRiverReward, hourCompetition, boatRace
};
ENUM_NAMES(StatRewardType,
    dailyBonus, playerReturn, serverReward, inAppPurchase, braceletReward, appUpdateReward, goal, levelOfTheDay,
    firstTryReward1, firstTryReward2, firstTryReward3, tutorReward, facebookLogin, giftLink, levelWin, wheelOfFortune,
    wheelOfFortuneBox, RoomDecorFinish, SegmentOfferPopup, SegmentOfferPopupSoldOut, duvadeOffer, restoreBuilding,
    buyExtraTurns, startMatch3, gemFeverReward, gemRiverReward, hourCompetition, boatRace)
// clang-format on

// Reports rewards to analytics.
class RewardReports {
public:
    virtual ~RewardReports() = default;
    virtual void OnCoinsEarned(int count) = 0;
    virtual void OnCoinsSpent(int count) = 0;
    virtual void OnReward(const OrderedMap<std::string, int>& items, StatRewardType source, std::optional<int> tier) = 0;
};

struct Reward {
    RewardType type{};
    ItemId itemId{}; // `live` or `unlimitedLives` for the rewards of those types
    int amount = 0;  // a count, or seconds

    ItemId GetItemId() const { return itemId; }
    bool IsCoins() const { return type == RewardType::Item && itemId == ItemId::coin; }
    std::string GetShortNlsString() const; // the amount as shown beside the icon
    std::string StatisticsKey() const;
    int StatisticsValue() const { return amount; }
    std::string ToString() const; // "ItemReward coin:50"
    void Apply(Player& player, RewardReports& reports) const;
    friend bool operator==(const Reward&, const Reward&) = default;
};

// For the item `live`, the reward is `count` lives; for `unlimitedLives`, it is `count` seconds of unlimited lives.
struct ItemReward : Reward {
    ItemReward(ItemId itemId, int count);
    static Reward Coins(int count) { return ItemReward(ItemId::coin, count); }
};
struct LifeReward : Reward {
    explicit LifeReward(int count) : Reward{RewardType::Life, ItemId::live, count} {}
};
struct UnlimitedItemsReward : Reward {
    UnlimitedItemsReward(ItemId itemId, int seconds) : Reward{RewardType::UnlimitedItems, itemId, seconds} {}
};
struct UnlimitedLivesReward : Reward {
    explicit UnlimitedLivesReward(int seconds) : Reward{RewardType::UnlimitedLives, ItemId::unlimitedLives, seconds} {}
};

// A reward (OldReward) and a price (Price) in the form that the game's tables use.
struct OldReward {
    RewardType Type{};
    std::string Id;
    int Count = 0;
    std::string ToString() const; // "Item, id: coin, count: 50"
    friend bool operator==(const OldReward&, const OldReward&) = default;
};

struct Price {
    std::string ItemId;
    int Count = 0;
    static Price OfCoins(int count) { return {"coin", count}; }
    friend bool operator==(const Price&, const Price&) = default;
};

namespace CommonUtils {
Price GetPrice(std::string_view text); // "coin=50"
}

// What a chest shows for one prize.
struct Prize {
    int count = 0;
    ItemId itemId{};
    std::string iconPath;
    std::string textId;
    static Prize FromItemMeta(const ItemMeta& meta, int count) { return {count, meta.itemId, meta.iconPath, ""}; }
    Reward ToReward() const { return ItemReward(itemId, count); }
};

namespace RewardHelper {
// Grant all rewards and, if `source` is given, report them once. ApplyRewardsOld grants nothing if one of them is invalid.
void ApplyRewards(Player& player, RewardReports& reports, const std::vector<Reward>& rewards, std::optional<StatRewardType> source,
                  std::optional<int> tier = std::nullopt);
void ApplyRewardsOld(Player& player, RewardReports& reports, const std::vector<OldReward>& rewards, std::optional<StatRewardType> source,
                     std::optional<int> tier = std::nullopt);
}
