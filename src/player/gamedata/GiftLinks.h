#pragma once
#include "foundation/Platform.h"
#include "player/rewards/Rewards.h"

// A player who comes through a particular link of a social network finds a chest in the town.

class Player;

struct GiftLink {
    std::string name;                                  // as the network's launch data names it
    std::vector<Reward> rewards;
    std::optional<int64_t> cooldownMillis;             // then the same link may give again; none: once only
    std::function<bool(const Platform&, const std::string& name)> condition;
};

namespace GiftLinks {

const std::vector<GiftLink>& Gifts();
const GiftLink& VkGift();                              // of the network vk, which says itself whom it gives one
const GiftLink* Check(const Platform& platform, const Player& player);         // the gift due now, or none
Prize RewardToPrize(const Reward& reward);                                     // unlimited lives count in minutes

// The popup with the gift's chest. `showChest(prizes, onOpened)` makes it and answers its task; `grant(gift)` runs the
// command that gives the rewards, as soon as the chest is opened.
template<class ShowChest>
auto OpenGiftPopupTask(const GiftLink& gift, ShowChest showChest, std::function<void(const GiftLink&)> grant,
                       std::function<void()> onOpenChest = {}) {
    std::vector<Prize> prizes;
    std::ranges::transform(gift.rewards, std::back_inserter(prizes), RewardToPrize);
    return showChest(prizes, [&gift, grant, onOpenChest] {
        grant(gift);
        if (onOpenChest) onOpenChest();
    });
}

}
