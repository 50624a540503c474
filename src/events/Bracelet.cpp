#include "events/Bracelet.h"
#include "commands/core/CommandsModule.h"
#include "commands/core/CommandsOldModule.h"
#include "commands/families/EventLifecycle.h"
#include "commands/families/ProgressEvents.h"
#include "engine/motion/Tween.h"
#include "events/Kinds.h"
#include "events/core/BundleEventCtl.h"
#include "foundation/time/TimeFormat.h"
#include "match3/board/BoardConstants.h"
#include "match3/pieces/PieceName.h"
#include "ui/nls/TextId.h"
#include "ui/rewards/PrizeBoxes.h"
#include "ui/tooltips/FlexibleTooltip.h"

static bool IsPrizeReached(const BundleEventMeta& meta, const EventState& state) {
    const BraceletGem* gem = meta.bracelet->GetCurrentGem(state);
    return gem && state.bracelet.score >= gem->count;
}

// ---- the button

void BraceletEventBtn::Init(App& newApp, const BundleEventMeta& meta) {
    BaseInit(newApp, meta);
    const BraceletGem* gem = meta.bracelet->GetCurrentGem(State());
    if (gem) gemCount = gem->count, gemColor = gem->color;
    progressContainer->SetActive(false);
    UpdateBtn();
    UpdateTimer();
    StartTimer(1);
    InvokeRepeating(1, 1, [this] { UpdateBtn(); });
}
void BraceletEventBtn::UpdateBtn() {
    if (const EventState* state = app->player().bundleEvents.GetOrNull(eventMeta.id)) ShowMark(IsPrizeReached(eventMeta, *state), true);
}
bool BraceletEventBtn::HasPrize() const { return IsPrizeReached(eventMeta, State()); }

void BraceletEventBtn::SetWinScreenMode(const EventScores&) {
    StopAll();
    rootClickable->SetEnabled(false);
    HideMark();
    ShowProgress(std::min(gemCount, State().bracelet.prevScore), gemCount);
}
void BraceletEventBtn::RunWinAnim(const EventScores& scores) {
    const int gained = GainOf(scores);
    if (gained < 1) return;
    ShowWhatWasCollected(ResourcesHelper::LoadSprite(TextureIdFn::GetBraceletIconById(gemColor)));
    const BraceletEventState bracelet = State().bracelet;
    RunGain(gained, std::min(gemCount, bracelet.prevScore), std::min(gemCount, bracelet.score), gemCount,
            [this] { app->commandsOld->Execute(UpdateBraceletPrevScoreCommand{eventMeta.id}); });
}

// ---- the popup

void Locket::Init(const BraceletGem& gem, bool isOpen) {
    const std::string piece = PieceName(static_cast<ChipColor>(std::clamp(gem.color, 1, 7) - 1));
    charm->sprite = ResourcesHelper::LoadSprite("charm-" + piece);
    lock->sprite = ResourcesHelper::LoadSprite("locket-cover-" + piece);
    animator->Play(isOpen ? "open" : "closed");
}

BraceletPopup& BraceletPopup::Init(App& newApp, const BundleEventMeta& meta) {
    app = &newApp;
    event = meta;
    static_cast<void>(PlayerState()); // throws if the player has no such event
    for (auto& button : {closeBtn, blackVeil}) button->onClick.Add(this, [this] { HideAndClose(); });
    boxTooltip->onClick.Add(this, [this] {
        using Box = SimpleFlexibleRewardsTooltip;
        const BraceletGem* gem = CurrentGem();
        if (!gem || isGiving) return;
        const std::vector<Reward> rewards = PrizeOf(*gem);
        const auto& source = boxTooltip->GetRectTransform();
        if (auto* tooltip = FlexibleTooltipWrapper::CreateIfNotShownAndCloseOthers<Box>(source, {TooltipArrowDirection::TopRight}))
            tooltip->Init(*app, rewards, "", 150)
                .SetLayout(Box::Constraint::FixedColumnCount, static_cast<int>(rewards.size()))
                .ShowTooltip();
    });
    admPane = AdmPane(*app, this, {210, 450});
    Initialized();
    return *this;
}
const EventState& BraceletPopup::PlayerState() const { return app->player().bundleEvents.Get(event.id); }
const BraceletGem* BraceletPopup::CurrentGem() const { return event.bracelet->GetCurrentGem(PlayerState()); }
std::vector<Reward> BraceletPopup::PrizeOf(const BraceletGem& gem) const {
    return PlayerState().Draw(gem.rewards, static_cast<int>(&gem - event.bracelet->gems.data()));
}

void BraceletPopup::BeforeFirstShow() {
    UpdateTimer();
    InvokeRepeating(1, 1, [this] { UpdateTimer(); });
    app->changes->InOneSave([this] {
        app->commands->CheckAndExecute(BundleEventPopupShownCommand{event.id, ServerTime::GetUtcNow()});
        AnimateProgress();
    });
}
void BraceletPopup::UpdateTimer() {
    timer->SetText(TimeFormatUtils::GetTimerTextShort(ServerTime::GetUtcNow(), event.GetDisplayFinishTime(PlayerState()),
                                                      [] { return TextId::competition_leaderboard_timerText.GetText(); }));
}

// While a prize is given the popup stays locked, even if an animation's end calls SetInteractable(true).
void BraceletPopup::SetInteractable(bool interactable) {
    CommonPopup::SetInteractable(interactable && !isGiving);
    closeBtn->object->SetActive(interactable && !isGiving);
}

// Fills the bar up to the player's score. The prize of a full bar is credited before the animation, which only shows it.
void BraceletPopup::AnimateProgress() {
    const EventState& state = PlayerState();
    const BraceletGem* gem = CurrentGem();
    for (size_t i = 0; i < gems.size(); ++i) {
        const bool isThere = i < event.bracelet->gems.size();
        gems[i]->object->SetActive(isThere);
        if (isThere) gems[i]->Init(event.bracelet->gems[i], state.HasTaken(static_cast<int>(i)));
    }
    ShowCurrentGem();
    if (!gem) return;
    const size_t index = static_cast<size_t>(gem - event.bracelet->gems.data());
    const int count = gem->count, from = std::min(state.bracelet.prevScore, count), to = std::min(state.bracelet.score, count);
    const bool isFull = state.bracelet.score >= count;
    std::vector<Reward> prize;
    if (isFull) {
        prize = PrizeOf(*gem);
        isGiving = true;
        SetInteractable(false);
        app->commandsOld->Execute(TransferBraceletRewardCommand{event.id, prize});
    }
    const auto part = [count](int value) { return count > 0 ? static_cast<float>(value) / static_cast<float>(count) : 1; };
    Tweens::Between(this, part(from), part(to), progressFillDuration, [this](float value) { _progress->SetValue(value, false); });
    Tweens::Int(this, from, to, progressFillDuration, [this, count](int value) {
        counter->SetText(fmt::format("{}/{}", value, count));
    }).OnComplete([this, index, isFull, prize] {
        if (!isFull) return app->commandsOld->Execute(UpdateBraceletPrevScoreCommand{event.id});
        gems[index]->animator->SetTrigger("Open");
        const bool isLast = index + 1 == event.bracelet->gems.size();
        if (isLast)
            for (size_t i = 0; i < gems.size(); ++i)
                Invoke(openingDuration + 0.12f * static_cast<float>(i), [this, i] { gems[i]->animator->SetTrigger("Glow"); });
        Invoke(isLast ? openingDuration * 2 : openingDuration, [this, prize] { GiveAPrize(prize); });
    });
}
void BraceletPopup::GiveAPrize(const std::vector<Reward>& rewards) {
    if (rewards.empty() || State() != UITaskState::running) return Unlock();
    auto& box = Templates::Create<BlueBoxRewardsScreen>().Init(*app, rewards, std::nullopt, std::nullopt).For(TextId::braceletPopup_title);
    GoInSubtask(box);
    box.onFinish.Add(this, [this] { Unlock(); });
}
void BraceletPopup::Unlock() {
    isGiving = false;
    if (HasEventEnded({event, PlayerState()})) return HideAndClose();
    SetInteractable(true);
    ShowCurrentGem();
}
void BraceletPopup::ShowCurrentGem() {
    const BraceletGem* gem = CurrentGem();
    guiPreviousScore = std::to_string(PlayerState().bracelet.prevScore);
    guiCurrentScore = std::to_string(PlayerState().bracelet.score);
    if (!gem) return boxTooltip->object->SetActive(false);
    _progressGemImage->sprite = ResourcesHelper::LoadSprite(TextureIdFn::GetBraceletIconById(gem->color));
    const int shown = std::min(PlayerState().bracelet.prevScore, gem->count);
    _progress->SetValue(static_cast<float>(shown) / static_cast<float>(gem->count), false);
    counter->SetText(fmt::format("{}/{}", shown, gem->count));
}

static bool BeginBracelet(BundleEventCtl& hub, const ActiveEventMeta& active) {
    auto& button = hub.left().CreateAndAddButton<BraceletEventBtn>();
    button.Init(hub.app(), active.meta);
    hub.OpenOnTap<BraceletPopup>(button);
    hub.AddedEventPopupTask(active.meta, [&app = hub.app()](const ActiveEventMeta& now) -> UITaskRef {
        return IsPrizeReached(now.meta, now.state) ? UITaskRef(Templates::Create<BraceletPopup>().Init(app, now.meta)) : UITaskRef();
    });
    return true;
}

EventKind BraceletKind() {
    auto hasPrize = [](const ActiveEventMeta& active) { return IsPrizeReached(active.meta, active.state); };
    return {.begin = BeginBracelet, .onWinScreen = true, .hasPrize = hasPrize};
}
