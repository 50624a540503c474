#pragma once
#include "player/rewards/Rewards.h"
#include "social/ProfileParts.h"

// Shows the reward for the first login to a social network, which the player has already received.
class FacebookLoginRewardPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"FacebookLoginRewardPopup"};
    Ref<Btn> closeBtn, okBtn;
    Ref<Image> rewardIcon;
    Ref<Label> rewardCountTxt;
    FIELDS_ON(CommonPopup, closeBtn, okBtn, rewardIcon, rewardCountTxt)
    FacebookLoginRewardPopup& Init(const Reward& reward);
};
