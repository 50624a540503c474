#pragma once
#include "engine/motion/Animator.h"
#include "events/WheelOfFortune.h"
#include "ui/adm/AdmPane.h"
#include "ui/screens/CommonPopup.h"

class WheelOfFortuneSector : public Component {
public:
    Ref<Image> icon;
    Ref<Label> text;
    Ref<Animator> animator; // "Won": the sector blinks and stays lit; "Lit": it is lit immediately
    FIELDS(icon, text, animator)
    void InitReward(const Reward& reward);
};

// The popup with the wheel. A spin's prize is chosen and stored before anything moves; the animation only shows it.
class WheelOfFortunePopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"WheelOfFortunePopup"};
    static constexpr float totalSpinTimeSec = 8, pointerFallSpeed = 100; // pointerFallSpeed: degrees per second
    static constexpr float pauseBeforeSimpleRewardSec = 0.5f, pauseBeforeOpenRewardBoxSec = 1.5f;
    enum class WheelState { videoAvailable, canSpin, spinning, rewarding, locked, lockedWithTimer };

    Ref<Btn> closeBtn, spinBtn, videoBtn;
    Ref<SceneObject> lockBtn, lockTimerBtn;
    Ref<Label> lockText, lockTimerText;
    Ref<Transform> wheel, pointer;
    std::vector<Ref<WheelOfFortuneSector>> sectors;
    std::vector<Ref<Image>> shells; // one for each of the five spins that earn the box
    Ref<SceneObject> giftBox;
    Ref<Transform> boxContents;
    Ref<Animator> lanterns; // triggers "Locked", "Idle" and "Spinning"
    FIELDS_ON(CommonPopup, closeBtn, spinBtn, videoBtn, lockBtn, lockTimerBtn, lockText, lockTimerText, wheel, pointer, ("sector", sectors),
              ("shell", shells), giftBox, boxContents, lanterns)

    WheelOfFortunePopup& Init(App& newApp, std::shared_ptr<WheelOfFortuneSpinStrategy> strategy,
                              std::vector<OneWeightedReward> newWheelRewards, UnresolvedRewardList newBoxRewards);
    WheelState Wheel() const { return wheelState; }
    void OnVideoRewardReceived(); // a video was watched: the next spin is free

    // These return degrees: the angle at which the wheel stops, how far it has turned after some seconds, and the pointer's angle
    // when the wheel is at a certain angle.
    static float TargetOf(int sector, float part); // part: place within the sector, from 0 to 0.8
    static float TurnedAfter(float seconds, float target);
    static float PointerAt(float wheelDegrees);

    void OnCreated() override;
    void OnFixedUpdate() override;
    void OnGui() override;

protected:
    void BeforeFirstShow() override;

private:
    void SpinTheWheel();
    Task<> ShowReward(int sector);
    Task<> StartBoxRewarding();
    Task<> ShowAndWait(CommonPopup& screen); // shows another screen over this popup, and waits for its end
    void UpdateState();
    void UpdateLockTimer();
    void ShowProgress(int filled, bool withLast);
    void ShowBoxContents();
    void OnClose();
    App* app = nullptr;
    std::shared_ptr<WheelOfFortuneSpinStrategy> spinStrategy;
    std::vector<OneWeightedReward> wheelRewards;
    UnresolvedRewardList boxRewards;
    AdmPane admPane;
    WheelState wheelState{};
    bool spinNow = false, rewardingNow = false, animatePointerNow = true;
    std::optional<bool> forceVideo; // set in the developer pane: whether a video is available
    double spinStartTime = 0;       // when the wheel began to turn, by Clock::Time
    float target = 0, wheelDeg = 0, nextSpinSoundWheelDeg = 0, pointerDeg = 0;
    int selectedRewardIdx = 0, shownProgress = 0;
    std::optional<double> capEndTime; // when the locked wheel can be used again, by Clock::RealTime
    // Static, because both must outlive the popup: when the next video can be watched (by Clock::RealTime), and whether a watched one
    // has earned a free spin.
    static inline std::optional<double> videoCapEndTime;
    static inline bool videoRewardReceived = false;
};
