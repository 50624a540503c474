#pragma once
#include "ui/rewards/PresentScreen.h"
#include "ui/rewards/RewardItems.h"
#include "ui/widgets/Btn.h"

class TextId0;

// Shows rewards in a row of slots. With an applyRewardType the screen credits them itself when the player confirms; without one it only
// shows them.
class RewardListScreen : public PresentScreen {
public:
    Ref<RectTransform> rewardContainer;
    FIELDS_ON(PresentScreen, rewardContainer)
    std::vector<Reward> later; // credited together with `rewards`, but shown by the next screen
    void Show(Callback onComplete = {}) override;

protected:
    // `size` is the scale of the slots, and `width` the width of their row. In an upright window, more than three slots are
    // arranged in several rows, with a scale that fits the window.
    void Fill(App& newApp, std::vector<Reward> newRewards, std::optional<StatRewardType> type, std::optional<int> tier, float size,
              float width);
    void ArrangeParts() override;
    void OnOkClicked();
    virtual void Credit(); // called before the rewards fly to the counters
    App* app = nullptr;
    std::vector<Reward> rewards;

private:
    std::optional<StatRewardType> applyRewardType;
    std::optional<int> applyRewardTier;
    float sizeInRow = 1, rowWidth = 0;
    int slotsInRow = 0;
};

// A reward screen with a button. A box or chest opens on a table, and the slots fly out of it one after the other.
class SimpleRewardsScreen : public RewardListScreen {
public:
    static constexpr UseTemplate useTemplate{"SimpleRewardsScreen"};
    Ref<Btn> okBtn;
    Ref<SceneObject> show; // a table, and the box that opens on it
    Ref<Animator> box;
    Ref<RectTransform> mouth;                                    // where the slots come out
    float rewardScaleDuration = 0.3f, okBtnScaleDuration = 0.2f; // seconds
    float opensAfter = 0.25f, firstSlotAfter = 0.2f, betweenSlots = 0.12f, slotFlyDuration = 0.3f, glideDuration = 0.4f;
    FIELDS_ON(RewardListScreen, okBtn, show, box, mouth, rewardScaleDuration, okBtnScaleDuration, opensAfter, firstSlotAfter, betweenSlots,
              slotFlyDuration)
    SimpleRewardsScreen& Init(App& app, std::vector<Reward> rewards, std::optional<StatRewardType> applyRewardType,
                              std::optional<int> applyRewardTier = {});

    // Replaces the box. `templatePath` is "PrizeBox", "PrizeChest" or "PrizeLantern"; `skin` is one of its looks.
    SimpleRewardsScreen& OutOf(std::string_view templatePath, const std::string& skin);
    // Replaces the table with a copy of `seen`, an object in the popup below, so that the object seems to stay on the screen. The
    // copy glides to `to`, measured from the middle of the screen, and changes its size to `scale`.
    SceneObject& Keep(SceneObject& seen, Vec2 to, float scale);
    void Show(Callback onComplete = {}) override;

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
