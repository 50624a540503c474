#include "competitions/HourCompetition.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Bonuses.h"
#include "commands/families/EventLifecycle.h"
#include "commands/families/HourCompetitionCommands.h"
#include "competitions/CompetitionUi.h"
#include "competitions/Competitions.h"
#include "competitions/HourScreens.h"
#include "foundation/EvtType.h"
#include "foundation/Log.h"
#include "ui/App.h"
#include "ui/nls/TextId.h"
#include "ui/rewards/PrizeBoxes.h"
#include "ui/rewards/RewardScreens.h"
#include "ui/services/Reports.h"
#include "ui/sound/Sounds.h"

static const Log logger = Log::create<HourCompetitionCtl>();

const std::vector<Reward>& HourCompetitionConstants::FirstPlaceRewards() {
    using I = ItemId;
    static const std::vector<Reward> rewards = {ItemReward(I::pick, 1),   ItemReward(I::hand, 1),    ItemReward(I::bomb, 1),
                                                ItemReward(I::rocket, 1), ItemReward(I::rainbow, 1), ItemReward::Coins(100)};
    return rewards;
}
const std::vector<Reward>& HourCompetitionConstants::StartRewards() {
    static const std::vector<Reward> rewards = {UnlimitedLivesReward(3600)};
    return rewards;
}

const HourCompetitionConfig& HourCompetitionConfig::Of(const BundleEventMeta& meta) {
    static const HourCompetitionConfig rainbowRush{
        TextId::RainbowRush_title,
        TextId::RainbowRushInfoScreen_boosters,
        TextId::RainbowRush_eventScore,
        TextId::HourCompetition_rainbowRush_started,
        "hour-rainbow",
        "rainbow",
    };
    static const HourCompetitionConfig rainingHearts{
        TextId::RainingHearts_title,
        TextId::RainingHeartsInfoScreen_collectGems,
        TextId::RainigHearts_eventScore,
        TextId::HourCompetition_rainingHearts_started,
        "hour-hearts",
        "strawberry",
    };
    return meta.hourCompetition.value().type == HourCompetitionType::rainbowRush ? rainbowRush : rainingHearts;
}

HourCompetitionState StateOfHour(const BundleEventMeta& meta, const EventState* state, DateTime now) {
    if (!state || state->finished || now > meta.end) return HourCompetitionState::finished;
    const auto started = state->GetStarted(meta);
    if (!started) return HourCompetitionState::notStarted;
    const bool isOver = now > *started + TimeSpan::FromMinutes(meta.durationMinutes);
    return isOver ? HourCompetitionState::collectingRewards : HourCompetitionState::active;
}

// ---- one competition

HourCompetitionCtl::HourCompetitionCtl(App& app, UITaskManager& taskManager, const BundleEventMeta& meta)
    : app(app),
      eventMeta(meta),
      taskManager(taskManager) {}

GroupService& HourCompetitionCtl::Service() const { return Competitions::Of(app).Service(eventMeta); }
const EventState* HourCompetitionCtl::EventStateOrNull() const { return app.player().bundleEvents.GetOrNull(eventMeta.id); }
HourCompetitionState HourCompetitionCtl::GetState() const { return StateOfHour(eventMeta, EventStateOrNull(), ServerTime::GetUtcNow()); }
std::optional<DateTime> HourCompetitionCtl::ActivePhaseEnd() const {
    const auto started = EventStateOrNull() ? EventStateOrNull()->GetStarted(eventMeta) : std::nullopt;
    return started ? std::optional(*started + TimeSpan::FromMinutes(eventMeta.durationMinutes)) : std::nullopt;
}

Task<GroupTable> HourCompetitionCtl::UpdateScore(bool ignoreRetryDelay) {
    const EventState* state = EventStateOrNull();
    if (!state || !state->hourCompetition.groupId) throw InvalidOperationError("Can't update score with no groupId!");
    const DateTime end = ActivePhaseEnd().value_or(DateTime());
    return Service().LazyUpdateScoreTable(*state->hourCompetition.groupId, state->hourCompetition.score,
                                          {.ignoreRetryDelay = ignoreRetryDelay, .notBefore = end});
}
Task<bool> HourCompetitionCtl::CanCollectReward() {
    UpdateState();
    if (!EventStateOrNull() || !EventStateOrNull()->hourCompetition.groupId) co_return false;
    const GroupTable table = co_await UpdateScore(false); // UpdateScore also sends the player's score to the server
    const bool isFirst = GroupTables::PlaceOf(table, app.player().userId) == 1;
    co_return isFirst&& GetState() == HourCompetitionState::collectingRewards;
}

void HourCompetitionCtl::UpdateState() {
    const EventState* state = EventStateOrNull();
    if (isFinishing || GetState() != HourCompetitionState::collectingRewards || state->hourCompetition.activePhaseEnded) return;
    isFinishing = true;
    Start(FinishActivePhase());
}
// If the server doesn't reply, the next UpdateState tries again.
Task<> HourCompetitionCtl::FinishActivePhase() {
    try {
        const GroupTable table = co_await UpdateScore(false);
        const HourCompetitionEventState& hour = EventStateOrNull()->hourCompetition;
        const bool isWin = GroupTables::PlaceOf(table, app.player().userId) == 1;
        app.commands->CheckAndExecute(HCActivePhaseEndedCommand{eventMeta.id, isWin, hour.score, ServerTime::GetUtcNow()});
        Competitions::Of(app).SendTracks(eventMeta, *hour.groupId, hour.scoreStamps);
    } catch (const Error&) {
        if (!std::exchange(isFailureLogged, true)) // the next attempt may follow within a second
            logger.info("The hour competition's result isn't known yet:", std::current_exception());
    }
    isFinishing = false;
}

// Stores the group, the start and the starting gift in one save. If the player already has a group, that group is used.
Task<bool> HourCompetitionCtl::StartCompetition(HourCompetitionStartContext context) {
    try {
        std::optional<std::string> group;
        if (!EventStateOrNull()->hourCompetition.groupId) group = co_await Service().InitGroup();
        app.changes->InOneSave([&] {
            if (group) app.commands->ExecuteOrFail(HCSetGroupCommand{eventMeta.id, *group});
            app.commands->ExecuteOrFail(StartBundleEventCommand{eventMeta, ServerTime::GetUtcNow()});
            app.commands->ExecuteOrFail(TransferRewardsCommand{HourCompetitionConstants::StartRewards(), StatRewardType::hourCompetition});
        });
    } catch (const Error&) {
        logger.info("The hour competition can't begin:", std::current_exception());
        co_return false;
    }
    app.Get<StatsModule>().OnHourCompetitionActivate(EnumName(context), eventMeta.id, eventMeta.hourCompetition->type);
    co_return true;
}

void HourCompetitionCtl::Finish(bool isFirst) {
    const EventState* state = EventStateOrNull();
    if (!state || state->finished) return;
    app.changes->InOneSave([&] {
        app.commands->ExecuteOrFail(HCFinishCommand{eventMeta.id});
        if (isFirst)
            app.commands->ExecuteOrFail(
                TransferRewardsCommand{HourCompetitionConstants::FirstPlaceRewards(), StatRewardType::hourCompetition});
    });
    if (isFirst)
        taskManager.Enqueue(Templates::Create<BlueBoxRewardsScreen>()
                                .Init(app, HourCompetitionConstants::FirstPlaceRewards(), {}, {}, "box_gold")
                                .For(TextId::Competition_firstPlace));
}

// ---- screens

void HourCompetitionCtl::OnEventBtnClick() {
    Sounds::PlayClick();
    UpdateState();
    const HourCompetitionState state = GetState();
    if (state == HourCompetitionState::notStarted)
        taskManager.Enqueue(Templates::Create<HourCompetitionStartPopup>().Init(shared_from_this(), false));
    else if (state == HourCompetitionState::active) ShowMainPopup();
    else OpenFinishedPopup();
}
void HourCompetitionCtl::ShowMainPopup() { taskManager.Enqueue(Templates::Create<HourCompetitionPopup>().Init(shared_from_this())); }
void HourCompetitionCtl::OpenFinishedPopup() {
    taskManager.Enqueue(Templates::Create<HourCompetitionFinishedPopup>().Init(shared_from_this()));
}
UITaskRef HourCompetitionCtl::MaybeShowStartPopup() {
    const EventState* state = EventStateOrNull();
    const bool isDue = GetState() == HourCompetitionState::notStarted && !state->GetLastPopupShownTime() &&
                       app.player().tracking.lastGameResult == Match3GameResult::PlayerWin;
    return isDue ? UITaskRef(Templates::Create<HourCompetitionStartPopup>().Init(shared_from_this(), true)) : UITaskRef();
}
UITaskRef HourCompetitionCtl::CreateStartRewardScreen() {
    return Templates::Create<EventStartRewardScreen>().Init(app, HourCompetitionConstants::StartRewards(), {},
                                                            HourCompetitionConfig::Of(eventMeta).rewardScreenTitle);
}
void HourCompetitionCtl::ShowStartRewardScreenAndMainPopup() {
    taskManager.Enqueue(CreateStartRewardScreen());
    ShowMainPopup();
}
void HourCompetitionCtl::ShowNoInternet() { CompetitionUi::ShowNoInternet(app, HourCompetitionConfig::Of(eventMeta).titleTextId); }
ExtraPanel* HourCompetitionCtl::CreateExtraPanel(Transform& parent) {
    UpdateState();
    if (GetState() == HourCompetitionState::finished) return nullptr;
    return &Templates::Create<HourCompetitionPanel>(Templates::Under(parent)).Init(shared_from_this());
}
