#pragma once
#include "ui/rewards/PresentScreen.h"
#include "ui/rewards/PrizeCards.h"
#include "ui/widgets/Btn.h"

struct GiftLink;

// A box that opens by itself and throws out up to six cards. With an applyRewardType it credits the rewards before it is shown, so that
// a player who closes the game already has them.
class BlueBoxRewardsScreen : public PresentScreen {
public:
    static constexpr UseTemplate useTemplate{"BlueBoxRewardsScreen"};
    static constexpr size_t maxRewards = 6;
    static constexpr float lidIsOff = 1.4f; // seconds from the animation's start until the first card leaves the box
    Ref<PrizeFlight> flight;
    Ref<Animator> rewardSkeleton;
    Ref<Btn> okBtn;
    FIELDS_ON(PresentScreen, flight, rewardSkeleton, okBtn)

    // skeletonSkinName chooses the look of the box: blue_box, bronze_box, box_silver or box_gold.
    BlueBoxRewardsScreen& Init(App& app, std::vector<Reward> rewards, std::optional<StatRewardType> applyRewardType,
                               std::optional<int> applyRewardTier, std::string skeletonSkinName = "blue_box");
    void Show(Callback onComplete = {}) override;

    // Draws three rewards for a restored building, each with a different item.
    static std::vector<Reward> GetBuildingRepairRewards(App& app);
    static std::optional<Reward> GetBuildingRepairRewardRandomlyUsingWeight(App& app, const std::vector<std::string>& excluded);

protected:
    void BeforeFirstShow() override;
    void ArrangeParts() override;

private:
    void Take();
    App* app = nullptr;
    std::vector<Reward> rewards;
    std::optional<StatRewardType> applyRewardType;
    std::optional<int> applyRewardTier;
    std::string skinName;
};

// A box that the player opens. The caller credits the prizes: the first tap raises `onOpenChest`; the second one raises `onTakePrizes`
// and closes the popup. Only the first six prizes are shown.
class ChestRewardsPopup : public PresentScreen {
public:
    static constexpr UseTemplate useTemplate{"ChestRewardsPopup"};
    Ref<PrizeFlight> flight;
    Ref<Animator> box;
    Ref<Btn> openBtn;
    Ref<Label> openTxt;
    float cardsAnimationDelay = 0.3f; // seconds until the first card leaves the box
    FIELDS_ON(PresentScreen, flight, box, openBtn, openTxt, cardsAnimationDelay)
    Listeners<> onOpenChest, onTakePrizes;

    ChestRewardsPopup& Init(std::vector<Prize> newPrizes);
    static ChestRewardsPopup& ForGiftLink(App& app, const GiftLink& gift); // credits the gift when it is opened
    void Show(Callback onComplete = {}) override;

protected:
    void ArrangeParts() override;

private:
    void Open();
    void OnChestOpenEnd();
    size_t Cards() const { return std::min(prizes.size(), BlueBoxRewardsScreen::maxRewards); }
    void Take();
    std::vector<Prize> prizes;
    const App* app = nullptr;    // if set, the prizes fly to this player's counters
    std::vector<Reward> rewards; // the same prizes, in the form that the counters need
    bool isOpen = false;
};
