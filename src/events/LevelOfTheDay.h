#pragma once
#include "engine/ui/ScrollView.h"
#include "events/ScenePopup.h"
#include "ui/adm/AdmPane.h"
#include "ui/widgets/TownBtn.h"

// An event with one level a day, for which the player has three tries. Each day won in a row raises the prize. The event's popup
// shows the days as lanterns on a pier.

struct LevelOfTheDayStateInfo {
    static bool IsEventBtnVisible(const EventState& state); // whether there is still something to win today
    // True while a prize waits.
    static bool IsEventPopupHasChanges(const EventState& state) { return state.levelOfTheDay.stepState == StepState::levelCompleted; }
    static std::vector<Reward> GetStepRewards(int step); // steps count from 0
    static void BringUpToDate(App& app, int eventId);    // moves the player's state on to today's level
};

class LevelOfTheDayEventBtn : public EventBtn {
public:
    static constexpr UseTemplate useTemplate{"LevelOfTheDayEventBtn"};
    void Init(App& newApp, const BundleEventMeta& meta);

protected:
    std::string GetTimerText(DateTime now) const override;
    bool HasPrize() const override { return LevelOfTheDayStateInfo::IsEventPopupHasChanges(State()); }

private:
    void UpdateBtn();
};

// How one day looks on the pier. Each day has three looks: won, today, and dark for lost and later days.
class DayLook : public Component {
public:
    Ref<Image> lantern;
    Optional<Image> gift;
    Optional<Label> label;
    FIELDS(lantern, gift, label)
};

class LevelOfTheDayStepBtn : public Component {
public:
    static constexpr UseTemplate useTemplate{"LevelOfTheDayStep"};
    enum class State { completed, active, activeCompleted, activeFailed, notAvailable };
    Ref<DayLook> won, today, dark;
    Ref<Btn> clickable, playBtn, giftBtn; // giftBtn: today's gift
    Ref<Animator> animator;               // its trigger "Won": the lantern flares up, and the gift flies off
    FIELDS(won, today, dark, clickable, playBtn, giftBtn, animator)
    Listeners<bool> onClick; // called on a tap; true: on today's gift
    LevelOfTheDayStepBtn& Init(int step, State state, bool canPlay);
    const RectTransform& GiftPlace() const; // where the gift of today or of a later day is drawn
};

class LevelOfTheDayPopup : public ScenePopup {
public:
    static constexpr UseTemplate useTemplate{"LevelOfTheDayPopup"};
    static constexpr int stepsPerScreen = 15;
    Ref<Label> title, timer;
    Ref<Btn> closeBtn;
    Ref<RectTransform> stepsContainer, todayLight;
    Ref<ScrollView> scrollView;
    Ref<SceneObject> bottomBanner;
    FIELDS_ON(ScenePopup, title, timer, closeBtn, stepsContainer, todayLight, scrollView, bottomBanner)

    LevelOfTheDayPopup& Init(App& newApp, const BundleEventMeta& meta);
    int GetActiveStep() const; // the step to show as the current one
    void OnLateUpdate() override;
    void OnGui() override;

protected:
    void BeforeFirstShow() override;

private:
    const EventState& PlayerState() const { return app->player().bundleEvents.Get(event.id); }
    StepState Step() const { return PlayerState().levelOfTheDay.stepState; }
    // Whether a prize is being given, or another screen is open. Meanwhile, taps and midnight are ignored.
    bool IsBusy() const { return UITask::State() != UITaskState::running || !closeBtn->object->IsActive(); }
    void AnimateProgress();
    void RebuildList();
    void ScrollToToday();
    Task<> GiveAPrize();
    void OnStepClick(int step, bool onGift);
    void UpdateLabel();
    void UpdateTimer();
    void FollowTheDays();
    App* app = nullptr;
    BundleEventMeta event;
    AdmPane admPane;
    std::vector<Ref<LevelOfTheDayStepBtn>> steps;
    int shownDay = 0;
    float shownWidth = 0;  // of the part of the pier that is visible
    bool seesToday = true; // whether today's lantern was in view in the last frame
};
