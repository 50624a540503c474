#pragma once
#include "events/core/EventProgressBtn.h"
#include "ui/tooltips/BaseTooltip.h"

// Levels won at the first try bring keys, which open three chests.

// Progress towards the next chest. `prevScore` in the player's state is the number of keys that the popup has already shown.
struct FirstTryEventStateInfo {
    FirstTryEventStateInfo(const EventState* state, const BundleEventMeta& meta);
    const FirstTryStep* activeStep = nullptr; // null: all steps are passed
    int activeStepIndex = -1;
    int currentClampedScore = 0; // keys won since the event began, at most as many as the current step needs
    int uiMaxScore = 0, uiCurrentScore = 0, uiPrevScore = 0, uiPrevScoreForWinScreen = 0; // in keys, counted from the step's start
    bool isActiveStepCompleted = false;

    static bool IsEventPopupHasChanges(const EventState& state, const BundleEventMeta& meta);
    // Returns the first step that was shown as completed, but whose prize isn't taken yet; −1: none.
    static int OwedStep(const EventState& state, const BundleEventMeta& meta);
};

class FirstTryEventBtn : public EventProgressBtn {
public:
    static constexpr UseTemplate useTemplate{"FirstTryEventBtn"};
    void Init(App& newApp, const BundleEventMeta& meta);
    void UpdateState() override;
    void SetWinScreenMode(const EventScores& scores) override;
    void RunWinAnim(const EventScores& scores) override;

protected:
    bool HasPrize() const override { return FirstTryEventStateInfo::IsEventPopupHasChanges(State(), eventMeta); }

private:
    FirstTryEventStateInfo Keys() const { return {&State(), eventMeta}; }
    void UpdateScore();
};

// Explains the crown beside a level.
class FirstTryCrownTooltip : public CommonTooltip {
public:
    static constexpr UseTemplate useTemplate{"FirstTryCrownTooltip"};
    Ref<Slider> progress;
    Ref<Image> key;
    Ref<Label> counter;
    FIELDS_ON(CommonTooltip, progress, key, counter)
    FirstTryCrownTooltip& Init(App& app, const BundleEventMeta& meta);
    void ShowAt(const Transform& crown);
};

SpriteRef FirstTryKey(int step); // the picture of the bronze, silver or gold key
