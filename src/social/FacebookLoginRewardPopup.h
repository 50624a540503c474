#pragma once
#include "player/rewards/Rewards.h"
#include "social/ProfileParts.h"

// What came with the first login to a network. It is the player's already.
class FacebookLoginRewardPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"FacebookLoginRewardPopup"};
    Ref<Btn> closeBtn, okBtn;
    Ref<Image> rewardIcon;
    Ref<Label> rewardCountTxt;
    FIELDS_ON(CommonPopup, closeBtn, okBtn, rewardIcon, rewardCountTxt)
    FacebookLoginRewardPopup& Init(const Reward& reward);
};
