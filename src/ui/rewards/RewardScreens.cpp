#include "ui/rewards/RewardScreens.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Bonuses.h"
#include "ui/App.h"
#include "ui/nls/LocalizedText.h"
#include "ui/sound/Sounds.h"

void RewardListScreen::Fill(App& newApp, std::vector<Reward> newRewards, std::optional<StatRewardType> type, std::optional<int> tier) {
    app = &newApp;
    rewards = std::move(newRewards);
    applyRewardType = type;
    applyRewardTier = tier;
    SimpleRewardItem::Fill(*rewardContainer, newApp, rewards);
}
void RewardListScreen::BeforeFirstShow() {
    CommonPopup::BeforeFirstShow();
    Sounds::PlayChestOpen();
}
void RewardListScreen::OnOkClicked() {
    if (IsFinishingOrFinished()) return;
    if (applyRewardType) app->commands->ExecuteOrFail(TransferRewardsCommand(rewards, *applyRewardType, applyRewardTier));
    HideAndClose();
}

SimpleRewardsScreen& SimpleRewardsScreen::Init(App& newApp, std::vector<Reward> newRewards, std::optional<StatRewardType> type, std::optional<int> tier) {
    okBtn->onClick.Add(this, [this] { OnOkClicked(); });
    okBtn->transform->SetLocalScale(0);
    Fill(newApp, std::move(newRewards), type, tier);
    rewardContainer->SetLocalScale(0);
    Initialized();
    return *this;
}
void SimpleRewardsScreen::BeforeFirstShow() {
    RewardListScreen::BeforeFirstShow();
    Tweens::Scale(rewardContainer.get(), 1, rewardScaleDuration).SetEase(Ease::OutBack).OnComplete([this] {
        Tweens::Scale(okBtn->transform, 1, okBtnScaleDuration);
    });
}

EventStartRewardScreen& EventStartRewardScreen::Init(App& newApp, std::vector<Reward> newRewards, std::optional<StatRewardType> type, const TextId0& title,
                                                     std::optional<int> tier) {
    selfBtn->onClick.Add(this, [this] { OnOkClicked(); });
    LocalizedText::Of(*titleTxt).Initialize(title);
    Fill(newApp, std::move(newRewards), type, tier);
    Initialized();
    return *this;
}
