#pragma once
#include "ui/rewards/RewardItems.h"
#include "ui/screens/CommonPopup.h"
#include "ui/widgets/Btn.h"

class TextId0;

// What was won, in a row of slots. With a type the screen credits the rewards itself, when the player confirms; without one
// it only shows them.
class RewardListScreen : public CommonPopup {
public:
    Ref<RectTransform> rewardContainer;
    FIELDS_ON(CommonPopup, rewardContainer)

protected:
    void Fill(App& newApp, std::vector<Reward> newRewards, std::optional<StatRewardType> type, std::optional<int> tier);
    void BeforeFirstShow() override;
    void OnOkClicked();

private:
    App* app = nullptr;
    std::vector<Reward> rewards;
    std::optional<StatRewardType> applyRewardType;
    std::optional<int> applyRewardTier;
};

// With a button.
class SimpleRewardsScreen : public RewardListScreen {
public:
    static constexpr UseTemplate useTemplate{"SimpleRewardsScreen"};
    Ref<Btn> okBtn;
    float rewardScaleDuration = 0.3f, okBtnScaleDuration = 0.2f;    // seconds
    FIELDS_ON(RewardListScreen, okBtn, rewardScaleDuration, okBtnScaleDuration)
    SimpleRewardsScreen& Init(App& app, std::vector<Reward> rewards, std::optional<StatRewardType> applyRewardType, std::optional<int> applyRewardTier = {});

protected:
    void BeforeFirstShow() override;
};

// With a title; a tap anywhere goes on.
class EventStartRewardScreen : public RewardListScreen {
public:
    static constexpr UseTemplate useTemplate{"EventStartRewardScreen"};
    Ref<Btn> selfBtn;
    Ref<Label> titleTxt;
    FIELDS_ON(RewardListScreen, selfBtn, titleTxt)
    EventStartRewardScreen& Init(App& app, std::vector<Reward> rewards, std::optional<StatRewardType> applyRewardType, const TextId0& title,
                                 std::optional<int> applyRewardTier = {});
};
