#include "commands/core/CommandsModule.h"
#include "commands/core/CommandsOldModule.h"
#include "commands/families/EventLifecycle.h"
#include "commands/families/HourCompetitionCommands.h"
#include "commands/families/Leagues.h"
#include "commands/families/Settings.h"
#include "commands/sync/ServerCommands.h"
#include "competitions/BoatRacePopup.h"
#include "competitions/BoatRaceSmallScreens.h"
#include "competitions/Competitions.h"
#include "competitions/HourScreens.h"
#include "competitions/TntLeaderboard.h"
#include "foundation/EvtType.h"
#include "ui/App.h"
#include "ui/Feature.h"

// Events for the pictures of `./run shot`; they began two days ago.

static const BundleEventMeta& SampleEvent(App& app, EvtType type) {
    static int lastId = -9000; // id of the newest sample event; each one gets a new id
    if (!app.player().social.nick) app.commands->ExecuteOrFail(SetSocialDataCommand{18, "Clara"});
    auto& events = app.game->events.loaded;
    if (!events) events.emplace();
    const DateTime now = ServerTime::GetUtcNow();
    BundleEventMeta meta{.id = --lastId,
                         .fake = true,
                         .tpe = type,
                         .name = EnumName(type),
                         .start = now - TimeSpan::FromDays(2),
                         .pass = now + TimeSpan::FromHours(14.5),
                         .end = now + TimeSpan::FromDays(2)};
    if (type == EvtType::hourCompetition) {
        meta.durationMinutes = 60;
        meta.hourCompetition = HourCompetition{HourCompetitionType::rainbowRush};
    }
    if (type == EvtType::tournament) {
        const UnresolvedRewardList some({ItemReward::Coins(200), ItemReward(ItemId::bomb, 2), ItemReward(ItemId::rainbow, 1)}, {});
        meta.tournament = Tournament{
            .kind = 1,
            .groupSize = 50,
            .target = TournamentTarget::bombBonus,
            .minGoal = GoalReward{30, some},
            .personalGoals = {{100, some}, {250, some}, {600, some}},
            .groupGoals = {{2400, some}, {5300, some}, {8700, some}},
        };
        for (int num = 1; num <= 8; ++num)
            meta.tournament->leagues.push_back({num,
                                                num < 8 ? std::optional(10) : std::nullopt,
                                                num > 1 ? std::optional(41) : std::nullopt,
                                                {{1, 1, some}, {2, 2, some}, {3, 3, some}, {4, 10, some}}});
    }
    events->push_back(meta);
    app.commandsOld->Execute(ActivateBundleEventCommand{events->back()});
    return events->back();
}

static std::shared_ptr<BoatRaceCtl> SampleRace(App& app, SceneObject& copy, std::optional<int> score) {
    static std::list<UITaskManager> queues;
    const BundleEventMeta& meta = SampleEvent(app, EvtType::boatRace);
    if (score) {
        app.commands->ExecuteOrFail(BRCreateSessionCommand{meta.id, "1", ServerTime::GetUtcNow(), BoatRaceStartContext::manual});
        if (*score > 0) app.commands->ExecuteOrFail(BRAddScoreCommand{meta.id, *score, ServerTime::GetUtcNow()});
        GroupTable rows;
        for (int one : {14, 9, 6, 3}) rows.push_back({.userId = fmt::format("rival-{}", rows.size()), .score = one});
        Competitions::Of(app).Fake(meta).SetTable(rows);
    }
    return std::make_shared<BoatRaceCtl>(app, queues.emplace_back(copy.Need<Component>()), meta);
}

static std::shared_ptr<HourCompetitionCtl> SampleHour(App& app, SceneObject& copy, std::optional<double> startedMinutesAgo, int score) {
    static std::list<UITaskManager> queues;
    const BundleEventMeta& meta = SampleEvent(app, EvtType::hourCompetition);
    if (startedMinutesAgo) {
        const DateTime start = ServerTime::GetUtcNow() - TimeSpan::FromMinutes(*startedMinutesAgo);
        app.commands->ExecuteOrFail(HCSetGroupCommand{meta.id, "1"});
        app.commands->ExecuteOrFail(StartBundleEventCommand{meta, start});
        app.commands->ExecuteOrFail(HCAddScoreCommand{meta.id, score, ServerTime::GetUtcNow()});
        GroupTable rows;
        for (int one : {348, 215, 160, 74}) rows.push_back({.userId = fmt::format("rival-{}", rows.size()), .score = one});
        Competitions::Of(app).Fake(meta).SetTable(rows);
    }
    return std::make_shared<HourCompetitionCtl>(app, queues.emplace_back(copy.Need<Component>()), meta);
}

static std::shared_ptr<TournamentCtl> SampleTournament(App& app, SceneObject& copy, int score, bool hasJoined) {
    static std::list<UITaskManager> queues;
    const BundleEventMeta& meta = SampleEvent(app, EvtType::tournament);
    app.commandsOld->Execute(UpdateTOScoreCommand{meta.id, score});
    if (hasJoined) {
        app.commands->ExecuteOrFail(ServerAssignTntGroupCommand{meta.id, 1});
        const EventState& state = app.player().bundleEvents.Get(meta.id);
        for (int goal : {30, 100, 2400})
            app.commandsOld->Execute(TransferTournamentGoalRewardsCommand{{ItemReward::Coins(1)}, state, goal});
        GroupTable rows{{.userId = app.player().userId, .score = score}};
        for (int i = 0; i < 49; ++i) rows.push_back({.userId = fmt::format("rival-{}", i), .score = 20 + 310 * 16 / (16 + i)});
        Competitions::Of(app).Fake(meta).SetTable(rows);
    }
    return std::make_shared<TournamentCtl>(app, queues.emplace_back(copy.Need<Component>()), meta);
}
static void FillSteps(SceneObject& copy, App&) { copy.Need<TntTutorialStepsPopup>().Init(TournamentTarget::bombBonus); }

Samples CompetitionSamples() {
    return {
        {"TntLeaderboardPopup",
         [](SceneObject& copy, App& app) { copy.Need<TntLeaderboardPopup>().Init(SampleTournament(app, copy, 214, true)); }},
        {"TntMinGoalTaskPopup",
         [](SceneObject& copy, App& app) { copy.Need<TntMinGoalTaskPopup>().Init(SampleTournament(app, copy, 17, false)); }},
        {"TntTutorialBasicPopup",
         [](SceneObject& copy, App& app) { copy.Need<TntTutorialBasicPopup>().Init(SampleTournament(app, copy, 30, false)); }},
        {"TntTutorialGoalsGroupPopup", FillSteps},
        {"TntTutorialGoalsPersonalPopup", FillSteps},
        {"TntTutorialLeaguePopup", FillSteps},
        {"TntLeaguePopup", [](SceneObject& copy, App&) { copy.Need<TntLeaguePopup>().Init(TournamentRules::LeagueNews::up, 5); }},
        {"HourCompetitionPopup",
         [](SceneObject& copy, App& app) { copy.Need<HourCompetitionPopup>().Init(SampleHour(app, copy, 17.8, 287)); }},
        {"HourCompetitionFinishedPopup",
         [](SceneObject& copy, App& app) { copy.Need<HourCompetitionFinishedPopup>().Init(SampleHour(app, copy, 61, 412)); }},
        {"HourCompetitionStartPopup",
         [](SceneObject& copy, App& app) { copy.Need<HourCompetitionStartPopup>().Init(SampleHour(app, copy, {}, 0), false); }},
        {"HourCompetitionInfoScreen",
         [](SceneObject& copy, App& app) {
             copy.Need<HourCompetitionInfoScreen>().Init(HourCompetitionConfig::Of(SampleEvent(app, EvtType::hourCompetition)));
         }},
        {"HourCompetitionPanel",
         [](SceneObject& copy, App& app) { copy.Need<HourCompetitionPanel>().Init(SampleHour(app, copy, 17.8, 287)); }},
        {"BoatRaceLedearboardPopup",
         [](SceneObject& copy, App& app) { copy.Need<BoatRaceLeaderboardPopup>().Init(SampleRace(app, copy, 12)); }},
        {"BoatRaceStartPopup",
         [](SceneObject& copy, App& app) { copy.Need<BoatRaceStartPopup>().Init(SampleRace(app, copy, {}), BoatRaceStartType::start); }},
        {"BoatRacePanel", [](SceneObject& copy, App& app) { copy.Need<BoatRacePanel>().Init(SampleRace(app, copy, 12)); }}};
}
