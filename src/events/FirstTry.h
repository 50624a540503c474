#pragma once
#include "events/EventProgressBtn.h"
#include "ui/tooltips/BaseTooltip.h"

// Levels won at the first try bring keys, keys open three chests.

// How far the keys are towards the next chest; the popup has shown `prevScore` of them.
struct FirstTryEventStateInfo {
    FirstTryEventStateInfo(const EventState* state, const BundleEventMeta& meta);
    const FirstTryStep* activeStep = nullptr;           // null: all steps are passed
    int activeStepIndex = -1;
    int currentClampedScore = 0;                        // of all keys, up to the end of the step
    int uiMaxScore = 0, uiCurrentScore = 0, uiPrevScore = 0, uiPrevScoreForWinScreen = 0;      // within the step
    bool isActiveStepCompleted = false;

    static bool IsEventPopupHasChanges(const EventState& state, const BundleEventMeta& meta);
    static int OwedStep(const EventState& state, const BundleEventMeta& meta);                 // passed, but its chest wasn't given; −1: none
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

// What the crown beside a level means.
class FirstTryCrownTooltip : public CommonTooltip {
public:
    static constexpr UseTemplate useTemplate{"FirstTryCrownTooltip"};
    Ref<Slider> progress;
    Ref<Image> key;
    Ref<Label> counter;
    FIELDS_ON(CommonTooltip, progress, key, counter)
    FirstTryCrownTooltip& Init(App& app, const BundleEventMeta& meta);
};

SpriteRef FirstTryKey(int step);                        // bronze, silver, gold
