#include "social/FacebookLoginRewardPopup.h"

FacebookLoginRewardPopup& FacebookLoginRewardPopup::Init(const Reward& reward) {
    for (auto& button : {closeBtn, blackVeil, okBtn}) button->onClick.Add(this, [this] { HideAndClose(); });
    rewardIcon->sprite = ResourcesHelper::LoadSprite(ItemMetas::Get(reward.GetItemId()).iconPath);
    rewardCountTxt->SetText(std::to_string(reward.amount));
    Initialized();
    return *this;
}
