#pragma once
#include "foundation/Platform.h"
#include "player/rewards/Rewards.h"

// A player who opens the game through certain links in a social network finds a gift chest in the town.

class Player;

struct GiftLink {
    std::string name; // the link's name in the network's launch data
    std::vector<Reward> rewards;
    std::optional<int64_t> cooldownMillis; // after this time the same link gives its gift again; none: only once
    std::function<bool(const Platform&, const std::string& name)> condition;
};

namespace GiftLinks {

const std::vector<GiftLink>& Gifts();
const GiftLink& VkGift(); // the gift for players from the network vk; vk itself decides who receives it
const GiftLink* Check(const Platform& platform, const Player& player); // the gift to give now, or null
Prize RewardToPrize(const Reward& reward);                             // unlimited lives are counted in minutes

// Opens the popup with the gift's chest. `showChest(prizes, onOpened)` creates it and returns its task; `grant(gift)` runs the
// command that grants the rewards, as soon as the chest is opened.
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
