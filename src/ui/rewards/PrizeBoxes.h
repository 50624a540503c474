#pragma once
#include "ui/rewards/PresentScreen.h"
#include "ui/rewards/PrizeCards.h"
#include "ui/widgets/Btn.h"

struct GiftLink;

// A box that opens by itself and throws out up to six cards. With a type it credits the rewards as it is shown, so that a
// player who closes the game has them already.
class BlueBoxRewardsScreen : public PresentScreen {
public:
    static constexpr UseTemplate useTemplate{"BlueBoxRewardsScreen"};
    static constexpr size_t maxRewards = 6;
    static constexpr float lidIsOff = 1.4f;             // seconds after the show begins: the first card leaves
    Ref<PrizeFlight> flight;
    Ref<Animator> rewardSkeleton;
    Ref<Btn> okBtn;
    FIELDS_ON(PresentScreen, flight, rewardSkeleton, okBtn)

    // Skins: blue_box, bronze_box, box_silver, box_gold.
    BlueBoxRewardsScreen& Init(App& app, std::vector<Reward> rewards, std::optional<StatRewardType> applyRewardType,
                               std::optional<int> applyRewardTier, std::string skeletonSkinName = "blue_box");
    void Show(Callback onComplete = {}) override;

    // For a restored building: three draws, each of another item.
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

// A box that the player opens. Whoever shows it credits the prizes: `onOpenChest` comes with the first tap, `onTakePrizes` with
// the second, which closes it. Of more than six prizes the first ones are seen.
class ChestRewardsPopup : public PresentScreen {
public:
    static constexpr UseTemplate useTemplate{"ChestRewardsPopup"};
    Ref<PrizeFlight> flight;
    Ref<Animator> box;
    Ref<Btn> openBtn;
    Ref<Label> openTxt;
    float cardsAnimationDelay = 0.3f;                   // seconds until the first card leaves
    FIELDS_ON(PresentScreen, flight, box, openBtn, openTxt, cardsAnimationDelay)
    Listeners<> onOpenChest, onTakePrizes;

    ChestRewardsPopup& Init(std::vector<Prize> newPrizes);
    static ChestRewardsPopup& ForGiftLink(App& app, const GiftLink& gift);              // credits the gift as it is opened
    void Show(Callback onComplete = {}) override;

protected:
    void ArrangeParts() override;

private:
    void Open();
    void OnChestOpenEnd();
    size_t Cards() const { return std::min(prizes.size(), BlueBoxRewardsScreen::maxRewards); }
    void Take();
    std::vector<Prize> prizes;
    const App* app = nullptr;                           // whose player gets them, if they fly to the counters
    std::vector<Reward> rewards;                        // the same things, as the counters count them
    bool isOpen = false;
};
