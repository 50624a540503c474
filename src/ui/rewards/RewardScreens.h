#pragma once
#include "ui/rewards/PresentScreen.h"
#include "ui/rewards/RewardItems.h"
#include "ui/widgets/Btn.h"

class TextId0;

// What was won, in a row of slots. With a type the screen credits the rewards itself, when the player confirms; without one
// it only shows them.
class RewardListScreen : public PresentScreen {
public:
    Ref<RectTransform> rewardContainer;
    FIELDS_ON(PresentScreen, rewardContainer)
    std::vector<Reward> later;                          // credited with these, but shown by the next screen

protected:
    // So large are the slots side by side, and so wide is their row.
    void Fill(App& newApp, std::vector<Reward> newRewards, std::optional<StatRewardType> type, std::optional<int> tier, float size,
              float width);
    void BeforeFirstShow() override;
    void ArrangeParts() override;
    void OnOkClicked();
    virtual void Credit();                              // before they fly to the player
    App* app = nullptr;
    std::vector<Reward> rewards;

private:
    std::optional<StatRewardType> applyRewardType;
    std::optional<int> applyRewardTier;
    float sizeInRow = 1, rowWidth = 0;
    int slotsInRow = 0;
};

// A reward screen with a button. A box or chest opens on a stage, and the slots fly out of it one after the other.
class SimpleRewardsScreen : public RewardListScreen {
public:
    static constexpr UseTemplate useTemplate{"SimpleRewardsScreen"};
    Ref<Btn> okBtn;
    Ref<SceneObject> show;                              // a table, and what opens on it
    Ref<Animator> box;
    Ref<RectTransform> mouth;                           // where the slots come from
    float rewardScaleDuration = 0.3f, okBtnScaleDuration = 0.2f;    // seconds
    float opensAfter = 0.25f, firstSlotAfter = 0.2f, betweenSlots = 0.12f, slotFlyDuration = 0.3f, glideDuration = 0.4f;
    FIELDS_ON(RewardListScreen, okBtn, show, box, mouth, rewardScaleDuration, okBtnScaleDuration, opensAfter, firstSlotAfter, betweenSlots,
              slotFlyDuration)
    SimpleRewardsScreen& Init(App& app, std::vector<Reward> rewards, std::optional<StatRewardType> applyRewardType,
                              std::optional<int> applyRewardTier = {});

    // What opens: "PrizeBox", "PrizeChest" or "PrizeLantern", and its skin.
    SimpleRewardsScreen& OutOf(std::string_view templatePath, const std::string& skin);
    // Shows a copy of something in the popup below in place of the table, so that it stays in sight. It glides to where
    // it shall stand, counted from the middle.
    SceneObject& Keep(SceneObject& seen, Vec2 to, float scale);

protected:
    void BeforeFirstShow() override;

private:
    void Launch(SimpleRewardItem& slot);
};

// A reward screen with a title; a tap anywhere closes it.
class EventStartRewardScreen : public RewardListScreen {
public:
    static constexpr UseTemplate useTemplate{"EventStartRewardScreen"};
    Ref<Btn> selfBtn;
    Ref<Label> titleTxt;
    FIELDS_ON(RewardListScreen, selfBtn, titleTxt)
    EventStartRewardScreen& Init(App& app, std::vector<Reward> rewards, std::optional<StatRewardType> applyRewardType, const TextId0& title,
                                 std::optional<int> applyRewardTier = {});
};
