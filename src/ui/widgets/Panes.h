#pragma once
#include "engine/ui/Slider.h"
#include "foundation/DateTime.h"
#include "ui/effects/FlyGroup.h"
#include "ui/events/UIEventManager.h"
#include "ui/widgets/Btn.h"

class CommonPopup;
struct App;

// The small counters and clocks at the upper edge of screens. Their screen fills them once (Init) and hears their taps.

class CoinsPane : public UIEventComponent {
public:
    Ref<Btn> rootClickable;
    Ref<Label> numberTxt;
    Optional<SceneObject> plusIcon;
    Optional<FlyGroupPaneAnimator> flyGroupPaneAnimator;            // where coins fly to this pane, it counts along with them
    Ref<RectTransform> hintPlace;                       // a bubble points here
    FIELDS(rootClickable, numberTxt, plusIcon, flyGroupPaneAnimator, hintPlace)
    Listeners<> onClick;

    void Init(App& app, bool showPlusBtn);
    void ShowPrice(Btn& buyBtn, int price);             // grey while it can't be paid and no bank helps; it can be tapped all the same
    void ShowShortage();                                // too few for what was tapped; without a bank it tells how coins are earned
    void HoldBack(int coins);                           // they are the player's already, and fly here later
    void UpdateCoins();
    void OnEnabled() override;
    void OnUiEvent(const UIEvent& event) override;

private:
    App* app = nullptr;
};

class LivesPane : public Component {
public:
    Ref<Btn> rootClickable;
    Ref<Label> count, text;                             // how many; until when, or "full"
    Ref<SceneObject> unlimitedIcon;
    Ref<Image> livesIcon;
    FIELDS(rootClickable, count, text, unlimitedIcon, livesIcon)
    Listeners<> onClick;

    void Init(App& app);
    CommonPopup& InitTemplateOnClick();                 // the popup that a tap should show now; the caller queues it

private:
    void UpdateLives();
    App* app = nullptr;
};

class DecorCouponPane : public UIEventComponent {
public:
    Ref<Btn> rootClickable;
    Ref<Label> text;
    Ref<SceneObject> doubleCoupon;                      // seen while coupons count twice
    FIELDS(rootClickable, text, doubleCoupon)
    Listeners<> onClick;

    void Init(App& app);
    void UpdateCoupons(int amount);
    void OnUiEvent(const UIEvent& event) override;
};

class DecorProgressBar : public Component {
public:
    Ref<Label> text;
    Ref<Slider> slider;
    Ref<Btn> giftBoxBtn;
    Ref<RectTransform> giftBoxTooltipAnchor;
    float progressFillDuration = 0.5f;                  // seconds
    FIELDS(text, slider, giftBoxBtn, giftBoxTooltipAnchor, progressFillDuration)
    Listeners<> onGiftBox;

    void UpdateProgress(int value, int min, int max, bool animate);
    void OnCreated() override;
};

class TimerPane : public Component {
public:
    Ref<Label> text;
    FIELDS(text)
    Listeners<> onEnd;                                  // once

    void InitForRoomDecor(App& app, int roomDecorId);

private:
    void UpdateTimer();
    std::function<DateTime()> endTimeProvider;
    std::optional<Pending<>> ticking;
};

void ShowTimeLeft(Label& text, DateTime end);           // once it is over, the text is empty, and what it stands on is hidden
