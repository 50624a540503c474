#include "player/gamedata/GiftLinks.h"
#include "foundation/time/ServerTime.h"
#include "player/state/Player.h"

static bool CameThroughFsLink(const Platform& platform, const std::string& name) {
    return platform.isFs && platform.UserData && platform.UserData->fs && platform.UserData->fs->gift == name;
}

const std::vector<GiftLink>& GiftLinks::Gifts() {
    static const std::vector<GiftLink> gifts = {
        {"social_net_3mon", {ItemReward(ItemId::bomb, 1), UnlimitedLivesReward(1800)}, 86'400'000, CameThroughFsLink},
    };
    return gifts;
}
const GiftLink& GiftLinks::VkGift() {
    static const GiftLink gift = {"vk",
                                  {ItemReward(ItemId::rocket, 3), ItemReward(ItemId::rainbow, 3), ItemReward(ItemId::bomb, 3),
                                   ItemReward(ItemId::pick, 1), UnlimitedLivesReward(7200)},
                                  {},
                                  {}};
    return gift;
}

const GiftLink* GiftLinks::Check(const Platform& platform, const Player& player) {
    const PlayerGiftLink& last = player.giftLink;
    for (const GiftLink& gift : Gifts()) {
        if (!gift.condition(platform, gift.name)) continue;
        if (gift.name != last.received1) return &gift;
        if (gift.cooldownMillis &&
            (!last.received1TimeMillis || *last.received1TimeMillis + *gift.cooldownMillis < ServerTime::GetTimeUnixMillis())) {
            return &gift;
        }
    }
    return nullptr;
}

Prize GiftLinks::RewardToPrize(const Reward& reward) {
    int count = reward.type == RewardType::Item ? reward.amount : reward.type == RewardType::UnlimitedLives ? reward.amount / 60 : 1;
    return Prize::FromItemMeta(ItemMetas::Get(reward.GetItemId()), count);
}
