#include "bench/app/CompetitionScreens.h"
#include <cstdio>
#include "bench/OwnWork.h"
#include "commands/families/Adm.h"
#include "commands/families/BoatRaceCommands.h"
#include "commands/families/EventLifecycle.h"
#include "commands/families/Leagues.h"
#include "commands/families/TownCommands.h"
#include "competitions/BoatRacePopup.h"
#include "competitions/Competitions.h"
#include "competitions/TntLeaderboard.h"
#include "foundation/EvtType.h"
#include "tests/helpers/FreshDataFolder.h"
#include "tests/helpers/ScriptedPlayer.h"

static bool Print(const char* what, double slowest) {
    std::printf("%s: slowest frame %.1f ms of CPU time (under 2)\n", what, slowest);
    return slowest < 2;
}

// Begins an event as the developer console does.
static const BundleEventMeta& Begin(Game& game, int id, EvtType type) {
    const DateTime now = ServerTime::GetUtcNow();
    BundleEventMeta meta{.id = id,
                         .fake = true,
                         .tpe = type,
                         .name = EnumName(type),
                         .start = now,
                         .pass = now + TimeSpan::FromDays(3),
                         .end = now + TimeSpan::FromDays(4)};
    const UnresolvedRewardList coins({ItemReward::Coins(50)}, {});
    if (type == EvtType::tournament)
        meta.tournament = Tournament{
            .kind = 1,
            .groupSize = 500,
            .target = TournamentTarget::bombBonus,
            .minGoal = GoalReward{30, coins},
            .personalGoals = {{100, coins}},
            .groupGoals = {{1'000'000, coins}},
            .leagues = {{.num = 1, .placeUp = 10, .rewards = {{1, 3, coins}}}},
        };
    game.commandsOld.Execute(ActivateBundleEventCommand{meta});
    return game.liveEvents.loaded->emplace_back(meta);
}

static double FlickThroughTable(Game& game, UITaskManager& tasks) {
    const BundleEventMeta meta = Begin(game, -701, EvtType::tournament);
    game.commands.ExecuteOrFail(ServerAssignTntGroupCommand{meta.id, 1});
    game.commandsOld.Execute(
        TransferTournamentGoalRewardsCommand{{ItemReward::Coins(1)}, game.playerProxy.Get().bundleEvents.Get(meta.id), 30});
    GroupTable rows{{.userId = game.playerProxy.Get().userId}};
    for (int i = 1; i < 500; ++i) rows.push_back({.userId = fmt::format("rival-{}", i), .score = 600 - i});
    Competitions::Of(game.app).Fake(meta).SetTable(rows);
    const auto ctl = std::make_shared<TournamentCtl>(game.app, tasks, meta);
    tasks.EnqueueNullable(ctl->LeaderboardPopup());
    for (int i = 0; i < 60 * 4; ++i) SilentWindow::Frame();

    auto& table = *World::FindFirst<TntLeaderboardPopup>()->table;
    const Vec2 middle = Hand::PlaceOf(*table.scroll);
    double slowest = 0;
    for (int flick = 0; flick < 100 && table.scroll->content->AnchoredPosition().y > 0; ++flick) {
        Pointer::Down(middle + Vec2(0, 250));
        for (int i = 1; i <= 5; ++i) {
            Pointer::Move(middle + Vec2(0, 250 - 100.0f * static_cast<float>(i)));
            slowest = std::max(slowest, SilentWindow::Frame());
        }
        Pointer::Up(middle - Vec2(0, 250));
        for (int i = 0; i < 20; ++i) slowest = std::max(slowest, SilentWindow::Frame());
    }
    if (const size_t made = table.scroll->content->Children().size(); made < rows.size())
        throw Error(fmt::format("Only {} of {} rows were shown", made, rows.size()));
    return slowest;
}

static double SailHome(Game& game, UITaskManager& tasks) {
    const BundleEventMeta meta = Begin(game, -601, EvtType::boatRace);
    game.commands.ExecuteOrFail(BRCreateSessionCommand{meta.id, "1", ServerTime::GetUtcNow(), BoatRaceStartContext::manual});
    const auto ctl = std::make_shared<BoatRaceCtl>(game.app, tasks, meta);
    GroupTable rows{{.userId = game.playerProxy.Get().userId}};
    for (int i = 1; i < 5; ++i) rows.push_back({.userId = fmt::format("rival-{}", i)});
    auto show = [&](int score) {
        for (auto& row : rows) row.score = score;
        Competitions::Of(game.app).Fake(meta).SetTable(rows);
        ctl->ShowMainPopup();
    };
    show(0);
    for (int i = 0; i < 60 * 2; ++i) SilentWindow::Frame();
    World::FindFirst<BoatRaceLeaderboardPopup>()->HideAndClose();
    for (int i = 0; i < 60; ++i) SilentWindow::Frame();
    for (int i = 0; i < 15; ++i) game.commands.ExecuteOrFail(BRAddScoreCommand{meta.id, 1, ServerTime::GetUtcNow()});
    show(15);
    for (int i = 0; i < 60; ++i) SilentWindow::Frame();
    double slowest = 0;
    for (int i = 0; i < 60 * 8; ++i) slowest = std::max(slowest, SilentWindow::Frame());
    if (World::FindFirst<BoatRaceLeaderboardPopup>()->self->boatSlider->value < 1) throw Error("The boats haven't reached the finish");
    return slowest;
}

bool ShowCompetitions() {
    const SilentWindow window;
    const FreshDataFolder data;
    Game game;
    game.Start();
    ScriptedPlayer hand(game);
    hand.Tap(*hand.Wait<AppStartGDPRScreen>().acceptBtn);
    hand.Wait("the start screen", [] { return World::FindFirst<AppStartScreen>(); });
    game.commands.ExecuteOrFail(AdmSetCampaignProgressCommand{40});
    game.commands.ExecuteOrFail(AssignLevelToBuildingCommand{TownInfos::firstBuildingId});
    game.liveEvents.loaded.emplace();
    game.townScenes.LoadSceneIfNotLoaded();
    hand.ToMap();
    hand.Rest();
    UITaskManager& tasks = hand.Wait<TownMain>().taskManager;
    const bool isTableSmooth = Print("leaderboard of 500 rows", FlickThroughTable(game, tasks));
    const bool isRaceSmooth = Print("boat race under sail", SailHome(game, tasks));
    Content::Forget();
    World::Clear();
    return isTableSmooth && isRaceSmooth;
}
