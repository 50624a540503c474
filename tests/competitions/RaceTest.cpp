#include "commands/families/Adm.h"
#include "competitions/BoatRacePopup.h"
#include "competitions/BoatRaceSmallScreens.h"
#include "competitions/HourScreens.h"
#include "competitions/TntLeaderboard.h"
#include "events/core/EventActivation.h"
#include "tests/competitions/CompetitionsWorld.h"
#include "ui/rewards/PrizeBoxes.h"

// The race, and a screen with a queue of popups.
struct RaceWorld : CompetitionsWorld {
    explicit RaceWorld(Rivals who) : CompetitionsWorld(who) { ctl = std::make_shared<BoatRaceCtl>(app, tasks, Meta(raceId)); }
    template<class T> T* Shown() {
        T* found = World::FindFirst<T>();
        return found && found->State() == UITaskState::running ? found : nullptr;
    }
    void Sail(const std::string& group) {
        player.commands.ExecuteOrFail(BRCreateSessionCommand{ctl->eventMeta.id, group, Now(), BoatRaceStartContext::manual});
    }
    void Win(int levels) {
        for (int i = 0; i < levels; ++i) player.commands.ExecuteOrFail(BRAddScoreCommand{ctl->eventMeta.id, 1, Now()});
    }
    void Others(std::vector<int> scores) {
        GroupTable rows;
        for (int score : scores) rows.push_back({.userId = fmt::format("r{}", rows.size()), .score = score});
        Competitions::Of(app).Fake(ctl->eventMeta).SetTable(rows);
    }
    std::string Update() {
        std::string text = "failed";
        owner.Start(
            [](RaceWorld& world, std::string& text) -> Task<> { text = world.Text(co_await world.ctl->UpdateScore()); }(*this, text));
        Frame();
        return text;
    }
    SceneObject& screen = SceneObject::New("Screen");
    UITaskManager tasks{*screen.transform};
    std::shared_ptr<BoatRaceCtl> ctl;
};

TEST_CASE("A race runs from its start to its prize, which is granted before it is shown") {
    RaceWorld world(CompetitionsWorld::Rivals::ofConsole);
    CHECK(world.ctl->GetState() == BoatRaceState::notStarted);
    world.ctl->OnEventBtnClick();
    world.Run(1);
    auto* start = world.Shown<BoatRaceStartPopup>();
    REQUIRE(start);
    CHECK(start->startBtn->Text() == "Start");
    CHECK_FALSE(start->loadingIcon->IsActive()); // it would cover the button
    start->startBtn->onClick();
    world.Run(2);
    auto* race = world.Shown<BoatRaceLeaderboardPopup>();
    REQUIRE(race);
    CHECK(world.ctl->GetState() == BoatRaceState::active);
    CHECK(race->leaderboardItemsPane->IsActive());
    race->closeBtn->onClick();
    world.Run(1);

    world.Others({15, 12, 6, 5});
    CHECK(world.Update() == "15 12 6 5 (0)");
    world.Win(15);
    CHECK(world.Update() == "15 (15) 12 6 5");
    CHECK(world.ctl->GetState() == BoatRaceState::postActive);
    world.Others({15, 15, 15, 15}); // the others arrive later, so the player keeps the second place
    CHECK(world.Update() == "15 (15) 15 15 15");
    CHECK(world.ctl->GetCachedPlayerPrizePlace() == 2);

    world.ctl->OnEventBtnClick();
    world.Run(10);
    race = world.Shown<BoatRaceLeaderboardPopup>();
    REQUIRE(race);
    REQUIRE(race->claimBtn->object->IsActive());
    // The edge of the screen doesn't cut it off.
    CHECK(race->claimBtn->GetRectTransform().WorldRect().y > 0);
    world.Run(3);                                          // long enough for the boat to stop
    for (Vec2 window : {Vec2{1080, 1920}, {1920, 1080}}) { // the phone is turned
        Screen::SetDeviceSize(window);
        world.Run(0.1f);
        auto placeOf = [](const SceneObject& part) { return part.GetRectTransform().WorldRect(); };
        CHECK(placeOf(*race->descriptionPane).Right() < placeOf(*race->claimBtn->object).x);
        CHECK(placeOf(*race->descriptionTxt->object).Right() < placeOf(*race->descriptionPane).Right());
        const float line = placeOf(*race->self->boatSlider->object).Center().x;
        CHECK(race->self->ship->Position().x > line + 100); // the boat is beyond the finish line, in front of its prize
    }
    const int picks = world.player.player().items.GetAmount(ItemId::pick);
    race->claimBtn->onClick();
    world.Run(0.3f);
    CHECK(world.player.player().items.GetAmount(ItemId::pick) == picks + 1);
    CHECK(world.ctl->GetState() == BoatRaceState::notStarted);
    world.Run(1);
    CHECK(world.Shown<BlueBoxRewardsScreen>());
    world.ctl->ReceiveRewardsAndCloseSession(); // a second call gives nothing
    CHECK(world.player.player().items.GetAmount(ItemId::pick) == picks + 1);
}

TEST_CASE("While no rivals have joined a race, their lanes are empty, and the player arrives first") {
    RaceWorld world(CompetitionsWorld::Rivals::onServer);
    world.Sail("g");
    world.web.On("POST https://game/competition/update/g", {.body = R"({"competitors":[]})"});
    world.Win(15);
    world.ctl->ShowMainPopup();
    world.Run(12);
    auto* race = world.Shown<BoatRaceLeaderboardPopup>();
    REQUIRE(race);
    for (auto& lane : race->opponents) {
        CHECK(lane->jetty->object->IsActiveInTree());
        CHECK_FALSE(lane->hull->object->IsActiveInTree());
        CHECK_FALSE(lane->playerNameTxt->object->IsActiveInTree());
    }
    CHECK(race->claimBtn->object->IsActive());
    CHECK(world.ctl->GetCachedPlayerPrizePlace() == 1);
    world.Wait(TimeSpan::FromMinutes(2));
    // The table is out of date, but a sign of waiting for a newer one would cover the prize.
    CHECK_FALSE(Templates::Create<BoatRacePanel>().Init(world.ctl).loadingIcon->IsActive());
}

TEST_CASE("Boats that have arrived never change places, whatever the server says later") {
    const GroupTable merged = BoatRaceRules::Merge(
        {{.userId = "a", .score = 15}, {.userId = "b", .score = 15}, {.userId = "c", .score = 9}},
        {{.userId = "c", .score = 15}, {.userId = "b", .score = 15}, {.userId = "d", .score = 12}, {.userId = "a", .score = 15}});
    std::string order;
    for (auto& row : merged) order += row.userId;
    CHECK(order == "abcd");
}

TEST_CASE("The race's button requests the final table, even after the event's end, and shows the prize only then") {
    struct {
        std::vector<int> others;
        int hours; // between the arrival and the return to the town
        const char* prize;
    } const cases[] = {{{9, 3, 2, 1}, 1, "chest-gold"}, {{15, 9, 3, 2}, 1, "chest-silver"}, {{9, 3, 2, 1}, 5 * 24, "chest-gold"}};
    for (auto& [others, hours, prize] : cases) {
        CAPTURE(hours);
        RaceWorld world(CompetitionsWorld::Rivals::onServer);
        world.Sail("g");
        auto answer = [&](const std::vector<int>& scores) {
            std::string rows;
            for (int score : scores) rows += fmt::format(R"({}{{"id":"r{}","score":{}}})", rows.empty() ? "" : ",", rows.size(), score);
            return WebReply{.body = R"({"competitors":[)" + rows + "]}"};
        };
        int requests = 0;
        world.web.On("POST https://game/competition/update/g", [&](auto&) {
            return ++requests == 1 ? answer({1, 1, 1, 1}) : requests == 2 ? WebReply{.status = 502} : answer(others);
        });
        world.Win(2);
        CHECK(world.Update() == "(2) 1 1 1 1"); // the player leads after 2 of 15 steps
        world.Win(13);
        world.Wait(TimeSpan::FromHours(hours));
        world.EnterTown(world.screen, world.tasks);
        world.Run(3); // the request for the final table fails
        auto* button = World::FindFirst<BoatRaceEventBtn>();
        REQUIRE(button);
        CHECK_FALSE(button->prizeBox->object->IsActive());
        world.Run(62);
        REQUIRE(World::FindFirst<BoatRaceEventBtn>());
        CHECK(button->prizeBox->object->IsActive());
        CHECK(button->prizeBox->sprite->name == prize);
        World::Clear();
    }
}

TEST_CASE("A race without a prize for the player is over once the player has seen its end") {
    RaceWorld world(CompetitionsWorld::Rivals::ofConsole);
    world.Init(raceId);
    const int id = world.ctl->eventMeta.id;
    world.Sail("1");
    world.player.commands.ExecuteOrFail(BundleEventPopupShownCommand{id, world.Now()});
    world.Win(3);
    world.Others({15, 15, 15, 2});
    world.Wait(TimeSpan::FromHours(1));
    CHECK(world.Update() == "15 15 15 (3) 2");
    CHECK(world.ctl->GetState() == BoatRaceState::postActive);
    world.player.commands.ExecuteOrFail(BundleEventPopupShownCommand{id, world.Now() + TimeSpan::FromSeconds(1)});
    CHECK(world.ctl->GetState() == BoatRaceState::notStarted);
    world.Wait(TimeSpan::FromDays(3.5));
    CHECK(world.ctl->GetState() == BoatRaceState::finished);
    auto& button = Templates::Create<BoatRaceEventBtn>();
    button.Init(world.app, world.tasks, world.ctl->eventMeta, false);
    world.ctl->OpenStartPopup(BoatRaceStartType::end);
    world.Run(1);
    CHECK(button.text->Text() == "Finished");
    CHECK(world.Shown<BoatRaceStartPopup>()->timerTxt->Text() == "Finished");
}

TEST_CASE("The panel beside a level also shows that a decided race has no overtime") {
    RaceWorld world(CompetitionsWorld::Rivals::ofConsole);
    world.Sail("1");
    world.player.commands.ExecuteOrFail(BundleEventPopupShownCommand{-raceId, world.Now()});
    world.Wait(TimeSpan::FromDays(3.5));
    for (int third : {14, 15}) {
        CAPTURE(third);
        world.Others({15, 15, third, 2});
        auto& panel = Templates::Create<BoatRacePanel>().Init(world.ctl);
        world.Run(0.2f);
        CHECK(panel.leaderboardPanel->IsActive());
        CHECK(panel.opponents[0]->placeText->Text() == "1");
        CHECK(panel.opponents[0]->medal->sprite->name == "medal-gold-small");
        CHECK(panel.timerTxt->Text() == (third < 15 ? "Overtime" : "Finished"));
    }
}

TEST_CASE("The next race appears once the previous one's prize is taken") {
    RaceWorld world(CompetitionsWorld::Rivals::ofConsole);
    world.Sail("1");
    world.Run(1);
    world.Others({15, 12, 6, 5});
    world.Win(15);
    world.Update();
    REQUIRE(world.ctl->GetState() == BoatRaceState::postActive);

    world.player.commands.ExecuteOrFail(AdmSetCampaignProgressCommand{40});
    world.CompetitionsWorld::Wait(TimeSpan::FromDays(6));
    BundleEventMeta next = world.Meta(raceId);
    next.id = raceId + 1;
    next.start = world.Now();
    next.pass = next.end = world.Now() + TimeSpan::FromDays(3);
    world.player.liveEvents.loaded->push_back(next);
    EventActivation::ActivateAllBundleEvents(world.app);
    world.EnterTown(world.screen, world.tasks);
    auto shown = [&] {
        std::vector<int> ids;
        for (auto* button : World::FindAll<BoatRaceEventBtn>()) ids.push_back(button->Meta().id);
        return ids;
    };
    CHECK(shown() == std::vector{-raceId});
    world.ctl->ReceiveRewardsAndCloseSession();
    world.Run(1);
    EventActivation::ActivateAllBundleEvents(world.app);
    CHECK(shown() == std::vector{next.id});
}

TEST_CASE("The player is congratulated only on the last race, not on an earlier one") {
    RaceWorld world(CompetitionsWorld::Rivals::ofCalendar);
    // In the first race, the player arrives early enough for a prize; in the second, too late.
    for (TimeSpan time : {TimeSpan::FromHours(1), TimeSpan::FromDays(4.9)}) {
        world.Sail("1");
        world.Wait(time);
        world.Win(15);
        world.Update();
        world.ctl->ReceiveRewardsAndCloseSession();
    }
    CHECK_FALSE(world.ctl->EventStateOrNull()->boatRace.lastSessionPlace);
}

TEST_CASE("The result of a race is shown only after the boats have arrived") {
    RaceWorld world(CompetitionsWorld::Rivals::ofConsole);
    world.Init(raceId);
    world.Sail("1");
    world.Win(3);
    world.Others({15, 15, 15, 2});
    world.ctl->ShowMainPopup();
    world.Run(2);
    auto* race = world.Shown<BoatRaceLeaderboardPopup>();
    REQUIRE(race);
    CHECK_FALSE(race->descriptionPane->IsActive());
    CHECK_FALSE(race->self->ownPlace->object->IsActive());
    world.Run(10);
    CHECK(race->descriptionTxt->Text() == StartingWith("4th place"));
    CHECK(race->self->ownPlace->object->IsActive());
    CHECK(race->self->gainTxt->Text() == "+3");
}

TEST_CASE("The player can still finish a race that the server has closed") {
    RaceWorld world(CompetitionsWorld::Rivals::onServer);
    world.Sail("g");
    world.web.On("POST https://game/competition/update/g",
                 {.body = R"({"finished":true,"competitors":[{"id":"a","score":15},{"id":"b","score":4}]})"});
    world.web.On("POST https://game/competition/track/g", {.body = "{}"});
    for (int i = 0; i < 5 && !world.player.player().bundleEvents.Get(raceId).boatRace.IsFinished(); ++i) world.Update();
    world.Run(0.1f);
    world.Win(15);
    CHECK(world.Update() == "15 (15) 4");
    CHECK(world.web.requests.size() == 1);
    world.ctl->ReceiveRewardsAndCloseSession();
    world.Run(1);
    CHECK(world.Paths().back() == "/competition/track/g");
}

TEST_CASE("The last table of a race counts even if the player didn't wait for it") {
    RaceWorld world(CompetitionsWorld::Rivals::onServer);
    world.Sail("g");
    world.web.On("POST https://game/competition/update/g", {.body = R"({"competitors":[{"id":"a","score":5},{"id":"b","score":4}]})"});
    world.web.On("POST https://game/competition/update/g",
                 {.body = R"({"finished":true,"competitors":[{"id":"a","score":15},{"id":"b","score":9}]})"}, 0.5f);
    world.Update();
    world.Win(15);
    world.Wait(TimeSpan::FromHours(1));
    Templates::Create<BoatRacePanel>().Init(world.ctl).object->Destroy(); // as if the player pressed "Play"
    world.Run(1);
    CHECK(world.Update() == "15 (15) 9");
    CHECK(world.ctl->GetCachedPlayerPrizePlace() == 2);
    CHECK(world.web.requests.size() == 2);
}

TEST_CASE("A player who arrives first stays first, even without waiting for the table") {
    RaceWorld world(CompetitionsWorld::Rivals::onServer);
    world.Sail("g");
    for (const char* others : {R"({"id":"a","score":14},{"id":"b","score":9})", R"({"id":"a","score":17},{"id":"b","score":16})"})
        world.web.On("POST https://game/competition/update/g", {.body = fmt::format(R"({{"competitors":[{}]}})", others)}, 0.5f);
    world.Win(15);
    Templates::Create<BoatRacePanel>().Init(world.ctl).object->Destroy(); // as if the player pressed "Play"
    world.Run(1);
    world.Wait(TimeSpan::FromHours(1));
    world.Update();
    world.Run(1);
    CHECK(world.ctl->GetCachedPlayerPrizePlace() == 1);
}

// Tries the start screens and tables of the boat race and the hour competition, and the table of the tournament.
TEST_CASE("Every competition screen can be left while the server doesn't answer, and nothing has started") {
    RaceWorld world(CompetitionsWorld::Rivals::onServer);
    for (const char* path : {"/competition/init/boat-race", "/competition/init/rainbow-rush", "/competition/update/g", "/tnt-group-scores"})
        world.web.On(std::string("POST https://game") + path, {.body = "{}"}, 1000);
    auto leave = [&](auto& screen, Btn* first) {
        CAPTURE(screen.ToString());
        const Ref<CommonPopup> shown = screen;
        world.Run(1);
        if (first) first->Press();
        world.Run(3);
        CHECK(screen.State() == UITaskState::running);
        screen.closeBtn->Press();
        world.Run(1);
        CHECK_FALSE(shown);
    };
    const auto hour = std::make_shared<HourCompetitionCtl>(world.app, world.tasks, world.Meta(hourId));
    const auto cup = std::make_shared<TournamentCtl>(world.app, world.tasks, world.Meta(cupId));
    auto open = [&]<class T>(T& popup) -> T& { return world.tasks.Enqueue(popup), popup; };
    auto& raceStart = open(Templates::Create<BoatRaceStartPopup>().Init(world.ctl, BoatRaceStartType::start));
    leave(raceStart, raceStart.startBtn.get());
    auto& hourStart = open(Templates::Create<HourCompetitionStartPopup>().Init(hour, false));
    leave(hourStart, hourStart.startBtn.get());
    CHECK(world.ctl->GetState() == BoatRaceState::notStarted);
    CHECK(hour->GetState() == HourCompetitionState::notStarted);

    world.Wait(TimeSpan::FromSeconds(1));
    world.Sail("g");
    world.player.commands.ExecuteOrFail(HCSetGroupCommand{hourId, "g"});
    world.player.commands.ExecuteOrFail(StartBundleEventCommand{hour->eventMeta, world.Now()});
    world.player.commandsOld.Execute(UpdateTOScoreCommand{cupId, 40});
    world.player.commands.ExecuteOrFail(ServerAssignTntGroupCommand{cupId, 12});
    leave(open(Templates::Create<BoatRaceLeaderboardPopup>().Init(world.ctl)), nullptr);
    leave(open(Templates::Create<HourCompetitionPopup>().Init(hour)), nullptr);
    leave(open(Templates::Create<TntLeaderboardPopup>().Init(cup)), nullptr);
    leave(open(TntTutorialStepsPopup::Create("TntTutorialLeaguePopup", cup->Rules().target)), nullptr);
}

TEST_CASE("An answer about an earlier race doesn't affect the race that has started meanwhile") {
    RaceWorld world(CompetitionsWorld::Rivals::onServer);
    world.Sail("old");
    world.web.On("POST https://game/competition/update/old",
                 {.body = R"({"finished":true,"competitors":[{"id":"a","score":15},{"id":"b","score":15},{"id":"c","score":15}]})"}, 2);
    world.ctl->ShowMainPopup();
    world.Run(1); // the server hasn't answered yet
    world.player.commands.ExecuteOrFail(BRCreateSessionCommand{raceId, "new", world.Now(), BoatRaceStartContext::panel});
    world.Run(3);
    CHECK(world.ctl->GetState() == BoatRaceState::active);
    CHECK_FALSE(world.player.player().bundleEvents.Get(raceId).boatRace.IsFinished());
    CHECK(world.ctl->GetCachedCompetitors().empty());
}

TEST_CASE("A player who wins more levels offline than the race needs still arrives only once") {
    RaceWorld world(CompetitionsWorld::Rivals::ofConsole);
    world.Init(raceId);
    world.Sail("1");
    world.Others({17, 3, 2, 1});
    world.Win(16);
    // The first time, the boats need a while to arrive. When the popup is opened again, they are already there.
    for (float patience : {12.0f, 1.0f}) {
        world.ctl->ShowMainPopup();
        world.Run(patience);
        auto* race = world.Shown<BoatRaceLeaderboardPopup>();
        REQUIRE(race);
        CHECK(race->opponents[0]->boatSlider->value == 2);
        CHECK(race->self->boatSlider->value == 2);
        race->closeBtn->onClick();
        world.Run(1);
    }
}

TEST_CASE("Boats sail on from where the player last saw them, even if something else has requested the table meanwhile") {
    RaceWorld world(CompetitionsWorld::Rivals::ofConsole);
    world.Init(raceId);
    world.Sail("1");
    world.Others({4, 3, 2, 1});
    world.Win(8);
    // Requests the table without showing the boats, as the panel beside a level does.
    world.Update();
    auto later = std::make_shared<BoatRaceCtl>(world.app, world.tasks, world.ctl->eventMeta);
    later->ShowMainPopup();
    world.Run(0.5f);
    auto* race = world.Shown<BoatRaceLeaderboardPopup>();
    REQUIRE(race);
    CHECK(race->self->boatSlider->value < 0.3f);
    world.Run(4);
    CHECK(race->self->boatSlider->value == doctest::Approx(8 / 15.0));
}

TEST_CASE("In every window, even a turned one, the boats start clear of their names and have arrived when they touch the line") {
    const struct {
        Vec2 opened, now;
    } windows[] = {{{1920, 1080}, {1920, 1080}}, {{2048, 1536}, {2048, 1536}}, {{1080, 1920}, {1080, 1920}},
                   {{2360, 1640}, {1640, 2360}}, {{1000, 1000}, {600, 1000}},  {{1640, 2360}, {2360, 1640}}};
    for (auto& [opened, now] : windows) {
        CAPTURE(opened.x);
        CAPTURE(now.x);
        RaceWorld world(CompetitionsWorld::Rivals::ofConsole);
        Screen::SetDeviceSize(opened);
        world.Init(raceId);
        world.Sail("1");
        world.Others({0, 0, 0, 0});
        world.ctl->ShowMainPopup();
        world.Run(1);
        auto* race = world.Shown<BoatRaceLeaderboardPopup>();
        REQUIRE(race);
        Screen::SetDeviceSize(now);
        world.Run(0.1f);
        auto place = [](const Component& part) { return part.GetRectTransform().WorldRect(); };
        const Rect frame = race->root->WorldRect();
        CHECK(frame.width > 0.85f * Screen::Size().x);
        std::vector<Ref<BoatRacePlayerTrack>> lanes = race->opponents;
        lanes.push_back(race->self);
        for (auto& lane : lanes) {
            const Rect name = place(*lane->playerNameTxt), boat = place(*lane->hull),
                       line = place(*lane->object->Find("layer/finish")->Get<Image>());
            CHECK((name.x > frame.x && boat.x > frame.x));
            CHECK((name.Right() < boat.x || name.Center().y < boat.y));
            const float way = place(*lane->boatSlider).width / 2;
            CHECK(std::abs(boat.Right() + way - line.Center().x) < line.width);
        }
    }
}
