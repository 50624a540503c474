#include "commands/families/Adm.h"
#include "competitions/BoatRaceSmallScreens.h"
#include "competitions/HourScreens.h"
#include "events/core/EventActivation.h"
#include "tests/competitions/CompetitionsWorld.h"

struct HourWorld : CompetitionsWorld {
    explicit HourWorld(Rivals who) : CompetitionsWorld(who) { ctl = std::make_shared<HourCompetitionCtl>(app, tasks, Meta(hourId)); }
    template<class T> T& Shown() {
        T* found = World::FindFirst<T>();
        REQUIRE(found);
        CHECK(found->State() == UITaskState::running);
        return *found;
    }
    const EventState& State() const { return player.player().bundleEvents.Get(ctl->eventMeta.id); }
    SceneObject& screen = SceneObject::New("Screen");
    UITaskManager tasks{*screen.transform};
    std::shared_ptr<HourCompetitionCtl> ctl;
};

TEST_CASE("An hour competition runs from its start to its prize") {
    HourWorld world(CompetitionsWorld::Rivals::ofCalendar);
    world.ctl->OnEventBtnClick();
    world.Run(1);
    auto& start = world.Shown<HourCompetitionStartPopup>();
    CHECK_FALSE(start.loadingIcon->IsActive()); // it would cover the button
    start.startBtn->onClick();
    world.Run(0.1f);
    CHECK(world.State().GetStarted(world.ctl->eventMeta));
    CHECK(world.player.game.Lives().IsUnlimitedLives()); // the gift is granted before its screen appears
    CHECK(world.ctl->GetState() == HourCompetitionState::active);
    world.player.commands.ExecuteOrFail(HCAddScoreCommand{hourId, 100'000, world.Now()});
    auto& popup = Templates::Create<HourCompetitionPopup>().Init(world.ctl);
    world.Run(0.1f);
    CHECK(popup.table->self->placeTxt->Text() == "1");
    popup.object->Destroy();
    world.Wait(TimeSpan::FromMinutes(59));
    CHECK(world.ctl->GetState() == HourCompetitionState::active);
    world.Wait(TimeSpan::FromSeconds(61));
    world.ctl->UpdateState();
    world.Run(0.1f);
    CHECK(world.State().hourCompetition.activePhaseEnded);
    for (auto* popup : World::FindAll<CommonPopup>()) popup->FinishAndClose();
    world.Run(0.5f);
    for (auto* popup : World::FindAll<CommonPopup>()) popup->FinishAndClose();
    world.Run(0.5f);

    const int coins = world.player.player().items.GetCoins();
    world.ctl->OnEventBtnClick();
    world.Run(1);
    auto& end = world.Shown<HourCompetitionFinishedPopup>();
    CHECK(end.table->self->placeTxt->Text() == "1");
    CHECK(end.timerTxt->object->IsActiveInTree()); // the timer's text says "Finished"
    end.claimContinueBtn->onClick();
    world.Run(0.5f);
    CHECK(world.player.player().items.GetCoins() == coins + 100);
    CHECK(world.State().finished);
    world.ctl->Finish(true);
    CHECK(world.player.player().items.GetCoins() == coins + 100);
}

TEST_CASE("Without a table from after its end an hour competition isn't decided, and its screen can be left") {
    HourWorld world(CompetitionsWorld::Rivals::onServer);
    world.web.On("POST https://game/competition/init/rainbow-rush", {.body = R"({"id":"g","competitors":[]})"});
    world.web.On("POST https://game/competition/update/g", {.body = R"({"competitors":[{"id":"a","score":0}]})"});
    world.web.On("POST https://game/competition/update/g", {.status = 502}, 20);
    world.owner.Start(
        [](HourWorld& world) -> Task<> { CHECK(co_await world.ctl->StartCompetition(HourCompetitionStartContext::manual)); }(world));
    world.Run(1);
    world.Wait(TimeSpan::FromMinutes(59.9));
    CHECK(world.Ask(hourId, 0, {}, "g") == "(0) 0");
    world.Wait(TimeSpan::FromSeconds(6.5));
    Screen::SetDeviceSize({1080, 1920});
    for (float patience : {2.0f, 100.0f}) { // before the server's answer, and after the request has failed
        CAPTURE(patience);
        world.ctl->OpenFinishedPopup();
        world.Run(patience);
        auto& end = world.Shown<HourCompetitionFinishedPopup>();
        CHECK(end.noInternetTxt->object->IsActive() == end.claimContinueBtn->object->IsActive());
        CHECK(end.closeBtn->object->IsActive() == (patience > 3));
        CHECK(end.closeBtn->GetRectTransform().WorldRect().Right() <= Screen::Size().x);
        end.blackVeil->onClick();
        world.Run(1);
        CHECK_FALSE(World::FindFirst<HourCompetitionFinishedPopup>());
        CHECK_FALSE(world.State().finished);
        CHECK_FALSE(world.State().hourCompetition.activePhaseEnded);
    }
    world.ctl->OpenFinishedPopup();
    world.Run(100);
    auto& end = world.Shown<HourCompetitionFinishedPopup>();
    world.web.On("POST https://game/competition/update/g", {.body = R"({"competitors":[{"id":"a","score":0}]})"});
    end.claimContinueBtn->onClick(); // requests the table again
    world.Run(100);
    CHECK(end.table->self->placeTxt->object->IsActiveInTree());
    CHECK_FALSE(end.closeBtn->object->IsActive());
    end.claimContinueBtn->onClick();
    world.Run(1);
    CHECK(world.State().finished);
}

TEST_CASE("An hour competition is offered once, after a won level") {
    for (auto result : {Match3GameResult::PlayerLose, Match3GameResult::PlayerWin}) {
        HourWorld world(CompetitionsWorld::Rivals::ofCalendar);
        world.player.commands.ExecuteOrFail(AdmUpdateStateCommand{[=](Player& player) { player.tracking.lastGameResult = result; }});
        const UITaskRef offered = world.ctl->MaybeShowStartPopup();
        CHECK((offered != nullptr) == (result == Match3GameResult::PlayerWin));
        if (!offered) continue;
        world.tasks.Enqueue(offered);
        world.Run(1);
        world.Shown<HourCompetitionStartPopup>().closeBtn->onClick();
        world.Run(1);
        CHECK_FALSE(world.ctl->MaybeShowStartPopup()); // the competition isn't offered again after the next win
    }
}

TEST_CASE("If the player looks at a booster while a competition starts, the game shows afterwards whether it has started") {
    for (const std::string begins : {"rainbow-rush", "boat-race"})
        for (bool isThere : {false, true}) {
            CAPTURE(begins);
            CAPTURE(isThere);
            HourWorld world(CompetitionsWorld::Rivals::onServer);
            world.web.On("POST https://game/competition/init/" + begins,
                         isThere ? WebReply{.body = R"({"id":"g","competitors":[]})"} : FakeWeb::Lost());
            world.web.On("POST https://game/competition/update/g", {.body = R"({"competitors":[]})"});
            auto newPopup = [&]() -> CommonPopup& {
                return Templates::Create<HourCompetitionInfoScreen>().Init(HourCompetitionConfig::Of(world.ctl->eventMeta));
            };
            CommonPopup &level = newPopup(), &booster = newPopup();
            world.tasks.Enqueue(level);
            const auto race = std::make_shared<BoatRaceCtl>(world.app, world.tasks, world.Meta(raceId));
            ExtraPanelProvider& competition = begins == "boat-race" ? static_cast<ExtraPanelProvider&>(*race) : *world.ctl;
            ExtraPanel& panel = *competition.CreateExtraPanel(*level.root);
            panel.SetPopup(level);
            world.Run(1);
            for (auto* button : panel.object->GetAllInChildren<Btn>())
                if (button->object->name == "startBtn") button->onClick();
            level.GoIn(booster);
            world.Run(100);
            booster.HideAndClose();
            const Ref<CommonPopup> still = &level;
            world.Run(1);
            CHECK_FALSE((still && still->State() == UITaskState::running)); // the gift, the race or a message has replaced it
        }
}

TEST_CASE("When a developer removes an hour competition, its button disappears") {
    HourWorld world(CompetitionsWorld::Rivals::ofCalendar);
    auto& button = Templates::Create<HourCompetitionEventBtn>();
    button.Init(world.app, world.tasks, world.ctl->eventMeta);
    world.player.commands.ExecuteOrFail(AdmUpdateStateCommand{[](Player& player) { player.bundleEvents.Remove(hourId); }});
    world.Run(1);
    CHECK_FALSE(World::FindFirst<HourCompetitionEventBtn>());
}

TEST_CASE("The next hour competition gets its button as soon as the previous one's has disappeared") {
    HourWorld world(CompetitionsWorld::Rivals::ofConsole);
    world.EnterTown(world.screen, world.tasks);
    auto shown = [] {
        std::vector<int> ids;
        for (auto* button : World::FindAll<HourCompetitionEventBtn>()) ids.push_back(button->Meta().id);
        return ids;
    };
    CHECK(shown() == std::vector{-hourId});
    EventActivation::ActivateAllBundleEvents(world.app);
    REQUIRE(world.warnings.size() == 1);
    CHECK(world.warnings[0] == "Competitions: Cannot add second hour competition -502:hourCompetition, controller already initialized");
    world.player.commands.ExecuteOrFail(HCFinishCommand{-hourId});
    world.Run(0.5f);
    EventActivation::ActivateAllBundleEvents(world.app);
    CHECK(shown() == std::vector{-heartsId});
}
