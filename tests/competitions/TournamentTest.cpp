#include "commands/families/Adm.h"
#include "competitions/CompetitionUi.h"
#include "competitions/TntLeaderboard.h"
#include "events/core/BundleEventManager.h"
#include "events/core/EventActivation.h"
#include "tests/competitions/CompetitionsWorld.h"
#include "tests/helpers/WithSettings.h"
#include "ui/events/UIEvents.h"
#include "ui/rewards/PrizeBoxes.h"
#include "ui/services/Town.h"

struct CupWorld : CompetitionsWorld {
    explicit CupWorld(Rivals who) : CompetitionsWorld(who) { ctl = std::make_shared<TournamentCtl>(app, tasks, Meta(cupId)); }
    int Id() const { return ctl->eventMeta.id; }
    void Score(int more) { player.commandsOld.Execute(UpdateTOScoreCommand{Id(), more}); }
    const EventState& State() const { return player.player().bundleEvents.Get(Id()); }
    // The popup that the player sees.
    CommonPopup* Running() {
        for (auto* popup : World::FindAll<CommonPopup>())
            if (popup->State() == UITaskState::running) return popup;
        return nullptr;
    }
    template<class T> T& Wait(float seconds = 12) {
        for (float passed = 0; passed < seconds; passed += 0.1f) {
            if (T* found = dynamic_cast<T*>(Running())) return *found;
            Run(0.1f);
        }
        FAIL("There is no " << TypeName<T>() << " but " << (Running() ? Running()->Type().name : "nothing"));
        throw Error("");
    }
    void TakeBox() {
        auto& box = Wait<BlueBoxRewardsScreen>();
        Run(3);
        box.okBtn->onClick();
        Run(0.6f);
    }
    void Others(int count, int best) {
        GroupTable rows{{.userId = player.player().userId, .score = ctl->Score()}};
        for (int i = 0; i < count; ++i) rows.push_back({.userId = fmt::format("r{}", i), .score = std::max(best - i * 5, 0)});
        Competitions::Of(app).Fake(ctl->eventMeta).SetTable(rows);
    }
    SceneObject& screen = SceneObject::New("Screen");
    UITaskManager tasks{*screen.transform};
    std::shared_ptr<TournamentCtl> ctl;
};

TEST_CASE("Reaching the first goal leads the player into the tournament, step by step") {
    CupWorld world(CompetitionsWorld::Rivals::ofConsole);
    world.Score(20);
    CHECK_FALSE(world.ctl->MaybeOpenFirstPopups());
    world.ctl->OnEventBtnClick();
    struct : TownScreen {
        void OpenBuildingAvailablePopup(int) override { ++levels; }
        int levels = 0;
    } town;
    world.app.Register<TownScreen>(town);
    world.Wait<TntMinGoalTaskPopup>().continueBtn->onClick();
    world.Run(1);
    CHECK_FALSE(world.Running());
    CHECK(town.levels == 1); // "Play" leads to a level
    world.Score(15);
    world.player.commands.ExecuteOrFail(ServerAssignTntGroupCommand{world.Id(), 1});
    world.Others(20, 200);
    const int coins = world.player.player().items.GetCoins();
    world.tasks.EnqueueNullable(world.ctl->MaybeOpenFirstPopups());
    auto& goal = world.Wait<TntMinGoalTaskPopup>();
    goal.closeBtn->onClick(); // an impatient tap, while the prize is still on its way
    auto isBeforeButton = [&] { return goal.continueBtn->GetRectTransform().ContainsWorldPoint(goal.prizeIcon->transform->Position()); };
    for (int i = 0; i < 60 && !isBeforeButton(); ++i) world.Frame();
    CHECK(Pointer::HitsAt(goal.prizeIcon->transform->Position()).at(0) == goal.prizeIcon.get()); // the button doesn't hide the prize
    world.TakeBox();
    CHECK(world.player.player().items.GetCoins() == coins + 50);
    CHECK(world.State().rewardsTaken == std::vector<int>{30});
    world.Wait<TntTutorialBasicPopup>().continueBtn->onClick();
    world.Wait<TntLeaderboardPopup>();
    CHECK_FALSE(world.ctl->MaybeOpenFirstPopups());
}

TEST_CASE("The popup of the first goal opens by itself only if the group's table is available") {
    for (bool isThere : {false, true}) {
        CAPTURE(isThere);
        CupWorld world(CompetitionsWorld::Rivals::onServer);
        world.Score(40);
        world.player.commands.ExecuteOrFail(ServerAssignTntGroupCommand{world.Id(), 12});
        world.web.On("POST https://game/tnt-group-scores",
                     isThere ? WebReply{.body = R"({"scores":{"a":50,"u1":40}})"} : WebReply{.status = 502});
        world.web.On("POST https://game/tnt-group-players", {.body = R"({"players":{"a":{"nick":"A"},"u1":{"nick":"Me"}}})"});
        world.EnterTown(world.screen, world.tasks);
        CHECK_FALSE(World::FindFirst<BundleEventCtl>()->MaybeShowNextPopupTask()); // the group's table is still on its way
        world.Run(12);
        CHECK((dynamic_cast<TntMinGoalTaskPopup*>(world.Running()) || dynamic_cast<BlueBoxRewardsScreen*>(world.Running())) == isThere);
        CHECK(World::FindFirst<TournamentEventBtn>()->exclamationMark->IsActive() != isThere);
        World::Clear();
    }
}

TEST_CASE("A player who taps the button before the first goal's popup opens by itself sees that popup only once") {
    CupWorld world(CompetitionsWorld::Rivals::onServer);
    world.Score(40);
    world.player.commands.ExecuteOrFail(ServerAssignTntGroupCommand{world.Id(), 12});
    world.web.On("POST https://game/tnt-group-scores", {.body = R"({"scores":{"a":50,"u1":40}})"}, 1);
    world.web.On("POST https://game/tnt-group-players", {.body = R"({"players":{"a":{"nick":"A"},"u1":{"nick":"Me"}}})"});
    world.EnterTown(world.screen, world.tasks);
    CHECK_FALSE(World::FindFirst<BundleEventCtl>()->MaybeShowNextPopupTask());
    world.Run(0.3f);
    World::FindFirst<TournamentEventBtn>()->onClick();
    world.TakeBox();
    world.Wait<TntTutorialBasicPopup>().continueBtn->onClick();
    world.Wait<TntLeaderboardPopup>().closeBtn->onClick();
    world.Run(1);
    CHECK_FALSE(world.Running());
}

TEST_CASE("A mark on the button shows that a prize is waiting, for the first goal, another goal or the final place") {
    CupWorld world(CompetitionsWorld::Rivals::ofConsole);
    world.player.commands.ExecuteOrFail(BundleEventPopupShownCommand{world.Id(), ServerTime::GetUtcNow()});
    auto& button = Templates::Create<TournamentEventBtn>();
    button.Init(world.app, world.tasks, world.ctl->eventMeta, false);
    for (bool isReached : {false, true}) {
        world.Score(isReached ? 15 : 20); // 20 points, then 35 in all; the first goal needs 30
        world.Run(1.1f);
        CHECK(button.exclamationMark->IsActive() == isReached);
    }
    world.player.commands.ExecuteOrFail(ServerAssignTntGroupCommand{world.Id(), 1});
    auto take = [&](int goal) {
        world.player.commandsOld.Execute(TransferTournamentGoalRewardsCommand{{ItemReward::Coins(1)}, world.State(), goal});
        world.Run(1.1f);
    };
    take(30);
    CHECK_FALSE(button.exclamationMark->IsActive());
    world.Score(70); // more than 100 points now: a personal goal is reached
    world.Run(1.1f);
    CHECK(button.exclamationMark->IsActive());
    take(100);
    CHECK_FALSE(button.exclamationMark->IsActive());
    world.CompetitionsWorld::Wait(TimeSpan::FromDays(3.1));
    world.Run(1.1f);
    CHECK(button.exclamationMark->IsActive());
}

TEST_CASE("The leaderboard shows the player's rise, opens the boxes of goals, gives the final prize and leads to a higher league") {
    CupWorld world(CompetitionsWorld::Rivals::ofConsole);
    world.Score(200);
    world.player.commands.ExecuteOrFail(ServerAssignTntGroupCommand{world.Id(), 1});
    world.player.commandsOld.Execute(TransferTournamentGoalRewardsCommand{{ItemReward::Coins(1)}, world.State(), 30});
    world.player.commandsOld.Execute(UpdatePlayerPositionCommand{15, world.Id()});
    world.Others(40, 210); // two rivals are better, one has the same score
    const int coins = world.player.player().items.GetCoins();
    auto earned = [&] { return world.player.player().items.GetCoins() - coins; };

    world.ctl->OnEventBtnClick();
    auto& board = world.Wait<TntLeaderboardPopup>();
    world.Run(0.2f);
    world.TakeBox(); // the box for the goal of 100; the next one is for exactly 200
    CHECK(world.ctl->Active()->oldPersonalScore == 100);
    world.TakeBox();
    world.TakeBox(); // the box for the group's goal of 1,000
    CHECK(earned() == 150);
    world.Run(4);
    CHECK(world.Running() == &board);
    CHECK(board.personalGoal->goalCountTxt->Text() == "200/300");
    CHECK(world.ctl->Active()->position == 3);
    CHECK(board.table->VisibleOwnRow().placeTxt->Text() == "4");
    CHECK(board.table->VisibleOwnRow().playerName->Text() == "You"); // no name chosen yet
    CHECK(board.table->VisibleOwnRow().leagueIcon->sprite == TournamentLooks::League(2, false));
    board.closeBtn->onClick();
    world.Run(1);
    CHECK_FALSE(world.State().finished);

    // After the end of the event, the rivals' latest scores decide which place the player gets.
    world.CompetitionsWorld::Wait(TimeSpan::FromDays(3.1));
    world.Others(40, 205); // one rival is better, one has the same score
    world.ctl->OnEventBtnClick();
    auto& end = world.Wait<TntLeaderboardPopup>();
    world.TakeBox(); // the silver box for third place
    CHECK(earned() == 200);
    world.Run(4);
    REQUIRE(world.Running() == &end);
    end.closeBtn->onClick();
    CHECK(world.State().finished);
    CHECK(world.ctl->LeagueNum() == 2);
    auto& league = world.Wait<TntLeaguePopup>();
    CHECK(league.leagueName->Text() == "Crabs");
    league.okBtn->onClick();
    world.Run(1);
    CHECK_FALSE(World::FindFirst<TntLeaguePopup>(true));
}

TEST_CASE("The player's row climbs to the top in two seconds, however many others it overtakes") {
    CupWorld world(CompetitionsWorld::Rivals::ofConsole);
    world.Score(500);
    world.player.commands.ExecuteOrFail(ServerAssignTntGroupCommand{world.Id(), 1});
    world.Others(49, 400);
    CompetitionUi::PrepareCompetitors(world.app, world.ctl->LastTable());
    TntTable& table = *Templates::Create<TntLeaderboardPopup>().Init(world.ctl).table;
    table.Show(world.ctl, world.ctl->LastTable(), 49);
    const Pending<> climb = world.owner.Start(table.Climb());
    world.Run(2.1f);
    CHECK(climb.IsDone());
}

TEST_CASE("A developer's changes in the console apply immediately, except in popups that are already open") {
    CupWorld world(CompetitionsWorld::Rivals::ofConsole);
    world.Score(40);
    world.player.commands.ExecuteOrFail(ServerAssignTntGroupCommand{world.Id(), 1});
    world.player.commandsOld.Execute(TransferTournamentGoalRewardsCommand{{ItemReward::Coins(1)}, world.State(), 30});
    world.Others(5, 30);
    world.EnterTown(world.screen, world.tasks);
    world.CompetitionsWorld::Wait(TimeSpan::FromMinutes(1));
    World::FindFirst<TournamentEventBtn>()->onClick();
    auto& board = world.Wait<TntLeaderboardPopup>();
    for (BundleEventMeta& meta : *world.player.liveEvents.loaded) meta.pass = world.Now() - TimeSpan::FromSeconds(1);
    for (auto* button : World::FindAll<EventBtn>()) button->UpdateState();
    World::FindFirst<BundleEventCtl>()->UpdateFromAdm();
    world.Run(6);
    board.closeBtn->onClick();
    world.Run(1);
    CHECK_FALSE(world.State().finished);
    World::FindFirst<TournamentEventBtn>()->onClick();
    world.Wait<TntLeaderboardPopup>();
    world.TakeBox(); // the box for the first place
    for (BundleEventMeta& meta : *world.player.liveEvents.loaded)
        if (meta.tournament) meta.tournament->minGoal->goal = 0;
    World::FindFirst<TournamentEventBtn>()->UpdateState();
    World::FindFirst<BundleEventCtl>()->UpdateFromAdm();
    world.Run(0.1f);
    CHECK_FALSE(World::FindFirst<TournamentEventBtn>());
}

TEST_CASE("A tournament that the server has extended doesn't end at the time known from the last visit") {
    CupWorld world(CompetitionsWorld::Rivals::onServer);
    world.Score(40);
    world.player.commands.ExecuteOrFail(ServerAssignTntGroupCommand{world.Id(), 12});
    world.player.commandsOld.Execute(TransferTournamentGoalRewardsCommand{{ItemReward::Coins(1)}, world.State(), 30});
    world.web.On("POST https://game/tnt-group-scores", {.body = R"({"scores":{"a":50,"u1":40}})"});
    world.web.On("POST https://game/tnt-group-players", {.body = R"({"players":{"a":{"nick":"A"},"u1":{"nick":"Me"}}})"});
    world.CompetitionsWorld::Wait(TimeSpan::FromDays(3.1));
    world.EnterTown(world.screen, world.tasks);
    world.Run(1);

    const WithSettings server([](GameSettings& settings) { settings.eventsUrl = "https://events"; });
    auto day = [&](double fromNow) { return (world.Now() + TimeSpan::FromDays(fromNow)).ToString(); };
    world.web.On("GET https://events/events.json", {.body = fmt::format(R"({{"events":[{{"id":{},"name":"cup","tpe":"tournament",
        "start":"{}","pass":"{}","end":"{}","tournament":{{"kind":1,"groupSize":50,"target":"bombBonus","minGoal":{{"goal":30,"rewards":[]}},
        "leagues":[{{"num":1,"placeUp":10,"rewards":[]}}]}}}}]}})",
                                                                        cupId, day(-3.1), day(1), day(3))});
    BundleEventManager manager(world.app);
    manager.StartMetaLoader();
    world.Run(1);
    World::FindFirst<TournamentEventBtn>()->onClick();
    auto& board = world.Wait<TntLeaderboardPopup>();
    world.Run(6);
    CHECK(board.timer->Text() != "Finished");
    board.closeBtn->onClick();
    world.Run(1);
    CHECK_FALSE(world.State().finished);
}

TEST_CASE("The next tournament starts while the previous one's prizes are waiting, and appears once they are taken") {
    for (bool hasJoined : {false, true}) {
        CAPTURE(hasJoined);
        CupWorld world(CompetitionsWorld::Rivals::ofCalendar);
        world.player.commands.ExecuteOrFail(AdmSetCampaignProgressCommand{9});
        const int next = cupId + 1;
        BundleEventMeta meta = world.Meta(cupId);
        meta.id = next;
        meta.start = meta.pass;
        meta.pass = meta.end;
        meta.end = meta.end + TimeSpan::FromDays(3);
        world.player.liveEvents.loaded->push_back(meta);
        world.Score(hasJoined ? 40 : 20); // the first goal needs 30
        if (hasJoined) world.player.commandsOld.Execute(TransferTournamentGoalRewardsCommand{{ItemReward::Coins(1)}, world.State(), 30});
        world.CompetitionsWorld::Wait(TimeSpan::FromDays(4));
        EventActivation::ActivateAllBundleEvents(world.app);
        CHECK(world.player.player().bundleEvents.Contains(next));

        world.EnterTown(world.screen, world.tasks);
        auto shown = [&] {
            std::vector<int> ids;
            for (auto* button : World::FindAll<TournamentEventBtn>()) ids.push_back(button->Meta().id);
            return ids;
        };
        CHECK(shown() == std::vector{hasJoined ? cupId : next});
        EventActivation::ActivateAllBundleEvents(world.app);
        CHECK(std::ranges::count(world.lines, hasJoined
                                                  ? "Competitions: Not activating second tournament with the same kind 1: 702:tournament"
                                                  : "Competitions: Not activating passed tournament without group: 701:tournament") == 1);
        world.player.commands.ExecuteOrFail(AdmEventStateCommand{cupId, [](Player&, EventState& state) { state.finished = true; }});
        world.Run(1.1f);
        EventActivation::ActivateAllBundleEvents(world.app);
        CHECK(shown() == std::vector{next});
        World::Clear();
    }
}

TEST_CASE("A player who reaches the first goal on the last evening gets its gift and the group's prize afterwards") {
    CupWorld world(CompetitionsWorld::Rivals::ofCalendar);
    world.Score(30); // exactly as many points as the first goal needs
    world.CompetitionsWorld::Wait(TimeSpan::FromDays(3.1));
    world.EnterTown(world.screen, world.tasks);
    CHECK_FALSE(World::FindFirst<TournamentEventBtn>()); // no button, because the player has no group yet
    EventActivation::ActivateAllBundleEvents(world.app);
    EventActivation::ActivateAllBundleEvents(world.app);
    world.Run(1.1f);
    REQUIRE(World::FindFirst<TournamentEventBtn>());
    const int coins = world.player.player().items.GetCoins();
    World::FindFirst<TournamentEventBtn>()->onClick();
    world.TakeBox();
    CHECK(world.player.player().items.GetCoins() == coins + 50);
    world.Wait<TntTutorialBasicPopup>().continueBtn->onClick();
    auto& board = world.Wait<TntLeaderboardPopup>();
    CHECK(world.ctl->LeagueNum() == 1);
    world.Run(20);
    while (world.Running() && world.Running() != &board) {
        world.TakeBox();
        world.Run(12);
    }
    CHECK(world.player.player().items.GetCoins() == coins + 100);
    board.closeBtn->onClick();
    CHECK(world.State().finished);
}

TEST_CASE("A tournament works without personal goals, group goals and a first goal") {
    CupWorld world(CompetitionsWorld::Rivals::ofConsole);
    BundleEventMeta meta = world.ctl->eventMeta;
    meta.tournament->personalGoals.clear();
    meta.tournament->groupGoals.clear();
    meta.tournament->minGoal = GoalReward{1, {}}; // the value that is read from a file without a first goal
    world.ctl = std::make_shared<TournamentCtl>(world.app, world.tasks, meta);
    world.Score(1);
    world.player.commands.ExecuteOrFail(ServerAssignTntGroupCommand{world.Id(), 1});
    world.Others(5, 30);
    world.ctl->OnEventBtnClick();
    world.Wait<TntTutorialBasicPopup>().continueBtn->onClick(); // no box, because it would be empty
    auto& board = world.Wait<TntLeaderboardPopup>();
    world.Run(6);
    CHECK(world.Running() == &board);
    CHECK_FALSE(board.personalGoal->object->IsActive());
    CHECK(board.table->VisibleOwnRow().placeTxt->Text() == "6");
}

TEST_CASE("If a cheater with the same score is left out, an honest rival takes the place in front of the player") {
    const GroupTable table{{.userId = "cheater", .cheater = true, .score = 50},
                           {.userId = "me", .score = 50},
                           {.userId = "b", .score = 50},
                           {.userId = "c", .score = 9}};
    auto order = [&](const std::string& ownId) {
        std::string ids;
        for (auto& row : TournamentRules::WithoutCheaters(table, ownId)) ids += row.userId + " ";
        return ids;
    };
    CHECK(order("me") == "b me c ");
    CHECK(order("cheater") == "cheater me b c ");
}

TEST_CASE("A tournament ends and gives its prizes only with a table from after its end") {
    CupWorld world(CompetitionsWorld::Rivals::onServer);
    world.Score(40);
    world.player.commands.ExecuteOrFail(ServerAssignTntGroupCommand{world.Id(), 12});
    world.player.commandsOld.Execute(TransferTournamentGoalRewardsCommand{{ItemReward::Coins(1)}, world.State(), 30});
    int status = 200;
    world.web.On("POST https://game/tnt-group-scores", [&](auto&) {
        return WebReply{.result = status == 200 ? WebResult::success : WebResult::protocolError,
                        .status = status,
                        .body = R"({"scores":{"a":50,"u1":40}})"};
    });
    world.web.On("POST https://game/tnt-group-players", {.body = R"({"players":{"a":{"nick":"A"},"u1":{"nick":"Me"}}})"});
    world.CompetitionsWorld::Wait(world.ctl->eventMeta.pass - world.Now() - TimeSpan::FromMinutes(5));
    CHECK(world.Ask(cupId, 40, {}, "12") == "50 (40)");
    world.CompetitionsWorld::Wait(TimeSpan::FromMinutes(2));
    status = 502;
    world.ctl->OnEventBtnClick();
    auto& before = world.Wait<TntLeaderboardPopup>();
    world.Run(6);
    CHECK_FALSE(before.loadingIcon->IsActive()); // before the event's end, the last valid table is shown
    before.closeBtn->onClick();
    world.Run(1);
    world.CompetitionsWorld::Wait(TimeSpan::FromMinutes(3));
    world.ctl->OnEventBtnClick();
    auto& board = world.Wait<TntLeaderboardPopup>();
    world.Run(6);
    CHECK(board.loadingIcon->IsActive());
    board.closeBtn->onClick();
    world.Run(1);
    CHECK_FALSE(world.State().finished);
    CHECK_FALSE(world.Running());
}

TEST_CASE("A table requested before the end gives no prize, however late it arrives") {
    CupWorld world(CompetitionsWorld::Rivals::onServer);
    world.Score(40);
    world.player.commands.ExecuteOrFail(ServerAssignTntGroupCommand{world.Id(), 12});
    world.player.commandsOld.Execute(TransferTournamentGoalRewardsCommand{{ItemReward::Coins(1)}, world.State(), 30});
    int others = 30;
    world.web.On("POST https://game/tnt-group-scores", [&](auto&) {
        // The event ends before the reply arrives.
        if (others == 30) world.CompetitionsWorld::Wait(TimeSpan::FromMinutes(1));
        return WebReply{.status = 200, .body = fmt::format(R"({{"scores":{{"a":{},"u1":40}}}})", others)};
    });
    world.web.On("POST https://game/tnt-group-players", {.body = R"({"players":{"a":{"nick":"A"},"u1":{"nick":"Me"}}})"});
    world.CompetitionsWorld::Wait(world.ctl->eventMeta.pass - world.Now() - TimeSpan::FromSeconds(10));
    const int coins = world.player.player().items.GetCoins();
    world.ctl->OnEventBtnClick();
    auto& early = world.Wait<TntLeaderboardPopup>();
    world.Run(6);
    CHECK(early.table->VisibleOwnRow().placeTxt->Text() == "1");
    early.closeBtn->onClick();
    world.Run(1);
    CHECK_FALSE(world.State().finished);
    CHECK(world.player.player().items.GetCoins() == coins);

    others = 50;
    world.ctl->OnEventBtnClick();
    auto& end = world.Wait<TntLeaderboardPopup>();
    world.TakeBox();
    CHECK(end.table->VisibleOwnRow().placeTxt->Text() == "2");
    end.closeBtn->onClick();
    CHECK(world.State().finished);
}

TEST_CASE("A player who is moved to another group sees its table immediately, even if the old one is still on its way") {
    for (auto [patience, readsHelp] : {std::pair(0.1f, false), {5.0f, false}, {5.0f, true}}) {
        CAPTURE(patience);
        CAPTURE(readsHelp);
        CupWorld world(CompetitionsWorld::Rivals::onServer);
        world.Score(40);
        world.player.commands.ExecuteOrFail(ServerAssignTntGroupCommand{world.Id(), 12});
        world.player.commandsOld.Execute(TransferTournamentGoalRewardsCommand{{ItemReward::Coins(1)}, world.State(), 30});
        auto answer = [](const WebRequest& request) {
            const bool isOld = request.body.find(R"("groupId":"12")") != std::string::npos;
            return WebReply{.status = 200, .body = isOld ? R"({"scores":{"a":50,"u1":40}})" : R"({"scores":{"b":20,"u1":40}})"};
        };
        world.web.On("POST https://game/tnt-group-scores", answer, 1);
        world.web.On("POST https://game/tnt-group-players", {.body = R"({"players":{"a":{"nick":"A"},"b":{"nick":"B"},"u1":{}}})"});
        world.ctl->OnEventBtnClick();
        auto& board = world.Wait<TntLeaderboardPopup>();
        world.Run(patience);
        CHECK(board.loadingIcon->IsActive() == (patience < 1));
        if (readsHelp) {
            board.infoBtn->onClick();
            world.Run(0.5f);
        }
        world.player.commands.ExecuteOrFail(ServerAssignTntGroupCommand{world.Id(), 13});
        UIEventManager::OnEvent(GroupSetEvent());
        if (readsHelp) world.Wait<TntTutorialBasicPopup>().HideAndClose();
        world.Run(6);
        CHECK_FALSE(board.loadingIcon->IsActive());
        CHECK(board.table->VisibleOwnRow().placeTxt->Text() == "1");
    }
}

TEST_CASE("Every lesson about tournaments closes with the cross in its corner, too") {
    CupWorld world(CompetitionsWorld::Rivals::ofConsole);
    for (const char* lesson : {"TntTutorialGoalsPersonalPopup", "TntTutorialGoalsGroupPopup", "TntTutorialLeaguePopup"}) {
        CAPTURE(lesson);
        const Ref<CommonPopup> popup = TntTutorialStepsPopup::Create(lesson, TournamentTarget::bombBonus);
        world.tasks.Enqueue(*popup);
        world.Run(1);
        popup->root->object->Find("closeBtn")->Need<Btn>().Press();
        world.Run(1);
        CHECK_FALSE(popup);
    }
}

TEST_CASE("A player who opens the help while a box is on its way gets the box afterwards, once") {
    CupWorld world(CompetitionsWorld::Rivals::ofConsole);
    world.Score(120);
    world.player.commands.ExecuteOrFail(ServerAssignTntGroupCommand{world.Id(), 1});
    world.player.commandsOld.Execute(TransferTournamentGoalRewardsCommand{{ItemReward::Coins(1)}, world.State(), 30});
    world.Others(5, 100);
    const int coins = world.player.player().items.GetCoins();
    world.ctl->OnEventBtnClick();
    auto& board = world.Wait<TntLeaderboardPopup>();
    const Vec3 boxPlace = board.personalGoal->goalIcons[0]->transform->LocalPosition();
    for (float seconds : {0.4f, 2.0f, 3.1f}) { // while the box waits, while the bars grow, while the box flies
        world.Run(seconds);
        board.infoBtn->onClick();
        auto& lesson = world.Wait<TntTutorialBasicPopup>();
        world.Run(4);
        CHECK(world.Running() == &lesson);
        CHECK(world.player.player().items.GetCoins() == coins);
        lesson.continueBtn->onClick();
        world.Wait<TntLeaderboardPopup>();
        CHECK((board.personalGoal->goalIcons[0]->transform->LocalPosition() - boxPlace).Length() < 1);
    }
    world.TakeBox();
    world.Run(5);
    CHECK(world.Running() == &board);
    CHECK(world.player.player().items.GetCoins() == coins + 50);
}

TEST_CASE("A player above the tournament's leagues, or above those that have names, plays in the highest one") {
    CupWorld world(CompetitionsWorld::Rivals::ofConsole);
    using News = TournamentRules::LeagueNews;
    for (auto [news, league] : {std::pair(News::up, 8), {News::king, 9}})
        CHECK(Templates::Create<TntLeaguePopup>().Init(news, league).leagueName->Text() == "Whales");
    world.player.commands.ExecuteOrFail(
        AdmUpdateStateCommand{[&](Player& all) { all.tournaments.GetOrAddPersistent(world.ctl->Rules().kind).leagueNum = 9; }});
    for (auto [leagues, highest] : {std::pair(3, "Gulls"), {9, "Whales"}, {0, ""}}) {
        BundleEventMeta meta = world.ctl->eventMeta;
        meta.tournament->leagues.clear();
        for (int num = 1; num <= leagues; ++num) meta.tournament->leagues.push_back({.num = num});
        const auto ctl = std::make_shared<TournamentCtl>(world.app, world.tasks, meta);
        std::string own;
        for (auto* league : Templates::Create<TntTutorialBasicPopup>().Init(ctl).content->object->GetAllInChildren<LeagueItem>())
            if (league->stroke->IsActive() && league->object->IsActive()) own += league->text->Text();
        CHECK(own == highest);
        CHECK(ctl->LeagueNum() == (leagues ? leagues : 9)); // without leagues, the player stays in league 9
    }
}

TEST_CASE("The place in the group decides the prize and the next league") {
    const Tournament cup = CompetitionsWorld::Cup();
    using News = TournamentRules::LeagueNews;
    struct {
        int league, place, step, chest;
        News news;
    } rows[] = {{1, 1, 1, 0, News::up},    {1, 3, 1, 1, News::up},    {1, 11, 0, -1, News::none}, {2, 41, -1, -1, News::down},
                {3, 1, 0, -1, News::king}, {3, 2, 0, -1, News::none}, {9, 50, 0, -1, News::none}};
    for (auto& row : rows) {
        INFO(row.league, " ", row.place);
        const League league = *Leagues::Find(cup, row.league);
        CHECK(TournamentRules::LeagueStep(league, row.place) == row.step);
        CHECK(TournamentRules::ChestOf(league, row.place) == row.chest);
        CHECK(TournamentRules::NewsOf(cup, league, row.place) == row.news);
    }
}
