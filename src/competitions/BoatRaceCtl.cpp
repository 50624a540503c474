#include "competitions/BoatRaceCtl.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Bonuses.h"
#include "competitions/BoatRacePopup.h"
#include "competitions/BoatRaceSmallScreens.h"
#include "competitions/CompetitionUi.h"
#include "competitions/Competitions.h"
#include "foundation/Log.h"
#include "ui/App.h"
#include "ui/nls/TextIdFn.h"
#include "ui/rewards/PrizeBoxes.h"
#include "ui/sound/Sounds.h"

static const Log logger = Log::create<BoatRaceCtl>();

BoatRaceCtl::BoatRaceCtl(App& app, UITaskManager& taskManager, const BundleEventMeta& meta)
    : app(app),
      eventMeta(meta),
      taskManager(taskManager) {}

GroupService& BoatRaceCtl::Service() const { return Competitions::Of(app).Service(eventMeta); }
const EventState* BoatRaceCtl::EventStateOrNull() const { return app.player().bundleEvents.GetOrNull(eventMeta.id); }
BoatRaceState BoatRaceCtl::GetState() const {
    return BoatRaceRules::StateOf(eventMeta, EventStateOrNull(), app.player().userId, ServerTime::GetUtcNow());
}
bool BoatRaceCtl::HasSession() const { return EventStateOrNull() && EventStateOrNull()->boatRace.HaveSession(); }
std::optional<int> BoatRaceCtl::GetCachedPlayerPrizePlace() const {
    return BoatRaceRules::PrizePlace(EventStateOrNull(), app.player().userId);
}

std::string BoatRaceCtl::TextOnceTimeIsUp() const {
    return (GetState() == BoatRaceState::active ? TextId::Universal_overtime : TextId::Universal_finish).GetText();
}

std::map<std::string, int>& BoatRaceCtl::ShownScores() const {
    const auto& race = EventStateOrNull()->boatRace.currentSession;
    auto& shown = Competitions::Of(app).shownRaces[eventMeta.id];
    if (race && std::exchange(shown.start, race->startTime) != race->startTime) {
        shown.scores.clear();
        // After a restart of the game, the scores that were shown last are those in the save.
        for (auto& row : GetCachedCompetitors()) shown.scores[row.userId] = row.score;
    }
    return shown.scores;
}

Task<GroupTable> BoatRaceCtl::UpdateScore(TableRefresh refresh) {
    const EventState* state = EventStateOrNull();
    const auto session = state ? state->boatRace.currentSession : std::nullopt;
    if (!session || !session->groupId || session->groupId->empty()) throw InvalidOperationError("Can't update score with no groupId!");
    ShownScores(); // remembers the scores that were shown, before the table changes
    const GroupTable stored = GetCachedCompetitors();
    GroupTable fresh;
    if (session->finished && !stored.empty()) // the server's table is final: only the player's own score may still change
        fresh = GroupTables::WithPlayer(stored, {.userId = app.player().userId, .score = session->score}, 1);
    else fresh = co_await Service().LazyUpdateScoreTable(*session->groupId, session->score, refresh);
    if (!HasSession() || EventStateOrNull()->boatRace.currentSession->startTime != session->startTime)
        throw InvalidOperationError("The boat race has ended meanwhile");
    GroupTable merged = BoatRaceRules::Merge(GetCachedCompetitors(), fresh);
    app.commands->ExecuteOrFail(BRUpdateScoresCommand{eventMeta.id, merged, ServerTime::GetUtcNow()});
    // A player without a connection may have won more levels than the race needs.
    for (auto& row : merged) row.score = std::min(row.score, BoatRaceConstants::levelsToWin);
    co_return merged;
}

Task<bool> BoatRaceCtl::StartCompetition(BoatRaceStartContext context) {
    try {
        const std::string groupId = co_await Service().InitGroup();
        app.commands->ExecuteOrFail(BRCreateSessionCommand{eventMeta.id, groupId, ServerTime::GetUtcNow(), context});
        ShownScores().clear();
    } catch (const Error&) {
        logger.info("The boat race can't begin:", std::current_exception());
        co_return false;
    }
    co_return true;
}

// Credits the prize before showing its box, so that it isn't lost if the game is closed meanwhile.
void BoatRaceCtl::ReceiveRewardsAndCloseSession() {
    const auto place = GetCachedPlayerPrizePlace();
    if (!place) return;
    const BoatRaceSession session = *EventStateOrNull()->boatRace.currentSession;
    app.changes->InOneSave([&] {
        app.commands->ExecuteOrFail(BRFinishSessionCommand{eventMeta.id, *place});
        app.commands->ExecuteOrFail(TransferRewardsCommand{BoatRaceConstants::Rewards(*place), StatRewardType::boatRace});
    });
    taskManager.Enqueue(Templates::Create<BlueBoxRewardsScreen>()
                            .Init(app, BoatRaceConstants::Rewards(*place), {}, {}, BoatRaceConstants::RewardBoxSkin(*place))
                            .For(TextIdFn::Place(*place)));
    Competitions::Of(app).SendTracks(eventMeta, session.groupId.value_or(""), session.scoreStamps);
}

// ---- screens

void BoatRaceCtl::OnEventBtnClick() {
    Sounds::PlayClick();
    const BoatRaceState state = GetState();
    if (state == BoatRaceState::active || state == BoatRaceState::postActive) ShowMainPopup();
    else OpenStartPopup(state == BoatRaceState::notStarted ? BoatRaceStartType::start : BoatRaceStartType::end);
}
void BoatRaceCtl::ShowMainPopup() { taskManager.Enqueue(Templates::Create<BoatRaceLeaderboardPopup>().Init(shared_from_this())); }
void BoatRaceCtl::OpenStartPopup(BoatRaceStartType type) {
    taskManager.Enqueue(Templates::Create<BoatRaceStartPopup>().Init(shared_from_this(), type));
}
void BoatRaceCtl::ShowNoInternet() { CompetitionUi::ShowNoInternet(app, TextId::BoatRace_title); }
ExtraPanel* BoatRaceCtl::CreateExtraPanel(Transform& parent) {
    if (GetState() == BoatRaceState::finished) return nullptr;
    return &Templates::Create<BoatRacePanel>(Templates::Under(parent)).Init(shared_from_this());
}
