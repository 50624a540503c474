#include "events/WheelOfFortunePopup.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Adm.h"
#include "commands/families/Bonuses.h"
#include "engine/Clock.h"
#include "engine/GlobalRandom.h"
#include "engine/motion/Tween.h"
#include "engine/overlay/Gui.h"
#include "foundation/time/TimeFormat.h"
#include "ui/nls/TextId.h"
#include "ui/rewards/PrizeBoxes.h"
#include "ui/rewards/RewardScreens.h"
#include "ui/services/Reports.h"
#include "ui/sound/Sounds.h"

static const Log logger = Log::create<WheelOfFortunePopup>();
using Ctl = WheelOfFortuneCtl;

void WheelOfFortuneSector::InitReward(const Reward& reward) {
    icon->sprite = ResourcesHelper::LoadSprite(ItemIdTools::Meta(reward.GetItemId()).iconPath);
    text->SetText(reward.GetShortNlsString());
}

// ---- turning

// When the wheel is at the angle `wheel`, one of its handles pushes the pointer to the angle `pointer`; both in degrees.
struct Push {
    float wheel, pointer;
};
static constexpr Push pushes[] = {{-3.5f, 0}, {0, -10}, {5, -20}, {8, -24}, {10, -24}};

float WheelOfFortunePopup::TargetOf(int sector, float part) {
    return pushes[4].wheel + Ctl::wheelSectorDeg * static_cast<float>(sector) + Ctl::wheelSectorDeg * part;
}

// Returns how far the wheel has turned. The wheel slows down steadily, makes three full turns and stops at the target.
float WheelOfFortunePopup::TurnedAfter(float seconds, float target) {
    const float speed = (target + 1080) * 2 / totalSpinTimeSec, t = std::min(seconds, totalSpinTimeSec);
    return (speed + t * speed * (-0.5f / totalSpinTimeSec)) * t;
}
float WheelOfFortunePopup::PointerAt(float wheelDegrees) {
    float past = std::fmod(wheelDegrees, Ctl::wheelSectorDeg);
    if (past > Ctl::wheelSectorDeg / 2) past -= Ctl::wheelSectorDeg;
    for (size_t i = 1; i < std::size(pushes); ++i) {
        const Push &from = pushes[i - 1], &to = pushes[i];
        if (past >= from.wheel && past < to.wheel)
            return std::lerp(from.pointer, to.pointer, (past - from.wheel) / (to.wheel - from.wheel));
    }
    return 0;
}

void WheelOfFortunePopup::OnFixedUpdate() {
    if (spinNow) {
        const float t = static_cast<float>(Clock::Time() - spinStartTime);
        wheelDeg = TurnedAfter(t, target);
        wheel->SetLocalAngle(-wheelDeg);
        if (wheelDeg >= nextSpinSoundWheelDeg) {
            nextSpinSoundWheelDeg += Ctl::wheelSectorDeg;
            Sounds::PlaySpin(1 - 0.9f * std::min(t, totalSpinTimeSec) / totalSpinTimeSec);
        }
        if (t >= totalSpinTimeSec) {
            spinNow = false;
            logger.info(fmt::format("final degree: {}, {}", wheelDeg, std::fmod(wheelDeg, 360.0f)));
            Start(ShowReward(selectedRewardIdx));
        }
    }
    if (!animatePointerNow) return;
    const float pushed = PointerAt(wheelDeg); // a handle pushes the pointer immediately, and the pointer falls back slowly
    pointerDeg = std::min(pointerDeg + 0.03f * pointerFallSpeed, pushed);
    if (pointerDeg == pushed && !spinNow) animatePointerNow = false;
    pointer->SetLocalAngle(-pointerDeg);
}

// ---- the popup

void WheelOfFortunePopup::OnCreated() {
    CommonPopup::OnCreated();
    if (sectors.size() != Ctl::wheelSectorCount)
        throw InvalidOperationError(fmt::format("Invalid sector count in WheelOfFortunePopup: {}", sectors.size()));
}
WheelOfFortunePopup& WheelOfFortunePopup::Init(App& newApp, std::shared_ptr<WheelOfFortuneSpinStrategy> strategy,
                                               std::vector<OneWeightedReward> newWheelRewards, UnresolvedRewardList newBoxRewards) {
    app = &newApp;
    spinStrategy = std::move(strategy);
    wheelRewards = std::move(newWheelRewards);
    boxRewards = std::move(newBoxRewards);
    if (wheelRewards.size() != Ctl::wheelSectorCount)
        logger.warn(fmt::format("Should be {} rewards, got {}", Ctl::wheelSectorCount, wheelRewards.size()));
    if (wheelRewards.size() > sectors.size()) wheelRewards.resize(sectors.size());
    if (boxRewards.IsEmpty()) logger.warn("BoxRewards is empty");
    for (auto& button : {closeBtn, blackVeil}) button->onClick.Add(this, [this] { OnClose(); });
    videoBtn->onClick.Add(this, [this] {
        spinStrategy->ShowVideo([self = Ref(this)] {
            if (self) self->OnVideoRewardReceived();
        });
    });
    spinBtn->onClick.Add(this, [this] { SpinTheWheel(); });
    for (size_t i = 0; i < std::min(sectors.size(), wheelRewards.size()); ++i) sectors[i]->InitReward(wheelRewards[i].reward);
    ShowBoxContents();
    admPane = AdmPane(*app, this, {210, 330});
    Initialized();
    return *this;
}
void WheelOfFortunePopup::BeforeFirstShow() {
    app->Get<StatsModule>().OnWheelOfFortuneShow();
    shownProgress = app->player().wheelOfFortune.progress;
    ShowProgress(shownProgress, false);
    InvokeRepeating(1, 1, [this] {
        UpdateLockTimer();
        // Updates the buttons when a new day has begun, a video has become available or unavailable, or the lock has ended.
        const bool isAvailable = spinStrategy->IsAvailableAndNotCapped(ServerTime::GetUtcNow());
        if (wheelState == (isAvailable ? WheelState::locked : WheelState::videoAvailable) ||
            (capEndTime && *capEndTime <= Clock::RealTime()))
            UpdateState();
    });
    UpdateState();
    if (shownProgress >= Ctl::maxProgress) Start(StartBoxRewarding()); // the box was earned earlier, but not opened
}
void WheelOfFortunePopup::OnClose() {
    if (!spinNow && !rewardingNow) HideAndClose();
}

void WheelOfFortunePopup::UpdateState() {
    const DateTime now = ServerTime::GetUtcNow();
    if (videoCapEndTime && *videoCapEndTime <= Clock::RealTime()) videoCapEndTime.reset();
    const bool isVideo = spinStrategy->NeedVideoToSpin(),
               available = !(isVideo && videoCapEndTime) && spinStrategy->IsAvailableAndNotCapped(now);
    capEndTime = available ? std::nullopt : isVideo ? videoCapEndTime : spinStrategy->GetCapEndTime(now);
    const bool hasVideo = isVideo && forceVideo.value_or(available);
    if (rewardingNow) wheelState = WheelState::rewarding;
    else if (spinNow) wheelState = WheelState::spinning;
    else if (isVideo ? videoRewardReceived : available) wheelState = WheelState::canSpin;
    else if (hasVideo) wheelState = WheelState::videoAvailable;
    else wheelState = capEndTime ? WheelState::lockedWithTimer : WheelState::locked;

    const bool isLocked = wheelState == WheelState::locked, hasTimer = wheelState == WheelState::lockedWithTimer;
    videoBtn->object->SetActive(wheelState == WheelState::videoAvailable);
    lockBtn->SetActive(isLocked);
    lockTimerBtn->SetActive(hasTimer);
    spinBtn->object->SetActive(!isLocked && !hasTimer && wheelState != WheelState::videoAvailable);
    spinBtn->SetInteractable(wheelState == WheelState::canSpin);
    lanterns->SetTrigger(isLocked || hasTimer ? "Locked" : spinNow ? "Spinning" : "Idle");
    UpdateLockTimer();
}
void WheelOfFortunePopup::UpdateLockTimer() {
    if (wheelState == WheelState::locked)
        lockText->SetText(TimeFormatUtils::GetTimerTextShort(LevelOfTheDayEventState::GetDailyTimeLeft(ServerTime::GetUtcNow())));
    if (wheelState != WheelState::lockedWithTimer) return;
    const int left = capEndTime ? static_cast<int>(*capEndTime - Clock::RealTime()) : 0;
    lockTimerText->SetText(fmt::format("{}:{:02}", std::max(left, 0) / 60, std::max(left, 0) % 60));
}
void WheelOfFortunePopup::ShowProgress(int filled, bool withLast) {
    for (int i = 0; i < static_cast<int>(shells.size()); ++i)
        shells[static_cast<size_t>(i)]->sprite = ResourcesHelper::LoadSprite(i < filled ? "shell" : "shell-empty");
    if (!withLast || filled < 1) return; // otherwise the code below drops the last shell into its place
    Transform* last = shells[static_cast<size_t>(filled - 1)]->transform;
    last->SetLocalScale(1.4f);
    Tweens::Scale(last, 1, 0.25f).SetEase(Ease::InQuad);
}

void WheelOfFortunePopup::ShowBoxContents() {
    auto add = [this]() -> SimpleRewardItem& {
        return Templates::Create<SimpleRewardItem>("SimpleRewardItemForTooltips", Templates::Under(*boxContents));
    };
    for (auto& reward : boxRewards.GetSimpleRewards()) add().Init(*app, reward);
    // Only one reward of each group will be given, so the slot shows the group's rewards in turn.
    for (auto& group : boxRewards.GetWeightedGroups())
        InvokeRepeating(0, 1.2f, [this, &item = add(), &group, turn = 0u]() mutable {
            const WeightedReward& entry = group.Entries()[turn++ % group.Entries().size()];
            item.Init(*app, entry.rewardFactory(entry.min));
        });
}

// ---- a spin

static int SelectRandomRewardIdx(const std::vector<OneWeightedReward>& rewards) {
    int total = 0;
    for (auto& reward : rewards) total += reward.weight;
    int place = GlobalRandom().NextInt(0, total);
    for (size_t i = 0; i < rewards.size(); ++i) {
        if (place < rewards[i].weight) return static_cast<int>(i);
        place -= rewards[i].weight;
    }
    logger.error("Invalid random number");
    return 0;
}

void WheelOfFortunePopup::SpinTheWheel() {
    app->Get<StatsModule>().OnWheelOfFortuneSpin();
    const int chosen = SelectRandomRewardIdx(wheelRewards);
    const Reward reward = wheelRewards[static_cast<size_t>(chosen)].reward;
    app->changes->InOneSave([&] {
        app->commands->ExecuteOrFail(WheelOfFortuneProgressIncCommand{spinStrategy->IsPayer(), ServerTime::GetUtcNow()});
        app->commands->ExecuteOrFail(TransferRewardsCommand({reward}, StatRewardType::wheelOfFortune));
    });
    videoRewardReceived = false;
    selectedRewardIdx = chosen;
    const float range = static_cast<float>(GlobalRandom().NextDouble()) * 0.8f;
    target = TargetOf(chosen, range);
    logger.info(fmt::format("targetDeg: {}, range: {}", target, range));
    logger.info(fmt::format("selectedRewardIdx: {}, reward: {}", chosen, reward.ToString()));
    nextSpinSoundWheelDeg = pushes[0].wheel + Ctl::wheelSectorDeg;
    spinStartTime = Clock::Time();
    spinNow = animatePointerNow = true;
    ShowProgress(++shownProgress, true);
    UpdateState();
}

Task<> WheelOfFortunePopup::ShowAndWait(CommonPopup& screen) {
    CompletionSource<> seen;
    GoInSubtask(screen);
    screen.onFinish.Add(this, [seen]() mutable { seen.Set(); });
    co_await seen.Get();
    co_await NextFrame(); // waits for the frame in which this popup is shown again
}
Task<> WheelOfFortunePopup::ShowReward(int sector) {
    rewardingNow = true;
    UpdateState();
    sectors[static_cast<size_t>(sector)]->animator->SetBool("Won", true);
    co_await Seconds(pauseBeforeSimpleRewardSec);
    auto& screen = Templates::Create<SimpleRewardsScreen>()
                       .Init(*app, {wheelRewards[static_cast<size_t>(sector)].reward}, std::nullopt)
                       .For(TextId::wheelOfFortune_title);
    const auto& won =
        *screen.Keep(*wheel->object, {0, -500}, 1.15f).GetAllInChildren<WheelOfFortuneSector>().at(static_cast<size_t>(sector));
    won.animator->SetBool("Lit", true);
    screen.mouth = &won.icon->GetRectTransform(); // the prize flies out of the sector's icon
    co_await ShowAndWait(screen);
    sectors[static_cast<size_t>(sector)]->animator->SetBool("Won", false);
    if (shownProgress >= Ctl::maxProgress) {
        co_await Seconds(pauseBeforeOpenRewardBoxSec);
        co_await StartBoxRewarding();
    }
    rewardingNow = false;
    UpdateState();
}
Task<> WheelOfFortunePopup::StartBoxRewarding() {
    rewardingNow = true;
    UpdateState();
    const std::vector<Reward> rewards = boxRewards.Resolve();
    app->changes->InOneSave([&] {
        app->commands->ExecuteOrFail(TransferRewardsCommand(rewards, StatRewardType::wheelOfFortuneBox));
        app->commands->ExecuteOrFail(WheelOfFortuneProgressResetCommand());
    });
    giftBox->SetActive(false);
    auto& screen = Templates::Create<BlueBoxRewardsScreen>().Init(*app, rewards, std::nullopt, std::nullopt, "shell_box");
    co_await ShowAndWait(screen.For(TextId::wheelOfFortune_title));
    ShowProgress(shownProgress = 0, false);
    giftBox->SetActive(true);
    rewardingNow = false;
    UpdateState();
}

// ---- developers

void WheelOfFortunePopup::OnVideoRewardReceived() {
    videoRewardReceived = true;
    videoCapEndTime = Clock::RealTime() + WithoutVideoSpinStrategy::cappedVideoTimeoutSec;
    UpdateState();
}
void WheelOfFortunePopup::OnGui() {
    if (!admPane.StartGui()) return;
    auto force = [this](std::optional<bool> video) {
        videoRewardReceived = spinNow = false;
        forceVideo = video;
        UpdateState();
    };
    if (Gui::Button("No video available")) force(false);
    if (Gui::Button("Video available")) force(true);
    if (Gui::Button("Video watched")) {
        force({});
        OnVideoRewardReceived();
    }
    if (Gui::Button("Test box anim")) Start(StartBoxRewarding());
    Gui::Label("Progress");
    {
        Gui::Row row;
        for (int value = 0; value <= Ctl::maxProgress; ++value) {
            if (!Gui::Button(std::to_string(value))) continue;
            app->commands->ExecuteOrFail(AdmUpdateStateCommand{[=](Player& player) { player.wheelOfFortune.progress = value; }});
            ShowProgress(shownProgress = value, false);
            UpdateState();
        }
    }
    if (Gui::Button("close")) admPane.Close();
}
