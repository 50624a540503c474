#pragma once
#include "engine/ui/Slider.h"
#include "foundation/time/DateTime.h"
#include "ui/effects/FlyGroup.h"
#include "ui/events/UIEventManager.h"
#include "ui/widgets/Btn.h"

class CommonPopup;
struct App;

// The small counters and clocks at the upper edge of screens. Their screen fills them once (Init) and handles their taps.

class CoinsPane : public UIEventComponent {
public:
    Ref<Btn> rootClickable;
    Ref<Label> numberTxt;
    Optional<SceneObject> plusIcon;
    Optional<FlyGroupPaneAnimator> flyGroupPaneAnimator; // if coins fly to this pane, the number rises as they land
    Ref<RectTransform> hintPlace;                        // a bubble with a hint points at this place
    FIELDS(rootClickable, numberTxt, plusIcon, flyGroupPaneAnimator, hintPlace)
    Listeners<> onClick;

    void Init(App& app, bool showPlusBtn);
    void ShowPrice(Btn& buyBtn, int price); // makes buyBtn costly; if coins are short and there is no bank, it's grey, but can be tapped
    void ShowShortage();                    // pulses because coins are short; without a bank it also says how to earn them
    void DeferIncrease(int coins);          // leaves these new coins out of the number until they have flown here
    void UpdateCoins();
    void OnEnabled() override;
    void OnUiEvent(const UIEvent& event) override;

private:
    App* app = nullptr;
};

class LivesPane : public Component {
public:
    Ref<Btn> rootClickable;
    // `count` shows the number of lives. `text` shows the time to the next life or to the end of unlimited lives, or "full".
    Ref<Label> count, text;
    Ref<SceneObject> unlimitedIcon;
    Ref<Image> livesIcon;
    FIELDS(rootClickable, count, text, unlimitedIcon, livesIcon)
    Listeners<> onClick;

    void Init(App& app);
    CommonPopup& InitTemplateOnClick(); // returns the popup that a tap should show now; the caller must queue it

private:
    void UpdateLives();
    App* app = nullptr;
};

class DecorCouponPane : public UIEventComponent {
public:
    Ref<Btn> rootClickable;
    Ref<Label> text;
    Ref<SceneObject> doubleCoupon; // shown while coupons count twice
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
    float progressFillDuration = 0.5f; // seconds
    FIELDS(text, slider, giftBoxBtn, giftBoxTooltipAnchor, progressFillDuration)
    Listeners<> onGiftBox;

    void UpdateProgress(int value, int min, int max, bool animate);
    void OnCreated() override;
};

class TimerPane : public Component {
public:
    Ref<Label> text;
    FIELDS(text)
    Listeners<> onEnd; // raised once, when the time is over

    void InitForRoomDecor(App& app, int roomDecorId);

private:
    void UpdateTimer();
    std::function<DateTime()> endTimeProvider;
    std::optional<Pending<>> ticking;
};

void ShowTimeLeft(Label& text, DateTime end); // after the end, the text is empty and its parent is hidden
