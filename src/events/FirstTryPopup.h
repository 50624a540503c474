#pragma once
#include "events/FirstTry.h"
#include "ui/adm/AdmPane.h"
#include "ui/screens/CommonPopup.h"

// A chest in the sand. The animator's "open" is 0 while the chest is closed, 1 while it opens, and 2 once it is open.
class FirstTryChest : public Component {
public:
    Ref<Btn> clickable;
    Ref<Animator> animator;
    FIELDS(clickable, animator)
    void Init(App& app, const std::vector<Reward>& rewards); // a tap on the chest shows these rewards
};

class FirstTryPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"FirstTryPopup"};
    static constexpr float progressFillDuration = 1, rewardsPopupDelay = 1.7f; // seconds
    Ref<Slider> progress;
    Ref<Label> timer, progressCounter;
    Ref<Image> keyIcon, flyingKey;
    Ref<Animator> keysAnimator; // "Fly" moves the key into the lock
    std::vector<Ref<FirstTryChest>> chests;
    Ref<Btn> closeBtn;
    FIELDS_ON(CommonPopup, progress, timer, progressCounter, keyIcon, flyingKey, keysAnimator, chests, closeBtn)

    FirstTryPopup& Init(App& newApp, const BundleEventMeta& meta);
    void OnGui() override;

protected:
    void BeforeFirstShow() override;
    void SetInteractable(bool interactable) override;

private:
    const EventState& PlayerState() const { return app->player().bundleEvents.Get(event.id); }
    void AnimateProgress();
    void GiveAPrize(int step);
    void GoOn();
    void Leave();
    void PlayChestAnimation(int step, std::function<void()> then);
    void SetGiving(bool value);
    void ShowSteps();
    void UpdateTimer();
    App* app = nullptr;
    BundleEventMeta event;
    AdmPane admPane;
    bool isGiving = false; // while a chest's prize is shown, the popup can't be closed
};
