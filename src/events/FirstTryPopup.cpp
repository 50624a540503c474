#include "events/FirstTryPopup.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/EventLifecycle.h"
#include "commands/families/ProgressEvents.h"
#include "engine/motion/Tween.h"
#include "events/Kinds.h"
#include "events/core/BundleEventCtl.h"
#include "ui/rewards/RewardScreens.h"
#include "ui/tooltips/FlexibleTooltip.h"
#include "ui/widgets/Panes.h"

using Info = FirstTryEventStateInfo;
using Box = SimpleFlexibleRewardsTooltip;

void FirstTryChest::Init(App& app, const std::vector<Reward>& rewards) {
    clickable->onClick.Add(this, [this, &app, rewards] {
        const auto& source = clickable->GetRectTransform();
        if (auto* tooltip = FlexibleTooltipWrapper::CreateIfNotShownAndCloseOthers<Box>(source, {TooltipArrowDirection::BottomLeft}))
            tooltip->Init(app, rewards, "", 150)
                .SetLayout(Box::Constraint::FixedColumnCount, static_cast<int>(rewards.size()))
                .ShowTooltip();
    });
}

FirstTryPopup& FirstTryPopup::Init(App& newApp, const BundleEventMeta& meta) {
    app = &newApp;
    event = meta;
    static_cast<void>(PlayerState()); // throws if the player has no such event
    for (size_t i = 0; i < chests.size(); ++i) {
        const bool isThere = i < event.firstTry->steps.size();
        chests[i]->object->SetActive(isThere);
        if (isThere) chests[i]->Init(*app, event.firstTry->steps[i].rewards);
    }
    for (auto& button : {closeBtn, blackVeil}) button->onClick.Add(this, [this] { HideAndClose(); });
    admPane = AdmPane(*app, this, {210, 450});
    Initialized();
    return *this;
}
void FirstTryPopup::BeforeFirstShow() {
    UpdateTimer();
    InvokeRepeating(1, 1, [this] { UpdateTimer(); });
    app->commands->CheckAndExecute(BundleEventPopupShownCommand{event.id, ServerTime::GetUtcNow()});
    AnimateProgress();
}
void FirstTryPopup::UpdateTimer() { ShowTimeLeft(*timer, event.GetDisplayFinishTime(PlayerState())); }

void FirstTryPopup::SetGiving(bool value) {
    isGiving = value;
    SetInteractable(true);
}
void FirstTryPopup::SetInteractable(bool interactable) {
    CommonPopup::SetInteractable(interactable && !isGiving);
    closeBtn->object->SetActive(!isGiving);
}

void FirstTryPopup::ShowSteps() {
    const Info info(&PlayerState(), event);
    const int current = info.activeStep ? info.activeStepIndex : static_cast<int>(event.firstTry->steps.size());
    for (int i = 0; i < static_cast<int>(chests.size()); ++i) chests[static_cast<size_t>(i)]->animator->SetInt("open", i < current ? 2 : 0);
    keyIcon->sprite = FirstTryKey(current);
}

// New keys fill the bar, a full bar opens the chest, and the remaining keys begin the next bar. A chest's prize is credited
// before the chest opens: the animation only shows it.
void FirstTryPopup::AnimateProgress() {
    const int owed = Info::OwedStep(PlayerState(), event);
    const Info info(&PlayerState(), event);
    ShowSteps();
    auto show = [this, max = info.uiMaxScore](float value) {
        progressCounter->SetText(fmt::format("{}/{}", static_cast<int>(value), max));
    };
    const float max = static_cast<float>(std::max(info.uiMaxScore, 1)), from = static_cast<float>(info.uiPrevScore),
                to = static_cast<float>(info.uiCurrentScore);
    progress->SetValue(info.activeStep ? from / max : 1, false);
    show(from);
    if (owed >= 0) return GiveAPrize(owed);
    if (!info.activeStep) return SetGiving(false);
    SetGiving(from != to);
    Tweens::Between(this, from, to, progressFillDuration,
                    [=, this](float value) {
                        progress->SetValue(value / max, false);
                        show(value);
                    })
        .SetEase(Ease::InQuad)
        .OnComplete([this, step = info.activeStepIndex, score = info.currentClampedScore, isFull = info.isActiveStepCompleted] {
            auto storeShown = [&] {
                app->commands->ExecuteOrFail(UpdateFirstTryOldScoreCommand{event.id, score});
                app->commands->ExecuteOrFail(UpdateFirstTryOldScoreWinScreenCommand{event.id, score});
            };
            if (isFull) return GiveAPrize(step);
            app->changes->InOneSave(storeShown);
            SetGiving(false);
        });
}

void FirstTryPopup::GiveAPrize(int step) {
    if (!app->game->events.GetBundleEventMeta(event.id)) return Leave(); // the event was cancelled while the bar was filling
    const FirstTryStep& reached = event.firstTry->steps[static_cast<size_t>(step)];
    SetGiving(true);
    FlexibleTooltipWrapper::CloseAll<Box>();
    app->changes->InOneSave([&] {
        if (PlayerState().firsttry.prevScore < reached.count) {
            app->commands->ExecuteOrFail(UpdateFirstTryOldScoreCommand{event.id, reached.count});
            app->commands->ExecuteOrFail(UpdateFirstTryOldScoreWinScreenCommand{event.id, reached.count});
        }
        app->commands->ExecuteOrFail(TransferFirstTryRewardCommand{event.id, reached.rewards, step});
    });
    PlayChestAnimation(step, [this, step, rewards = reached.rewards] {
        if (State() != UITaskState::running) return;
        if (rewards.empty()) return GoOn();
        auto& screen = Templates::Create<SimpleRewardsScreen>().Init(*app, rewards, std::nullopt);
        screen.For(TextId::firstTry_title).OutOf("PrizeChest", fmt::format("chest_{}", step + 1));
        GoInSubtask(screen);
        screen.onFinish.Add(this, [this] { GoOn(); });
    });
}
static bool IsChestReached(const ActiveEventMeta& active) {
    return Info::OwedStep(active.state, active.meta) >= 0 || Info(&active.state, active.meta).isActiveStepCompleted;
}
void FirstTryPopup::GoOn() { // shows the next chest; after the event's end, only a chest that was reached
    const ActiveEventMeta active{event, PlayerState()};
    if (IsChestReached(active) || !HasEventEnded(active)) return AnimateProgress();
    // The event is over, but its button stays until all keys have been shown. So the remaining keys are stored as shown.
    app->commands->ExecuteOrFail(UpdateFirstTryOldScoreCommand{event.id, active.state.firsttry.score});
    Leave();
}
void FirstTryPopup::Leave() {
    isGiving = false;
    HideAndClose();
}
void FirstTryPopup::PlayChestAnimation(int step, std::function<void()> then) {
    FirstTryChest& chest = *chests[static_cast<size_t>(step)];
    flyingKey->sprite = FirstTryKey(step);
    keysAnimator->transform->SetPosition(chest.transform->Position());
    keysAnimator->SetTrigger("Fly");
    chest.animator->SetInt("open", 1);
    Invoke(rewardsPopupDelay, std::move(then));
}

static bool BeginFirstTry(BundleEventCtl& hub, const ActiveEventMeta& active) {
    auto& button = hub.left().CreateAndAddButton<FirstTryEventBtn>();
    button.Init(hub.app(), active.meta);
    hub.OpenOnTap<FirstTryPopup>(button);
    return true;
}

EventKind FirstTryKind() { return {.begin = BeginFirstTry, .onWinScreen = true, .hasPrize = IsChestReached}; }
