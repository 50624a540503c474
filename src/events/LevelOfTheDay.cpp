#include "events/LevelOfTheDay.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/EventLifecycle.h"
#include "commands/families/ProgressEvents.h"
#include "engine/draw/Screen.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Layout.h"
#include "events/Kinds.h"
#include "events/LevelOfTheDayStart.h"
#include "events/core/BundleEventCtl.h"
#include "foundation/time/TimeFormat.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/rewards/RewardScreens.h"
#include "ui/tooltips/FlexibleTooltip.h"

using Info = LevelOfTheDayStateInfo;

bool Info::IsEventBtnVisible(const EventState& state) {
    return state.levelOfTheDay.stepState != StepState::prevStepCompleted && state.levelOfTheDay.stepState != StepState::stepFailed;
}
std::vector<Reward> Info::GetStepRewards(int step) { return {ItemReward(ItemId::coin, 220), UnlimitedLivesReward(1500 + 300 * step)}; }

// Runs the command only if there is something new, because every command is stored and sent to the server.
void Info::BringUpToDate(App& app, int eventId) {
    const DateTime now = ServerTime::GetUtcNow();
    const EventState* state = app.player().bundleEvents.GetOrNull(eventId);
    if (!state || IsEventPopupHasChanges(*state)) return;
    const int today = LevelOfTheDayEventState::GetDayIndex(app.game->events.GetBundleEventMeta(eventId), *state, now);
    const int stored = state->levelOfTheDay.dayIndex;
    const bool isFarAhead = stored > today + 1 && !IsEventBtnVisible(*state); // the clock was set back
    if (state->levelOfTheDay.stepState == StepState::eventStarted || stored < today || isFarAhead)
        app.commands->CheckAndExecute(LevelOfTheDayUpdateCommand{eventId, now});
}

static std::string TimeLeftToday() {
    return TimeFormatUtils::GetTimerTextShort(LevelOfTheDayEventState::GetDailyTimeLeft(ServerTime::GetUtcNow()),
                                              [] { return std::string(); });
}

// ---- the button

void LevelOfTheDayEventBtn::Init(App& newApp, const BundleEventMeta& meta) {
    BaseInit(newApp, meta);
    UpdateTimer();
    StartTimer(1);
    UpdateBtn();
    InvokeRepeating(1, 1, [this] { UpdateBtn(); });
}
std::string LevelOfTheDayEventBtn::GetTimerText(DateTime) const { return TimeLeftToday(); }
void LevelOfTheDayEventBtn::UpdateBtn() {
    const EventState* state = app->player().bundleEvents.GetOrNull(eventMeta.id);
    if (!state || !Info::IsEventBtnVisible(*state)) return DestroySelf();
    const bool hasNewLevel = state->GetLastPopupShownDate() && state->IsEventPopupCanBeShownDaily(ServerTime::GetUtcNow());
    ShowMark(HasPrize() || hasNewLevel);
}

// ---- one day of the pier

static int DayLookOf(int step) { return step % 4 + 1; } // there are four kinds of lanterns and gifts
static UILocalizedTextData DayTitle(int step) {
    return UILocalizedTextData::WithReplaceConst(TextId::lod_popup_stepLabel.Key(), "{0}", std::to_string(step + 1));
}

LevelOfTheDayStepBtn& LevelOfTheDayStepBtn::Init(int step, State state, bool canPlay) {
    DayLook& look = state == State::completed || state == State::activeCompleted ? *won : state == State::active ? *today : *dark;
    const int turn = DayLookOf(step);
    if (&look != dark.get()) look.lantern->sprite = ResourcesHelper::LoadSprite(fmt::format("lantern-{}", turn));
    if (look.gift) look.gift->sprite = ResourcesHelper::LoadSprite(fmt::format("day-gift-{}", turn));
    // Only now: today's gift is a button, which keeps the sprite that it has when it first appears.
    for (auto& one : {won, today, dark}) one->object->SetActive(one.get() == &look);
    if (look.label) LocalizedText::Of(*look.label).Initialize(DayTitle(step));
    playBtn->object->SetActive(canPlay);
    for (auto& button : {clickable, playBtn}) button->onClick.Add(this, [this] { onClick(false); });
    giftBtn->onClick.Add(this, [this] { onClick(true); });
    return *this;
}
const RectTransform& LevelOfTheDayStepBtn::GiftPlace() const {
    const DayLook& look = today->object->IsActive() ? *today : *dark;
    return look.gift->GetRectTransform();
}

// ---- the popup with the pier

LevelOfTheDayPopup& LevelOfTheDayPopup::Init(App& newApp, const BundleEventMeta& meta) {
    app = &newApp;
    event = meta;
    Info::BringUpToDate(*app, event.id);
    admPane = AdmPane(*app, this, {210, 450});
    Initialized();
    return *this;
}
void LevelOfTheDayPopup::BeforeFirstShow() {
    closeBtn->onClick.Add(this, [this] { HideAndClose(); });
    UpdateLabel();
    UpdateTimer();
    InvokeRepeating(1, 1, [this] {
        UpdateTimer();
        FollowTheDays();
    });
    AnimateProgress();
    app->commands->CheckAndExecute(BundleEventPopupShownCommand{event.id, ServerTime::GetUtcNow()});
}
void LevelOfTheDayPopup::UpdateLabel() {
    const bool isPlayed = Step() != StepState::stepActive;
    LocalizedText::Of(*title).Initialize(isPlayed ? TextId::lod_popup_winnerDescription : TextId::lod_popup_description);
}
void LevelOfTheDayPopup::UpdateTimer() { timer->SetText(TimeLeftToday()); }

// Called every second while the popup is open. Lights the next lantern at midnight, and closes the popup when the event ends.
void LevelOfTheDayPopup::FollowTheDays() {
    if (IsBusy()) return;
    const bool isCalledOff = !app->game->events.GetBundleEventMeta(event.id);
    if (isCalledOff || HasEventEnded({event, PlayerState()})) return HideAndClose();
    Info::BringUpToDate(*app, event.id);
    if (PlayerState().levelOfTheDay.dayIndex == shownDay) return;
    UpdateLabel();
    AnimateProgress();
}

// A step that was won today stays the current one for the rest of the day.
int LevelOfTheDayPopup::GetActiveStep() const { return app->player().levelOfTheDay.activeStep - (Step() == StepState::prevStepCompleted); }

void LevelOfTheDayPopup::RebuildList() {
    using State = LevelOfTheDayStepBtn::State;
    shownDay = PlayerState().levelOfTheDay.dayIndex;
    for (auto& step : std::exchange(steps, {})) {
        if (!step) continue;
        step->object->SetActive(false); // destroyed only after this frame is drawn
        step->object->Destroy();
    }
    const int active = GetActiveStep(), first = active - active % stepsPerScreen;
    for (int step = first; step < first + stepsPerScreen; ++step) {
        const State now = Step() == StepState::prevStepCompleted ? State::activeCompleted
                          : Step() == StepState::stepFailed      ? State::activeFailed
                                                                 : State::active;
        auto& button = Templates::Load(LevelOfTheDayStepBtn::useTemplate.path).Copy(stepsContainer.get()).Need<LevelOfTheDayStepBtn>();
        button.Init(step, step < active ? State::completed : step == active ? now : State::notAvailable, Step() == StepState::stepActive);
        button.onClick.Add(this, [this, step](bool onGift) { OnStepClick(step, onGift); });
        steps.push_back(button);
    }
    Layout::RebuildNow(*stepsContainer); // the light moves to today's lantern before this frame's layout
}
void LevelOfTheDayPopup::AnimateProgress() {
    RebuildList();
    ScrollToToday();
    if (Step() != StepState::levelCompleted) return;
    closeBtn->object->SetActive(false);
    Start(GiveAPrize());
}

// Scrolls today's step into the middle, or as near to it as the ends of the pier allow.
void LevelOfTheDayPopup::ScrollToToday() {
    // The pier begins with a landing that is as wide as each day's part.
    const float day = steps.front()->GetRectTransform().Size().x, landing = day;
    const float hidden = stepsContainer->Size().x - scrollView->GetRectTransform().Size().x;
    const float middle = landing + (static_cast<float>(GetActiveStep() % stepsPerScreen) + 0.5f) * day;
    const float window = stepsContainer->Size().x - hidden;
    scrollView->SetPosition({std::clamp((middle - window / 2) / hidden, 0.0f, 1.0f), 0});
}
// Moves the light with today's lantern. The light isn't part of the lantern, so that it is drawn behind the other lanterns.
void LevelOfTheDayPopup::OnLateUpdate() {
    ScenePopup::OnLateUpdate();
    const float width = scrollView->GetRectTransform().Size().x;
    // While the window changes, today's lantern stays in view, unless the player has scrolled away from it.
    if (std::exchange(shownWidth, width) != width && seesToday && !steps.empty()) ScrollToToday();
    const auto today = static_cast<size_t>(std::max(GetActiveStep(), 0) % stepsPerScreen);
    if (today < steps.size() && steps[today]) {
        const float x = steps[today]->transform->Position().x;
        todayLight->SetPosition({x, todayLight->Position().y, 0});
        seesToday = 0 < x && x < Screen::Size().x;
    }
    // On a phone, the lanterns fill the whole height, so they can't be enlarged further. The banner below them can, because it
    // has free room on both sides.
    bottomBanner->transform->SetLocalScale(std::max(1.0f, Screen::ZoomFor({1600, 864}) / transform->LocalScale().x));
}

// Credits the prize before showing it.
Task<> LevelOfTheDayPopup::GiveAPrize() {
    co_await Seconds(1);
    if (UITask::State() != UITaskState::running || Step() != StepState::levelCompleted) co_return;
    const int step = app->player().levelOfTheDay.activeStep;
    const std::vector<Reward> rewards = Info::GetStepRewards(step);
    const bool isLast = HasEventEnded({event, PlayerState()});
    app->changes->InOneSave([&] {
        app->commands->ExecuteOrFail(LevelOfTheDayTransferRewardCommand{event.id, rewards});
        if (!isLast) Info::BringUpToDate(*app, event.id);
    });
    if (auto& today = steps[static_cast<size_t>(step % stepsPerScreen)]) today->animator->SetTrigger("Won");
    co_await Seconds(0.6f);
    auto& screen = Templates::Create<SimpleRewardsScreen>().Init(*app, rewards, std::nullopt);
    screen.For(DayTitle(step)).OutOf("PrizeLantern", fmt::format("lantern_{}", DayLookOf(step)));
    if (UITask::State() == UITaskState::running) GoInSubtask(screen);
    screen.onFinish.Add(this, [this, isLast] {
        if (isLast) return HideAndClose();
        UpdateLabel();
        closeBtn->object->SetActive(true);
        AnimateProgress();
    });
}

void LevelOfTheDayPopup::OnStepClick(int step, bool onGift) {
    if (IsBusy()) return;
    if (!onGift && Step() == StepState::stepActive && step == GetActiveStep()) {
        auto& start = Templates::Create<LevelOfTheDayStartMatch3Popup>().Init(*app, event, false);
        GoInSubtask(start);
        bottomBanner->SetActive(false);
        start.onFinish.Add(this, [this] { bottomBanner->SetActive(true); });
    } else if (onGift || step > GetActiveStep()) { // a tap on today's gift or on a later day shows the prize
        using Box = SimpleFlexibleRewardsTooltip;
        const auto& gift = steps[static_cast<size_t>(step % stepsPerScreen)]->GiftPlace();
        if (auto* tooltip = FlexibleTooltipWrapper::CreateIfNotShownAndCloseOthers<Box>(gift, {TooltipArrowDirection::BottomLeft}))
            tooltip->Init(*app, Info::GetStepRewards(step), "", 150).SetLayout(Box::Constraint::FixedColumnCount, 2).ShowTooltip();
    }
}

// Always returns false, so that it is called again every few seconds: the button disappears when the day's level is over, and has to
// return at midnight, even if the player stays in town.
static bool BeginLevelOfTheDay(BundleEventCtl& hub, const ActiveEventMeta& active) {
    Info::BringUpToDate(hub.app(), active.meta.id);
    if (hub.HasButton(active.meta.tpe) || !Info::IsEventBtnVisible(active.state)) return false;
    auto& button = hub.left().CreateAndAddButton<LevelOfTheDayEventBtn>();
    button.Init(hub.app(), active.meta);
    hub.OpenOnTap<LevelOfTheDayPopup>(button);
    hub.AddedEventPopupTask(active.meta, [&app = hub.app()](const ActiveEventMeta& now) -> UITaskRef {
        return Info::IsEventPopupHasChanges(now.state) ? UITaskRef(Templates::Create<LevelOfTheDayPopup>().Init(app, now.meta))
                                                       : UITaskRef();
    });
    return false;
}

EventKind LevelOfTheDayKind() {
    return {.begin = BeginLevelOfTheDay,
            .hasPrize = [](const ActiveEventMeta& active) { return Info::IsEventPopupHasChanges(active.state); }};
}
