#include "commands/BoardBridge.h"
#include "commands/families/Adm.h"
#include "commands/families/BoatRaceCommands.h"
#include "commands/families/Bonuses.h"
#include "commands/families/EventLifecycle.h"
#include "commands/families/HourCompetitionCommands.h"
#include "commands/families/Leagues.h"
#include "commands/families/OfferCommands.h"
#include "commands/families/ProgressEvents.h"
#include "commands/families/Settings.h"
#include "commands/families/TownCommands.h"
#include "foundation/EvtType.h"
#include "tests/commands/EventGame.h"

TEST_CASE("A command that is refused or fails leaves the player unchanged") {
    static const std::vector<Reward> gift = {ItemReward::Coins(5)};
    constexpr int race = static_cast<int>(EvtType::boatRace), firstTry = static_cast<int>(EvtType::firstTry),
                  competition = static_cast<int>(EvtType::hourCompetition);
    struct {
        std::string has;
        std::function<void(EventGame&)> run;
        std::string error;
    } cases[] = {
        {"", [](auto& test) { test.commands.ExecuteOrFail(BuyShopOfferCommand{"live1ShopOffer", "NoLives"}); },
         "Command BuyShopOfferCommand, OfferId: live1ShopOffer validation failed"},
        {"", [](auto& test) { test.commands.ExecuteOrFail(InAppPurchaseCommand{{"unknown"}}); }, "No InAppProduct with id: unknown"},
        {"", [](auto& test) { test.commands.ExecuteOrFail(InAppPurchaseCommand{{"empty"}}); },
         "InAppProduct bank reward template not found: empty"},
        {"", [](auto& test) { test.commands.ExecuteOrFail(InAppPurchaseCommand{{"stray"}}); }, "Cannot properly handle iap stray"},
        {"", [](auto& test) { test.commands.ExecuteOrFail(MarkInAppProcessedCommand{"segment", 1}); },
         "Unprocessed iap not found: segment"},
        {R"("rateUs":{"delayedTimes":2147483647})", [](auto& test) { test.commands.ExecuteOrFail(RateUsCommand{false}); },
         "Command Core.Commands.Shared.RateUsCommand validation failed"},
        {R"("facebook":{"loginRewarded":true})", [](auto& test) { test.commands.ExecuteOrFail(FacebookLoginRewardCommand{}); },
         "Command Core.Commands.Shared.FacebookLoginRewardCommand validation failed"},
        {"", [](auto& test) { test.commands.ExecuteOrFail(TransferRewardsCommand({}, StatRewardType::levelWin)); },
         "No rewards for TransferRewardsCommand"},
        {R"("wheelOfFortune":{"progress":5})", [](auto& test) { test.commands.ExecuteOrFail(WheelOfFortuneProgressIncCommand{}); },
         "Command Core.Commands.Shared.WheelOfFortuneProgressIncCommand validation failed"},
        {R"("items":[{"id":"decorCoupon","count":9}])",
         [](auto& test) { test.commands.ExecuteOrFail(ApplyRoomDecorVariantCommand{2, 0, 1, 5}); }, "Room 2 not found"},
        {"", [](auto& test) { test.commands.ExecuteOrFail(FinishRoomDecorCommand(2, RoomDecorState::endedTimeout)); }, "Room 2 not found"},
        {"", [](auto& test) { test.commands.ExecuteOrFail(FinishRoomDecorCommand(2, RoomDecorState::active)); },
         "Cannot finish with state: active"},
        {Event(EvtType::boatRace), [](auto& test) { test.commandsOld.Execute(ActivateBundleEventCommand{Meta(EvtType::boatRace)}); },
         "Already has such event"},
        {Event(EvtType::boatRace), [](auto& test) { test.commands.ExecuteOrFail(StartBundleEventCommand{Meta(EvtType::boatRace), now}); },
         "Command Core.Commands.Commands.StartBundleEventCommand validation failed"},
        {Event(EvtType::boatRace), [](auto& test) { test.commands.ExecuteOrFail(BRAddScoreCommand{race, 1, now}); },
         "Command Core.Commands.Commands.BoatRace.BRAddScoreCommand validation failed"},
        {Event(EvtType::boatRace, R"("boatRace":{"sessionsCount":1,"currentSession":{"startTime":1,"groupId":"g","ended":true}})"),
         [](auto& test) { test.commands.ExecuteOrFail(BRAddScoreCommand{race, 1, now}); },
         "Command Core.Commands.Commands.BoatRace.BRAddScoreCommand validation failed"},
        {Event(EvtType::levelOfTheDay, R"("levelOfTheDay":{"stepState":3})"), // the prize was given already
         [](auto& test) {
             test.commands.ExecuteOrFail(LevelOfTheDayTransferRewardCommand{static_cast<int>(EvtType::levelOfTheDay), gift});
         },
         "Command Core.Commands.Events.LevelOfTheDayTransferRewardCommand validation failed"},
        {Event(EvtType::hourCompetition), [](auto& test) { test.commands.ExecuteOrFail(HCAddScoreCommand{competition, 1, now}); },
         "Command Core.Commands.Commands.HourCompetition.HCAddScoreCommand validation failed"},
        {Event(EvtType::hourCompetition, R"("hourCompetition":{"groupId":"g1"})"),
         [](auto& test) { test.commands.ExecuteOrFail(HCSetGroupCommand{competition, "g2"}); },
         "Command Core.Commands.Commands.HourCompetition.HCSetGroupCommand validation failed"},
        {Event(EvtType::firstTry, R"("rewardsTaken":[50])"),
         [](auto& test) {
             test.commandsOld.Execute(TransferTournamentGoalRewardsCommand{gift, test.player().bundleEvents.Get(firstTry), 50});
         },
         "Reward already taken"},
        {Event(EvtType::segmentOffer, R"("segmentOffer":{"boughtProducts":[1]})"),
         [](auto& test) { test.commands.ExecuteOrFail(SegmentOfferBoughtProductCommand{static_cast<int>(EvtType::segmentOffer), 1}); },
         "Already bought product idx: 1"},
        {Event(EvtType::segmentOffer, R"("finished":true)"),
         [](auto& test) { test.commands.ExecuteOrFail(FinishSegmentOfferCommand{static_cast<int>(EvtType::segmentOffer)}); },
         "Already finished segmentOffer id: 6"},
    };
    for (const auto& row : cases) {
        CAPTURE(row.error);
        EventGame test(row.has);
        std::string before = test.Json();
        CHECK_THROWS_WITH(row.run(test), row.error.c_str());
        CHECK(test.Json() == before);
        CHECK(test.told.empty());
    }
}

TEST_CASE("A level starts if the player can pay for it") {
    struct {
        int lives, bombs;
        bool costsLife, takesBomb, starts;
    } cases[] = {{1, 1, true, true, true}, {0, 0, false, false, true}, {0, 1, true, false, false}, {1, 0, true, true, false}};
    for (const auto& row : cases) {
        CAPTURE(row.lives);
        CAPTURE(row.bombs);
        EventGame test(fmt::format(R"("lives":{{"livesRefillTimeEnd":{}}},"items":[{{"id":"bomb","count":{}}}])",
                                   now.ToUnixSeconds() + (5 - row.lives) * 1800, row.bombs));
        const std::vector<BoosterId> chosen(row.takesBomb, BoosterId::BOMB);
        CHECK(test.commandsOld.TryExecute(StartMatch3Command{{}, chosen, row.costsLife}) == row.starts);
        CHECK(test.game.Lives().GetCurrentLives() == row.lives - (row.starts && row.costsLife));
        CHECK(test.player().items.GetAmount(ItemId::bomb) == row.bombs - (row.starts && row.takesBomb));
    }
}

TEST_CASE("A first-try reward is never granted twice, and the last one ends the event") {
    EventGame test(Event(EvtType::firstTry, R"("rewardsTaken":[0])"));
    test.commands.ExecuteOrFail(TransferFirstTryRewardCommand{static_cast<int>(EvtType::firstTry), {ItemReward::Coins(5)}, 0});
    CHECK(test.player().items.GetCoins() == 0);
    CHECK(test.warnings == TestGame::Lines{"rewardsTaken already contains step #0!"});

    EventGame next(Event(EvtType::firstTry));
    for (int step : {0, 1}) {
        next.commands.ExecuteOrFail(TransferFirstTryRewardCommand{static_cast<int>(EvtType::firstTry), {ItemReward::Coins(5)}, step});
        CHECK(next.player().bundleEvents.Get(static_cast<int>(EvtType::firstTry)).finished == (step == 1));
    }
}

TEST_CASE("A product of an offer is kept until its offer credits it, and the player's first purchase is recorded") {
    EventGame test(R"("levels":[{"id":1,"complete":true}])");
    test.commands.ExecuteOrFail(InAppPurchaseCommand{{.inAppProductId = "segment", .cause = "SegmentOffer", .productReceipt = "r"}});
    // The log has no "confirmed" yet, because the store's receipt must be checked first.
    CHECK(test.TakeLog() == TestGame::Lines{"payment segment at 1, nothing", "BuyInAppEvent"});
    CHECK(test.player().inAppProducts.delayed[0].uiContext == "SegmentOffer");
    CHECK(test.player().inAppProducts.delayed[0].purchaseId >= 0);
    CHECK(test.player().tracking.firstPurchaseProgress == 1);
    CHECK(test.Journal().back().SnapshotSize() > 0);
    test.commands.ExecuteOrFail(AdmSetCampaignProgressCommand{5});
    test.TakeLog();
    test.commands.ExecuteOrFail(InAppPurchaseCommand{{"personal"}});
    CHECK(test.TakeLog() == TestGame::Lines{"the offer pays", "payment personal at 5, nothing", "confirmed", "BuyInAppEvent"});
    CHECK(test.player().inAppProducts.delayed.size() == 2);
    CHECK(test.player().tracking.firstPurchaseProgress == 1); // only the first purchase is recorded
}

TEST_CASE("A purchase that is delivered twice changes nothing, if it is among the latest hundred") {
    EventGame test;
    auto deliver = [&](const std::string& receipt) {
        test.commands.ExecuteOrFail(InAppPurchaseCommand{{.inAppProductId = "pack", .receiptId = receipt}});
    };
    deliver("t0");
    test.TakeLog();
    deliver("t0");
    CHECK(test.TakeLog().empty());
    CHECK(test.player().items.GetCoins() == 1000);
    deliver("");
    deliver(""); // a purchase without an id always counts as new
    CHECK(test.player().items.GetCoins() == 3000);
    for (int i = 1; i <= 100; ++i) deliver(fmt::format("t{}", i));
    CHECK(test.player().inAppProducts.credited.size() == 100);
    test.Load(DeserializePlayer(test.platform, test.Json()));
    deliver("t1");
    CHECK(test.player().items.GetCoins() == 103'000);
}

TEST_CASE("A building gets the next free level, or after the last one a level from the next pass through the campaign") {
    auto levels = [](int count, bool complete) {
        std::string text;
        for (int i = 1; i <= count; ++i) text += fmt::format(R"({}{{"id":{},"complete":{}}})", i > 1 ? "," : "", i, complete);
        return R"("levels":[)" + text + "]";
    };
    EventGame fresh(levels(3, true) +
                    R"(,"buildings":[{"id":0,"stateId":2,"levelId":3},{"id":1,"stateId":2,"levelId":4},{"id":2,"stateId":1}])");
    fresh.commands.ExecuteOrFail(AssignLevelToBuildingCommand{0});
    CHECK(fresh.player().buildings.GetLevelNum(0) == 5); // the other building has level 4
    CHECK_FALSE(fresh.commands.CheckAndExecute(AssignLevelToBuildingCommand{0}));

    EventGame all(levels(2100, true));
    all.commands.ExecuteOrFail(AssignLevelToBuildingCommand{0});
    CHECK(all.player().buildings.GetById(0).levelNum == 50);
    CHECK(all.player().buildings.GetById(0).sagaLoop == 1);
    CHECK_FALSE(all.player().levels.IsComplete(50));
    CHECK(all.player().levels.Get(50)->sagaLoop == 0);
    for (int next : {51, 52}) {
        all.commands.ExecuteOrFail(FinishMatch3ZqCommand{Game(next - 1, Match3GameResult::PlayerWin, 0), true, true});
        all.commands.ExecuteOrFail(AssignLevelToBuildingCommand{0});
        CHECK(all.player().buildings.GetLevelNum(0) == next);
    }
}

TEST_CASE("A week's absence earns a gift, and a wrong clock costs no lives") {
    for (int64_t away : {604'800'000, 604'799'999}) {
        EventGame test(R"("lastVisitActionDate":1700000000000,"lives":{"livesRefillTimeEnd":1900000000})");
        test.commandsOld.Execute(SetLastVisitTimeCommand{1'700'000'000'000 + away});
        CHECK(test.player().returnGift.needReward == (away == Player::returnRewardTimeMs));
        CHECK(test.player().lives.Context(1, false, 1'700'009'000 + away / 1000).GetCurrentLives() == 5);
    }
    EventGame fresh;
    fresh.commandsOld.Execute(SetLastVisitTimeCommand{1'700'000'000'000});
    CHECK_FALSE(fresh.player().returnGift.needReward);
}

TEST_CASE("After a visit with a wrong date, rooms and unlimited lives go on, and nothing has to wait or lasts until that date") {
    for (int daysOff : {1, 8, 365, 21'915, -1, -8, -365, -19'000}) {
        CAPTURE(daysOff);
        EventGame test(R"("roomDecors":{"rooms":[{"id":1,"activated":1690000000000,"state":1}]})"); // ran out months ago
        const auto visit = [&](DateTime date) {
            TestGame::SetNow(date);
            test.commandsOld.Execute(SetLastVisitTimeCommand{date.ToUnixMillis()});
        };
        const auto winUnlimited = [&] {
            test.commands.ExecuteOrFail(AdmUpdateStateCommand{[](Player& all) {
                auto lives = all.lives.ContextNow(1, false);
                lives.RemoveOneLife();
                lives.AddUnlimitedLives(7200);
                all.items.AddInfinite("rocket", 7200);
            }});
        };
        visit(now);
        winUnlimited();
        test.commands.ExecuteOrFail(ActivateRoomDecorCommand{2, now});
        visit(now + TimeSpan::FromDays(daysOff));
        if (daysOff > 7) test.commands.ExecuteOrFail(FinishRoomDecorCommand(2, RoomDecorState::endedTimeout));
        test.commands.ExecuteOrFail(GiftLinkRewardsCommand{"link", {ItemReward::Coins(1)}});
        winUnlimited();
        visit(now + TimeSpan::FromDays(daysOff) + TimeSpan::FromMinutes(10)); // the device has slept
        visit(now + TimeSpan::FromHours(1));
        const Player& player = test.player();
        CHECK(player.roomDecors.GetByIdOrFail(1).state == RoomDecorState::endedTimeout);
        CHECK(player.roomDecors.GetByIdOrFail(2).state == RoomDecorState::active);
        CHECK(player.roomDecors.GetByIdOrFail(2).activated == now);
        CHECK(player.giftLink.received1TimeMillis <= ServerTime::GetTimeUnixMillis());
        CHECK(player.lives.ContextNow(1, false).IsUnlimitedLives());
        CHECK(player.items.IsInfinite("rocket"));
        visit(now + TimeSpan::FromDays(1));
        TestGame::SetNow(now + TimeSpan::FromDays(32));
        CHECK(player.lives.ContextNow(1, false).GetCurrentLives() == 5);
        CHECK_FALSE(player.items.IsInfinite("rocket"));
    }
}

TEST_CASE("The wheel spins of a paying player are counted per day") {
    EventGame test;
    int counts[] = {1, 2, 1, 0};
    DateTime times[] = {now, now + TimeSpan::FromHours(1), now + TimeSpan::FromHours(3), now + TimeSpan::FromHours(3)};
    for (int i = 0; i < 4; ++i) {
        test.commands.ExecuteOrFail(WheelOfFortuneProgressIncCommand{i < 3, times[i]});
        CHECK(test.player().wheelOfFortune.payerSpinCountLastDay == counts[i]);
    }
    CHECK_FALSE(test.player().wheelOfFortune.payerLastSpinTime);
}

TEST_CASE("A day that isn't won ends the streak of the level of the day, unless the player was away") {
    constexpr int id = static_cast<int>(EvtType::levelOfTheDay);
    DateTime start = Meta(EvtType::levelOfTheDay).start;
    // uN: update, N days after the start; w, l: level won, lost; eN: level left after N moves; p: prize taken;
    // vN: the last visit was N days after the start
    struct {
        std::string days;
        StepState state;
        int fails, streak;
        TestGame::Lines told;
    } cases[] = {
        {"u0", StepState::stepActive, 0, 4, {}},
        {"u0 l u0", StepState::stepActive, 1, 4, {"lost 1 tier 5"}},
        {"u0 e0 e1", StepState::stepActive, 1, 4, {"lost 1 tier 5"}}, // leaving without a move costs no try
        {"u0 l w", StepState::levelCompleted, 1, 4, {"lost 1 tier 5", "won 2 tier 5"}},
        {"u0 l w u1", StepState::levelCompleted, 1, 4, {"lost 1 tier 5", "won 2 tier 5"}},
        {"u0 w p u0", StepState::prevStepCompleted, 0, 5, {"won 1 tier 5", "levelOfTheDay5 {}"}},
        {"u0 w p u1", StepState::stepActive, 0, 5, {"won 1 tier 5", "levelOfTheDay5 {}"}},
        {"u0 w p w", StepState::prevStepCompleted, 0, 5, {"won 1 tier 5", "levelOfTheDay5 {}", "won 0 tier 6"}}, // one prize a day
        {"u0 l l l w", StepState::stepFailed, 3, 0, {"lost 1 tier 5", "lost 2 tier 5", "lost 3 tier 1", "won 3 tier 1"}},
        {"u0 l v0 u3", StepState::stepActive, 0, 0, {"lost 1 tier 5"}},
        {"u0 v0 u1", StepState::stepActive, 0, 4, {}}, // no try, because the player was away: the streak continues
        {"u0 v1 u1", StepState::stepActive, 0, 0, {}}, // no try, although the player was there: the streak ends
        {"u0 v2 u2", StepState::stepActive, 0, 4, {}}, // the player was away for a whole day: the streak continues
        // The device's clock was ahead, by one day or nine, and has been corrected.
        {"u0 w p v1 u1 u0", StepState::stepActive, 0, 5, {"won 1 tier 5", "levelOfTheDay5 {}"}},
        {"u9 w p u0 u1", StepState::prevStepCompleted, 0, 5, {"won 1 tier 5", "levelOfTheDay5 {}"}},
        {"u9 w p u0 u2", StepState::stepActive, 0, 5, {"won 1 tier 5", "levelOfTheDay5 {}"}},
    };
    for (const auto& row : cases) {
        CAPTURE(row.days);
        EventGame test(Event(EvtType::levelOfTheDay) + R"(,"levelOfTheDay":{"activeStep":4})");
        BoardCommandsBridge board(test.game, test.changes, test.commands, test.commandsOld);
        auto play = [&](Match3GameResult result, int moves) {
            GameStatistics played = Game(1, result, {});
            played.start.reason = Match3GameReason::LevelOfTheDayEvent;
            played.start.eventId = id;
            played.turnsMade = moves;
            board.StoreEnd(played, false);
        };
        std::istringstream steps(row.days);
        for (std::string step; steps >> step;) {
            DateTime time = start + TimeSpan::FromDays(step.size() > 1 ? step[1] - '0' : 0);
            if (step[0] == 'u') test.commands.CheckAndExecute(LevelOfTheDayUpdateCommand{id, time});
            else if (step[0] == 'v') test.commandsOld.Execute(SetLastVisitTimeCommand{time.ToUnixMillis()});
            else if (step[0] == 'p') test.commands.ExecuteOrFail(LevelOfTheDayTransferRewardCommand{id, {}});
            else if (step[0] == 'e') play(Match3GameResult::PlayerExit, step[1] - '0');
            else play(step[0] == 'w' ? Match3GameResult::PlayerWin : Match3GameResult::PlayerLose, 9);
        }
        const LevelOfTheDayEventState& state = test.player().bundleEvents.Get(id).levelOfTheDay;
        CHECK(state.stepState == row.state);
        CHECK(state.failsCounter == row.fails);
        CHECK(test.player().levelOfTheDay.activeStep == row.streak);
        CHECK(test.told == row.told);
    }
}

TEST_CASE("A boat race ends with the right place and prize") {
    struct {
        int own;
        std::vector<std::pair<const char*, int>> table;
        bool ends;
        TestGame::Lines told;
    } cases[] = {
        {14, {{"u1", 14}, {"a", 15}, {"b", 20}}, false, {}},
        {15, {{"a", 3}, {"u1", 15}}, true, {"12 race 1 won 2"}},
        {9, {{"a", 15}, {"b", 15}, {"c", 17}, {"u1", 9}}, true, {"12 race 1 lost without place"}},
        {15, {{"a", 15}, {"b", 15}, {"u1", 15}}, true, {"12 race 1 lost 3"}},
        {9, {{"a", -4}}, false, {}},
    };
    constexpr int id = static_cast<int>(EvtType::boatRace);
    for (const auto& row : cases) {
        CAPTURE(row.table);
        EventGame test(Event(
            EvtType::boatRace,
            fmt::format(
                R"("boatRace":{{"sessionsCount":1,"lastSessionPlace":2,"currentSession":{{"groupId":"g","startTime":1,"score":{}}}}})",
                row.own)));
        std::vector<CompetitionTableRow> table;
        for (auto [user, score] : row.table) table.push_back({.userId = user, .score = score});
        for (int i = 0; i < 2; ++i) { // the second update changes nothing
            test.commands.ExecuteOrFail(BRUpdateScoresCommand{id, table, now + TimeSpan::FromSeconds(i)});
            const BoatRaceEventState& race = test.player().bundleEvents.Get(id).boatRace;
            CHECK(race.IsEnded() == row.ends);
            CHECK(race.currentSession->endTime == (row.ends ? std::optional(now) : std::nullopt));
            CHECK(race.lastSessionPlace.has_value() == (!row.ends || row.own == 15));
            CHECK(race.GetCompetitorsScores().At(row.table.back().first) == std::clamp(row.table.back().second, 0, 15));
        }
        CHECK(test.told == row.told);
    }
}

TEST_CASE("The place in a tournament decides the player's next league") {
    // League 1: places 1 to 3 move up. League 2: places 1 to 3 move up, places from 3 on move down, and at place 3 moving down takes
    // precedence. This tournament has no league 3, but those of other weeks may have one.
    struct {
        int league, place, after, add;
    } cases[] = {{1, 3, 2, 1}, {1, 9, 1, 0}, {2, 3, 1, -1}, {2, 2, 3, 1}, {0, 3, 2, 1}, {7, 1, 7, -1}, {7, 3, 7, -1}};
    for (auto row : cases) {
        CAPTURE(row.league);
        CAPTURE(row.place);
        EventGame test(Event(EvtType::tournament) +
                       fmt::format(R"(,"tournaments":{{"persistent":[{{"kind":2,"leagueNum":{},"nextLeagueAdd":-1}}]}})", row.league));
        test.commandsOld.Execute(FinishTournamentCommand{row.place, Meta(EvtType::tournament)});
        CHECK(test.player().tournaments.GetPersistent(2)->leagueNum == row.after);
        CHECK(test.player().tournaments.GetPersistent(2)->nextLeagueAdd == row.add);
        CHECK(test.player().bundleEvents.Get(static_cast<int>(EvtType::tournament)).finished);
    }
}

TEST_CASE("An hour competition collects rewards only after its time is over") {
    constexpr int id = static_cast<int>(EvtType::hourCompetition);
    EventGame test(Event(EvtType::hourCompetition));
    test.commands.ExecuteOrFail(StartBundleEventCommand{Meta(EvtType::hourCompetition), now});
    CHECK_FALSE(test.commands.CheckAndExecute(StartBundleEventCommand{Meta(EvtType::hourCompetition), now}));
    DateTime end = now + TimeSpan::FromMinutes(60);
    CHECK_FALSE(test.commands.CheckAndExecute(HCActivePhaseEndedCommand{id, true, 0, end}));
    CHECK(test.commands.CheckAndExecute(HCActivePhaseEndedCommand{id, true, 0, end + TimeSpan(1)}));
}

TEST_CASE("Old events are forgotten only once the events file shows that they are over") {
    auto activated = [](int days, int more) { return (now - TimeSpan::FromDays(days)).ToUnixMillis() - more; };
    EventGame test(
        fmt::format(R"("bundleEvents":{{"events":[{{"id":3,"activated":{}}},{{"id":99,"activated":{}}},{{"id":98,"activated":{}}}]}})",
                    activated(70, 0), activated(60, 1), activated(60, 0)));
    auto loaded = std::exchange(test.events, std::nullopt);
    test.commands.ExecuteOrFail(CleanEventsCommand{});
    CHECK(test.player().bundleEvents.All().size() == 3);
    test.events = loaded;
    test.commands.ExecuteOrFail(CleanEventsCommand{});
    CHECK(test.player().bundleEvents.Contains(3)); // a long tournament that is still running
    CHECK_FALSE(test.player().bundleEvents.Contains(99));
    CHECK(test.player().bundleEvents.Contains(98));
    CHECK(test.warnings == TestGame::Lines{"Trying to remove active event 3"});
}

TEST_CASE("The advertising id is saved when the platform replies") {
    EventGame test;
    int finished = 0;
    CHECK(SetAdvertiserIdCommand::RequestAdvertiserId(test.game, test.commandsOld, [&] { ++finished; }));
    CHECK(finished == 0);
    test.advertisingAnswer("x", false, "denied");
    CHECK_FALSE(test.player().tracking.advertisingId);
    test.advertisingAnswer("a1", true, "");
    CHECK(test.player().tracking.advertisingId == "a1");
    CHECK(finished == 2);
    test.hasAdvertisingId = false;
    CHECK_FALSE(SetAdvertiserIdCommand::RequestAdvertiserId(test.game, test.commandsOld, [&] { ++finished; }));
    CHECK(finished == 3);
}

TEST_CASE("The board's own interface stores what happens in a level") {
    EventGame test(Event(EvtType::firstTry) + R"(,"items":[{"id":"hammer","count":1}],"levels":[{"id":7,"attempts":2}])");
    BoardPlayerBridge player(test.game);
    BoardCommandsBridge commands(test.game, test.changes, test.commands, test.commandsOld);
    CHECK(player.TrickCount(TrickId::hammer) == 1);
    CHECK(commands.SpendTrick(TrickId::hammer));
    CHECK_FALSE(commands.SpendTrick(TrickId::hammer));
    CHECK(player.AttemptsAtLevel(7) == 2);
    REQUIRE(test.commandsOld.TryExecute(StartMatch3Command{{}, {}, true}));
    commands.RestorePledgedLife();
    CHECK(test.game.Lives().GetCurrentLives() == 5);
    commands.StoreFirstTryAttempt(7);
    CHECK_FALSE(test.player().bundleEvents.Get(static_cast<int>(EvtType::firstTry)).firsttry.IsCrownAvailable(7));
}

// Part of a save in which all live events are active, and the player is in the middle of a boat race. Only the hour competition
// hasn't begun, because the player has to start it.
static std::string InTheMiddle() {
    std::string states;
    for (EvtType type : EnumValues<EvtType>()) {
        const char* race =
            type == EvtType::boatRace ? R"(,"boatRace":{"sessionsCount":1,"currentSession":{"groupId":"g7","startTime":1700000000}})" : "";
        states +=
            fmt::format(R"({}{{"id":{},"activated":{}{}}})", states.empty() ? "" : ",", static_cast<int>(type), now.ToUnixMillis(), race);
    }
    return fmt::format(R"("bundleEvents":{{"events":[{}]}})", states);
}

TEST_CASE("A won level is a single save, with everything that it brings") {
    struct SeeingGame : EventGame {
        using EventGame::EventGame;
        int savesSeen = 0; // how often a listener found a save on the disk
        void OnReward(const Items&, StatRewardType, std::optional<int>) override {
            savesSeen += std::filesystem::exists(folder.path / "PlayerProgress");
        }
    } test(InTheMiddle() + R"(,"levels":[{"id":1,"complete":true},{"id":2,"complete":true}],"roomDecors":{"rooms":[]})");
    test.commands.ExecuteOrFail(ActivateRoomDecorCommand{1, now});
    test.commands.ExecuteOrFail(SetRandomBuildingCommand{2});
    REQUIRE(test.commandsOld.TryExecute(StartMatch3Command{{}, {}, true}));
    std::filesystem::remove(test.folder.path / "PlayerProgress");
    const int coupons = test.player().items.GetAmount(ItemId::decorCoupon), lives = test.game.Lives().GetCurrentLivesNoInf();
    GameStatistics won = Game(3, Match3GameResult::PlayerWin, 0);
    won.turnsLeft = 4;
    auto score = [&](EvtType type, int value) { won.eventScores.Add(static_cast<int>(type), value); };
    score(EvtType::firstTry, 1);
    score(EvtType::boatRace, 1);
    score(EvtType::tournament, 12);
    score(EvtType::bracelet, 3);
    score(EvtType::hourCompetition, 8);
    score(EvtType::piggy, 150);
    won.eventScores.Add(99, 5); // no longer in the events file

    BoardCommandsBridge board(test.game, test.changes, test.commands, test.commandsOld);
    test.savesSeen = 0;
    board.StoreWin(won, 50, true);
    CHECK(test.savesSeen == 0);
    CHECK(PlayerSave::ReadText((test.folder.path / "PlayerProgress").string()) == test.Json());
    const Player& player = test.player();
    const PlayerBundleEvents& events = player.bundleEvents;
    CHECK(events.Get(static_cast<int>(EvtType::firstTry)).firsttry.score == 1);
    CHECK(events.Get(static_cast<int>(EvtType::boatRace)).boatRace.GetScore() == 1);
    CHECK(player.tournaments.GetActive(static_cast<int>(EvtType::tournament))->score == 12);
    CHECK(events.Get(static_cast<int>(EvtType::bracelet)).bracelet.score == 3);
    CHECK(player.piggyBank.coins == 150);
    CHECK_FALSE(won.eventScores.Contains(static_cast<int>(EvtType::hourCompetition))); // the player hasn't begun this event
    CHECK_FALSE(won.eventScores.Contains(99));
    CHECK(won.eventScores.size() == 5);
    CHECK(player.items.GetCoins() == 50);
    CHECK(player.items.GetAmount(ItemId::decorCoupon) == coupons + 2 * 54); // doubled by happy times
    CHECK(player.items.GetAmount(ItemId::bomb) == 3);
    CHECK(player.tutorial.bombOpening);
    CHECK_FALSE(player.towns.ActiveTown().randomBuildingIdAtTheEnd);
    CHECK(player.CampaignProgress() == 3);
    CHECK(test.game.Lives().GetCurrentLivesNoInf() == lives + 1);
    CHECK(board.WonRewards().size() == 3); // coins, a material, coupons
    CHECK(board.WonRewards().front() == ItemReward::Coins(50));
    won.start.reason = Match3GameReason::LevelOfTheDayEvent; // only the campaign's own third level gives bombs
    board.StoreWin(won, 50, false);
    CHECK(player.items.GetAmount(ItemId::bomb) == 3);
}

TEST_CASE("If a part of a win fails, the others are still saved") {
    EventGame test(Event(EvtType::boatRace));
    test.events->at(static_cast<int>(EvtType::bracelet)).bracelet.reset();
    GameStatistics won = Game(3, Match3GameResult::PlayerWin, 99); // a building that doesn't exist
    won.eventScores.Add(static_cast<int>(EvtType::bracelet), 3);   // an event that the player never began
    BoardCommandsBridge board(test.game, test.changes, test.commands, test.commandsOld);
    board.StoreWin(won, 50, true);
    CHECK(test.player().items.GetCoins() == 50);
    CHECK(won.eventScores.empty());
    CHECK_FALSE(test.warnings.empty());
}

TEST_CASE("The board gets the live events that count for its player") {
    EventGame test(InTheMiddle());
    BoardLiveEventsBridge board(test.game);
    auto find = [&](EvtType type, int levelNumber = 7) {
        const auto active = board.Active(test.game.clock.UtcNow(), levelNumber);
        auto event = std::ranges::find(active, type, &BoardLiveEvent::type);
        return event == active.end() ? BoardLiveEvent{.isOpen = false} : *event;
    };
    auto isOpen = [&](EvtType type, int levelNumber = 7) {
        const BoardLiveEvent event = find(type, levelNumber);
        return event.isOpen && event.countsThisLevel;
    };
    CHECK(find(EvtType::tournament).target == TournamentTarget::redGem);
    CHECK(find(EvtType::bracelet).gem == BraceletTarget::redGem);
    CHECK(find(EvtType::hourCompetition).competition == HourCompetitionType::rainingHearts);
    CHECK(isOpen(EvtType::boatRace));
    CHECK(isOpen(EvtType::tournament));
    CHECK_FALSE(isOpen(EvtType::hourCompetition));
    test.commands.ExecuteOrFail(StartBundleEventCommand{Meta(EvtType::hourCompetition), now});
    CHECK(isOpen(EvtType::hourCompetition));
    test.commands.ExecuteOrFail(IncrementFirstTryScoreCommand{static_cast<int>(EvtType::firstTry), 7});
    CHECK_FALSE(isOpen(EvtType::firstTry));
    CHECK(isOpen(EvtType::firstTry, 8));
    test.SetNow(now + TimeSpan::FromHours(25)); // from now on competitions only give prizes
    for (EvtType type : {EvtType::tournament, EvtType::hourCompetition}) CHECK_FALSE(isOpen(type));
    CHECK_FALSE(board.Active(now + TimeSpan::FromDays(2), 7).empty());
    CHECK(board.Active(now + TimeSpan::FromDays(3), 7).empty());
    test.events->clear();
    CHECK(board.Active(now, 7).empty());
}
