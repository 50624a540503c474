#pragma once
#include "engine/motion/Animator.h"
#include "level/LevelPopup.h"
#include "level/view/Match3Background.h"
#include "match3/board/GameStatistics.h"
#include "player/rewards/Rewards.h"
#include "ui/effects/FlyGroup.h"
#include "ui/screens/BasePopup.h"
#include "ui/tasks/UITaskManager.h"
#include "ui/widgets/Panes.h"
#include "ui/widgets/TownBtn.h"

struct WinScreenItem : Component { // one reward
    Ref<Image> icon;
    Ref<Label> valueTxt;
    Ref<HouseNeed> need;
    FIELDS(icon, valueTxt, need)
    ItemId itemId{};
};

struct WinScreenOpenEvent : UIEvent {};

// Covers the board after a won level and shows the rewards. They are saved already; this screen only shows them.
class WinScreen : public BasePopup {
public:
    static constexpr UseTemplate useTemplate{"WinScreen"};
    Ref<Btn> blackVeilBtn;
    Ref<Animator> animator; // with the animations "Appear" and "Hide"
    Ref<CoinsPane> coinsPane;
    Ref<FlyGroupAnimatorImpl> bag, roomDecorBtn; // materials fly to the first, coupons to the second
    Ref<Label> tapToContinueTxt;
    Ref<CanvasGroup> bottomButtons; // replaces tapToContinueTxt if a video ad can double the coins
    Ref<Btn> continueBtn;
    Ref<BtnTextRich> advBtn;
    Ref<WinScreenItem> winScreenItemTemplate;
    Ref<RectTransform> panel;
    Ref<EventButtonsPane> eventLeftButtonsPane, eventRightButtonsPane;
    float m3FieldDisappearDuration = 1, delayBeforeContinueAppear = 1, uiAppearDuration = 0.15f; // seconds
    float eventButtonsAnimationDelay = 2;                                                        // seconds after the board is hidden
    // In seconds. afterContinueDelayClose is long enough for the last coins to land.
    float materialStartFlyDelayStep = 0.15f, afterContinueDelayClose = 2.6f;
    FIELDS(blackVeilBtn, animator, coinsPane, bag, roomDecorBtn, tapToContinueTxt, bottomButtons, continueBtn, advBtn,
           winScreenItemTemplate, panel, eventLeftButtonsPane, eventRightButtonsPane, eventButtonsAnimationDelay, m3FieldDisappearDuration,
           delayBeforeContinueAppear, uiAppearDuration, materialStartFlyDelayStep, afterContinueDelayClose)

    struct Callbacks {
        std::function<void()> onMatch3Hidden, onContinueClicked, onClose;
    };
    WinScreen& Init(App& newApp, const GameStatistics& statistics, std::vector<Reward> newRewards, Callbacks newCallbacks);

private:
    void OnUpdate() override { FitPanel(); } // the window may have changed
    void FitPanel();
    Task<> Appear();
    void ForEachEvent(const std::function<void(TownBtn&)>& action);
    void ShowEventGains(); // only the first call has an effect
    void OnAdvCoinsDoubleClicked();
    void ShowDoubledCoins(); // shows the doubled coins, then continues by itself
    void OnContinueClicked();
    void OnContinueAnimationEnd();
    void Leave();
    App* app = nullptr;
    int levelNum = 0;
    bool isCampaign = false, canDoubleCoins = false, isFilmWatched = false, hasShownGains = false;
    std::vector<Reward> rewards;
    TownBtn::EventScores eventScores;
    std::vector<Ref<WinScreenItem>> items;
    // panelWidth: needed to show all rewards at full size; beside: free space on both sides together.
    float panelWidth = 0, beside = 0;
    Callbacks callbacks;
    UITaskManager taskManager{*this};
};
