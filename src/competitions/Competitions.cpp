#include "competitions/Competitions.h"
#include "commands/sync/SyncProgressManager.h"
#include "competitions/BoatRacePopup.h"
#include "competitions/BoatRaceSmallScreens.h"
#include "competitions/GroupClient.h"
#include "competitions/HourScreens.h"
#include "competitions/Rivals.h"
#include "competitions/TntLeaderboard.h"
#include "events/core/BundleEventCtl.h"
#include "events/core/EventKind.h"
#include "foundation/EvtType.h"
#include "foundation/GameSettings.h"
#include "foundation/Log.h"
#include "ui/App.h"
#include "ui/Feature.h"
#include "ui/adm/AdmServices.h"
#include "ui/events/UIEvents.h"
#include "ui/services/Developers.h"

static const Log logger = Log::create<Competitions>();

// `competitions` is null if this feature isn't registered; then nothing may call Competitions::Of.
struct CompetitionsSlot {
    std::unique_ptr<Competitions> competitions;
};
Competitions& Competitions::Of(const App& app) { return *app.Get<CompetitionsSlot>().competitions; }

Competitions::Competitions(App& app)
    : app(app),
      tournaments(app, "fake-tournament-table.json"),
      hours(app, "fake-hour-competition-table.json"),
      races(app, "fake-boat-race-table.json") {
    Subscribe();
}

GroupService& Competitions::Service(const BundleEventMeta& meta) {
    auto& service = services[{meta.id, meta.tpe}];
    if (service) return *service;
    FakeGroupFile& file = meta.tpe == EvtType::tournament ? tournaments : meta.tpe == EvtType::boatRace ? races : hours;
    if (meta.fake) service = std::make_unique<FakeGroupService>(app, meta, file);
    else if (meta.tpe == EvtType::tournament) service = std::make_unique<TournamentServiceImpl>(app, meta);
    else service = std::make_unique<SmallGroupClient>(app, meta);
    return *service;
}
void Competitions::SendTracks(const BundleEventMeta& meta, const std::string& groupId, const std::vector<ScoreStamp>& tracks) {
    GroupService& service = Service(meta);
    service.Start([](GroupService& service, std::string groupId, std::vector<ScoreStamp> tracks) -> Task<> {
        try {
            co_await service.SendTrackedData(std::move(groupId), std::move(tracks));
        } catch (const Error&) {
            logger.info("The score's history was not sent:", std::current_exception());
        }
    }(service, groupId, tracks));
}
FakeGroupService& Competitions::Fake(const BundleEventMeta& meta) { return dynamic_cast<FakeGroupService&>(Service(meta)); }

// Without a server, the game itself assigns the player to a tournament's group, as soon as the first goal is reached: nobody joins a group
// earlier.
void Competitions::OnUiEvent(const UIEvent& event) {
    const auto* running = event.As<BundleActiveEvent>();
    if (!running || running->tpe != EvtType::tournament || !Rivals::Has(running->activeEvent.meta)) return;
    const BundleEventMeta& meta = running->activeEvent.meta;
    const ActiveTournament* active = app.player().tournaments.GetActive(meta.id);
    if (active && !active->groupId && TournamentRules::HasFirstGoal(meta) && active->score >= meta.tournament->minGoal->goal)
        app.commands->ExecuteOrFail(ServerAssignTntGroupCommand{meta.id, 1});
}

Samples CompetitionSamples();

struct CompetitionsAdmService : AdmCompetitions {
    bool IsAvailable() const override { return true; }
    int GetFakeGroupSize(App& app, const BundleEventMeta& event) override {
        return static_cast<int>(Competitions::Of(app).Fake(event).Rows().size());
    }
    void SetFakeTable(App& app, const BundleEventMeta& event, const GroupTable& rows) override {
        Competitions::Of(app).Fake(event).SetTable(rows);
    }
    AdmSection CreateGroupEditor(App& app, const BundleEventMeta& event, int maxScore) override {
        return [&service = Competitions::Of(app).Fake(event), maxScore] { service.AdmEditFakeGroup(maxScore); };
    }
};

// Logs why an event has no button yet. The screens try again every few seconds, so each reason is logged only once.
static void LogOnce(const BundleEventCtl& hub, LogLevel level, const std::string& reason) {
    if (Competitions::Of(hub.app()).loggedReasons.insert(reason).second) EngineLog::Write(level, "Competitions", reason);
}
// Returns true while the previous event of this type still has a button, because its prize is waiting.
static bool WaitsForPrevious(const BundleEventCtl& hub, const BundleEventMeta& meta, std::string_view name) {
    if (!hub.HasButton(meta.tpe)) return false;
    LogOnce(hub, LogLevel::warning, fmt::format("Cannot add second {} {}, controller already initialized", name, meta.ToString()));
    return true;
}

// An event of the game server needs a player who is registered there. Events of the calendar and of the console (`fake`) don't.
static bool CanBegin(const BundleEventCtl& hub, const BundleEventMeta& meta, std::string_view name) {
    const bool can = meta.fake || hub.app().sync->syncService.GetAuth();
    if (!can) logger.warn(fmt::format("Cannot start real {} {} with  missing auth", name, meta.ToString()));
    return can;
}

static bool BeginHour(BundleEventCtl& hub, const ActiveEventMeta& active) {
    const BundleEventMeta& meta = active.meta;
    const bool isTooLate = meta.IsPassed(ServerTime::GetUtcNow()) && !active.state.GetStarted(meta);
    if (isTooLate || WaitsForPrevious(hub, meta, "hour competition")) return false;
    if (!CanBegin(hub, meta, "hour competition")) return true;
    const bool isActive = StateOfHour(meta, &active.state, ServerTime::GetUtcNow()) == HourCompetitionState::active;
    if (hub.IsWinScreen() && !isActive) return true;
    auto& button = hub.left().CreateAndAddButton<HourCompetitionEventBtn>();
    button.Init(hub.app(), hub.taskManager(), meta);
    if (!hub.IsWinScreen())
        hub.AddedEventPopupTask(meta, [button = Ref<HourCompetitionEventBtn>(button)](const ActiveEventMeta&) {
            return button ? button->MaybeShowStartPopup() : UITaskRef();
        });
    return true;
}

// Next week's tournament begins while this week's prizes are still waiting. So only the older tournament of a series gets a
// button.
static bool HasOlderOfKind(const BundleEventCtl& hub, int kind) {
    return std::ranges::any_of(hub.left().Buttons(), [=](TownBtn* button) {
        auto* cup = dynamic_cast<TournamentEventBtn*>(button);
        return cup && cup->Meta().tournament->kind == kind;
    });
}

// Offers the popup with the prize for the tournament's first goal, which is followed by the group's table. If that table can't be
// loaded, the popup isn't offered, but a tap on the button still opens it.
static Task<> OfferFirstPopups(BundleEventCtl& hub, TournamentEventBtn& button) {
    const auto ctl = button.Ctl(); // the button may get another controller meanwhile
    if (!co_await ctl->InitGroup()) co_return;
    hub.AddedEventPopupTask(button.Meta(), [button = Ref<TournamentEventBtn>(button)](const ActiveEventMeta&) {
        return button ? button->Ctl()->MaybeOpenFirstPopups() : UITaskRef();
    });
}

static bool BeginTournament(BundleEventCtl& hub, const ActiveEventMeta& active) {
    const BundleEventMeta& meta = active.meta;
    if (!TournamentRules::HasFirstGoal(meta)) {
        logger.warn(fmt::format("Tournament {} has no first goal", meta.ToString()));
        return true;
    }
    if (meta.IsPassed(ServerTime::GetUtcNow())) {
        if (hub.IsWinScreen()) return true;
        if (!TournamentRules::HasPlace(meta, active.state, hub.app().player())) {
            LogOnce(hub, LogLevel::info, "Not activating passed tournament without group: " + meta.ToString());
            return false; // the player may still get a group
        }
    }
    if (const int kind = meta.tournament->kind; HasOlderOfKind(hub, kind)) {
        LogOnce(hub, LogLevel::info, fmt::format("Not activating second tournament with the same kind {}: {}", kind, meta.ToString()));
        return false;
    }
    auto& button = hub.left().CreateAndAddButton<TournamentEventBtn>();
    button.Init(hub.app(), hub.taskManager(), meta, hub.IsWinScreen());
    if (!hub.IsWinScreen()) button.Start(OfferFirstPopups(hub, button));
    return true;
}

static bool BeginBoatRace(BundleEventCtl& hub, const ActiveEventMeta& active) {
    const bool isTooLate = active.meta.IsPassed(ServerTime::GetUtcNow()) && !active.state.boatRace.HaveSession();
    if (isTooLate || WaitsForPrevious(hub, active.meta, "boat race")) return false;
    if (!CanBegin(hub, active.meta, "boat race")) return true;
    hub.left().CreateAndAddButton<BoatRaceEventBtn>().Init(hub.app(), hub.taskManager(), active.meta, hub.IsWinScreen());
    return true;
}

// If a server plans the events, only half of the players get hour competitions.
static std::string WhyNoHour(const App& app) {
    const bool isOpen = GameSettings::Get().eventsUrl.empty() || app.Get<AbTestModule>().CanActivateHourCompetition();
    return isOpen ? "" : " not fitting ab test group";
}

// Registers the tournament, the hour competition and the boat race.
static void SetKinds(const App& app) {
    const std::string pictures = "competitions";
    const auto hasRacePrize = [&app](const ActiveEventMeta& active) {
        return BoatRaceRules::PrizePlace(&active.state, app.player().userId) || BoatRaceRules::IsPlaceOpen(&active.state);
    };
    SetEventKind(EvtType::tournament, {.begin = BeginTournament, .severalAtOnce = true, .onWinScreen = true, .pictures = pictures});
    SetEventKind(EvtType::hourCompetition, {.begin = BeginHour, .refusal = WhyNoHour, .onWinScreen = true, .pictures = pictures});
    SetEventKind(EvtType::boatRace, {.begin = BeginBoatRace, .onWinScreen = true, .hasPrize = hasRacePrize, .pictures = pictures});
}

Feature CompetitionsFeature() {
    return {.addComponents =
                ComponentTypes::Add<BoatRaceEventBtn, BoatRaceStartPopup, BoatRaceLeaderboardSmallItem, BoatRacePanel, BoatRaceWinPlate,
                                    BoatRacePlaceMarker, BoatRacePlayerTrack, BoatRaceLeaderboardPopup, HourCompetitionEventBtn,
                                    HourCompetitionLeaderboardItem, HourCompetitionTable, HourCompetitionStartPopup, HourCompetitionPopup,
                                    HourCompetitionFinishedPopup, HourCompetitionInfoScreen, HourCompetitionPanel, TournamentEventBtn,
                                    TntMinGoalTaskPopup, LeagueItem, TntTutorialBasicPopup, TntTutorialStepsPopup, TntLeaguePopup,
                                    TntLeaderboardItem, TntTable, TntGoalProgressView, TntLeaderboardPopup>,
            .samples = CompetitionSamples(),
            .registerServices = [](App& app) {
                SetKinds(app);
                app.Register<CompetitionsSlot>(std::make_shared<CompetitionsSlot>(std::make_unique<Competitions>(app)));
                app.Register<AdmCompetitions>(std::make_shared<CompetitionsAdmService>());
            }};
}
