#include "foundation/EvtType.h"
#include "player/gamedata/BundleEventMeta.h"
#include "player/gamedata/GiftLinks.h"
#include "tests/player/TestPlayer.h"

static DateTime At(int day, int hour, int minute = 0, int second = 0) { return DateTime::Of(2026, 3, day, hour, minute, second); }

// Loads an event with these members from a save, and returns it as it is saved again.
static std::string Rewritten(const std::string& members) {
    TestPlayer test(
        fmt::format(R"({{"bundleEvents":{{"events":[{{"id":4,"activated":1700000000123{}{}}}]}}}})", members.empty() ? "" : ",", members));
    std::string json = test.Json();
    size_t from = json.find("123") + 3;
    return json.substr(from, json.find("}]},\"piggyBank") - from);
}

TEST_CASE("An event is saved with what the player did in it, and nothing else") {
    const char* cases[][2] = {
        {"", ""},
        {R"("started":1700000005000,"finished":true,"rewardsTaken":[2],"attempts2":{"3":2})", nullptr},
        {R"("started":1700000000123)", ""},
        {R"("attempts":{"4":1})", R"("attempts2":{"4":1})"},
        {R"("attempts":{"4":1},"attempts2":{"3":2})", R"("attempts2":{"3":2})"},
        {R"("attempts2":{"3":"2","5":1})", R"("attempts2":{"3":2,"5":1})"},
        {R"("bracelet":{"score":40,"prevScore":40})", R"("bracelet":{"score":40})"},
        {R"("bracelet":{"score":40,"prevScore":0})", nullptr},
        {R"("firstTry":{"score":3})", R"("firstTry":{"score":3,"prevScore":3,"prevScoreForWinScreen":3,"playedLevels":[]})"},
        {R"("firstTry":{"playedLevels":[9]})", R"("firstTry":{"score":0,"prevScore":0,"prevScoreForWinScreen":0,"playedLevels":[9]})"},
        {R"("levelOfTheDay":{"dayIndex":2,"stepState":9})", R"("levelOfTheDay":{"dayIndex":2})"},
        {R"("hourCompetition":{"score":5})", ""},
        {R"("hourCompetition":{"score":5,"groupId":"g","scoreStamps":[{"time":1,"score":5}]})", nullptr},
        {R"("boatRace":{"currentSession":{"groupId":"g","startTime":5,"enemiesIds":["a","b","c"],"enemiesScores":[5,9]},"sessionsCount":1})",
         R"("boatRace":{"currentSession":{"groupId":"g","scoreStamps":[],"startTime":5,"enemiesIds":["a","b"],"enemiesScores":[5,9]},"sessionsCount":1})"},
        {R"("boatRace":{"currentSession":{"startTime":5},"sessionsCount":2,"lastSessionPlace":3})",
         R"("boatRace":{"sessionsCount":2,"lastSessionPlace":3})"},
    };
    for (auto [saved, expected] : cases) {
        std::string wanted = expected ? expected : saved;
        CHECK(Rewritten(saved) == (wanted.empty() ? "" : "," + wanted));
    }
}

TEST_CASE("An event's popup appears once a day, by the date in UTC") {
    EventState state(1, At(1, 0));
    CHECK(state.IsEventPopupCanBeShownDaily(At(1, 0)));
    state.SetLastPopupShownDate(At(1, 23, 59, 59));
    CHECK(!state.IsEventPopupCanBeShownDaily(At(1, 0)));
    CHECK(state.IsEventPopupCanBeShownDaily(At(2, 0)));
}

TEST_CASE("A random prize stays the same, in whatever order the server lists the choices") {
    std::vector<WeightedReward> choices = {{ItemReward::Coins, 1, 1, 1, 1'000'000},
                                           {RewardUtils::RewardFactoryFromDtoItemId("bomb"), 1, 1, 1, 1'000'000},
                                           {ItemReward::Coins, 2, 1, 1, 1'000'000}};
    const EventState state(1, At(1, 0));
    for (int key = 0; key < 9; ++key) {
        const auto drawn = state.Draw({{}, choices}, key);
        std::ranges::rotate(choices, choices.begin() + 1);
        CHECK(state.Draw({{}, choices}, key) == drawn);
        CHECK(drawn.size() == 2); // one reward of each group
    }
}

TEST_CASE("Events are old if they were activated more than the given number of days ago") {
    PlayerBundleEvents events;
    DateTime now = At(1, 12) + TimeSpan::FromDays(60);
    events.Add(EventState(1, At(1, 12) - TimeSpan::FromSeconds(1)));
    events.Add(EventState(2, At(1, 12)));
    CHECK(events.GetOldEventIds(60, now) == std::vector{1});
    CHECK_THROWS_WITH_AS(events.Add(EventState(2, now)), "Already has such event", InvalidOperationError);
    CHECK_THROWS(events.Get(3));
}

TEST_CASE("The level of the day changes at midnight in UTC") {
    BundleEventMeta meta{.start = At(10, 23), .levelOfTheDay = LevelOfTheDay{{101, 102, 103}}};
    LevelOfTheDayEventState state;
    CHECK(state.GetDayIndex(&meta, EventState(1, At(11, 0)), At(11, 0, 30)) == 1);
    state.dayIndex = 4;
    CHECK(state.GetActiveLevelNum(meta) == 102);
    CHECK(state.GetDailyTimeLeft(At(11, 22)) == TimeSpan::FromHours(2));
    CHECK_THROWS_WITH(state.GetActiveLevelNum({}), "Levels list is empty");
}

TEST_CASE("Each kind of event ends in its own way") {
    EventState state(1, At(1, 10));
    struct {
        EvtType type;
        std::optional<DateTime> started;
        DateTime finish, shown;
        bool passedAt13, collectsAt13;
    } cases[] = {
        {EvtType::piggy, {}, At(1, 14), At(1, 14), false, false},
        {EvtType::bracelet, {}, At(1, 11), At(1, 11), false, false},
        {EvtType::tournament, {}, At(1, 14), At(1, 12), true, true},
        {EvtType::hourCompetition, {}, At(1, 14), At(1, 12), true, false},
        {EvtType::hourCompetition, At(1, 11, 30), At(1, 14), At(1, 12, 30), true, true},
    };
    for (const auto& event : cases) {
        CAPTURE(event.type);
        CAPTURE(event.started);
        BundleEventMeta meta{.tpe = event.type, .start = At(1, 9), .pass = At(1, 12), .end = At(1, 14), .durationMinutes = 60};
        state.started = event.started;
        CHECK(meta.GetFinishTime(state) == event.finish);
        CHECK(meta.GetDisplayFinishTime(state) == event.shown);
        CHECK(!meta.IsFinished(state, event.finish));
        CHECK(meta.IsFinished(state, event.finish + TimeSpan(1)));
        CHECK(!meta.IsPassed(At(1, 12)));
        CHECK(meta.IsPassed(At(1, 13)) == event.passedAt13);
        CHECK(meta.IsCollectRewardState(state, At(1, 13)) == event.collectsAt13);
        EventState done = state;
        done.finished = true; // the player has received everything
        CHECK(meta.IsFinished(done, At(1, 10)));
    }
}

TEST_CASE("A boat race counts only points that are gained, and keeps the place only after a win") {
    BoatRaceEventState race;
    CHECK_THROWS_WITH(race.GetScore(), "Performing operation on null session!");
    race.StartNewSession(At(1, 10), "g");
    race.AddScore(95, 14);
    race.AddScore(96, 0);
    race.AddScore(97, -2);
    CHECK(race.currentSession->scoreStamps == std::vector<ScoreStamp>{{95, 14}});
    race.SetLastSessionPlace(2);
    race.SetEnd(At(1, 11));
    CHECK(!race.lastSessionPlace);
    race.AddScore(99, 1);
    race.SetLastSessionPlace(2);
    race.SetEnd(At(1, 11));
    CHECK(race.lastSessionPlace == 2);
}

TEST_CASE("A league lasts from one tournament to the next") {
    PlayerTournaments tournaments(TournamentsDto{.persistent = {{{.kind = 1, .leagueNum = 0}}}});
    CHECK(tournaments.GetPersistentLeagueNum(1) == 1);
    CHECK(tournaments.GetPersistentLeagueNum(2) == 1);
    tournaments.GetOrAddPersistent(2).leagueNum = 4;
    CHECK(tournaments.GetPersistentLeagueNum(2) == 4);
    CHECK(&tournaments.GetOrAddActive(17) == &tournaments.GetOrAddActive(17));
}

TEST_CASE("A gift link grants its gift once a day, to players who came through it") {
    TestPlayer test;
    CHECK(!GiftLinks::Check(test.platform, test.player));
    test.platform = PlatformImpl({.webgl = true}, JsUserDataDto{.platform = "fs", .fs = FsDataDto{.gift = "social_net_3mon"}}, true);
    const GiftLink* gift = GiftLinks::Check(test.platform, test.player);
    REQUIRE(gift);
    auto prizes = GiftLinks::OpenGiftPopupTask(
        *gift,
        [](const std::vector<Prize>& shown, std::function<void()> onOpened) {
            onOpened();
            return shown;
        },
        [&](const GiftLink& granted) {
            test.player.giftLink = PlayerGiftLink(GiftLinkDto{granted.name, ServerTime::GetTimeUnixMillis()});
        });
    CHECK(prizes[0].count == 1);
    CHECK(prizes[1].count == 30); // minutes
    TestPlayer::SetNow(1'700'000'000 + 86'400);
    CHECK(!GiftLinks::Check(test.platform, test.player));
    TestPlayer::SetNow(1'700'000'000 + 86'401);
    CHECK(GiftLinks::Check(test.platform, test.player));
}

TEST_CASE("The rewards of a tournament's goals are given one after the other, those of places by league") {
    const Tournament tournament{.personalGoals = {{100, {}}, {200, {}}, {300, {}}},
                                .leagues = {{.num = 2, .rewards = {{1, 1, {}}, {2, 3, {}}, {4, 10, {}}}}}};
    EventState state(1, At(1, 0));
    auto next = [&] {
        const GoalReward* goal = tournament.GetReachedPersonalGoalRewardToTake(200, state);
        return goal ? goal->goal : 0;
    };
    CHECK(next() == 100);
    state.AddRewardsTaken(100);
    CHECK(next() == 200);
    state.AddRewardsTaken(200);
    CHECK(next() == 0);
    CHECK_FALSE(tournament.GetReachedGroupGoalRewardToTake([]() -> int { throw InvalidOperationError("asked without need"); }, state));
    for (int place : {2, 3}) CHECK(tournament.GetFinalReward(2, place)->placeMin == 2);
    CHECK_FALSE(tournament.GetFinalReward(2, 11));
    CHECK_THROWS_AS(tournament.GetFinalReward(1, 1), ArgumentError);
}

TEST_CASE("An offer's row describes which players it is for") {
    SegmentOfferRow row{
        .payer = SegmentOfferPayer::payer, .levelRange = SegmentRange<int>{10, 50}, .maxGrossUsdRange = SegmentRange<double>{4.99, {}}};
    CHECK(row.MakeRowFilterString() == "payer,lvl10-50,mg4.99-");
    CHECK(row.IsInLevelRange(10));
    CHECK_FALSE(row.IsInLevelRange(50));
    CHECK(row.IsInAvgGrossUsdRange(0));
    CHECK_FALSE(row.IsInMaxGrossUsdRange(4.98));
    CHECK(row.IsInMaxGrossUsdRange(1000));
}

TEST_CASE("Each kind of event has its own rules for its dates") {
    struct {
        EvtType type;
        int minutes;
        DateTime pass;
        const char* fault;
    } cases[] = {
        {EvtType::tournament, 0, At(1, 12), ""},
        {EvtType::tournament, 0, At(1, 14), "Event of type tournament must have pass < end!"},
        {EvtType::boatRace, 30, At(1, 12), "Event of type boatRace must not have durationMinutes! Now durationMinutes > 0"},
        {EvtType::bracelet, 0, At(1, 14), "Event of type bracelet must have durationMinutes! Now durationMinutes = 0."},
        {EvtType::gemFever, 0, At(1, 12), "Event of type gemFever must not have pass! Now pass != end!"},
        {EvtType::hourCompetition, 60, At(1, 12), ""},
        {EvtType::levelOfTheDay, 0, At(1, 14), ""},
    };
    for (const auto& event : cases) {
        CHECK(BundleEventMeta{.tpe = event.type, .pass = event.pass, .end = At(1, 14), .durationMinutes = event.minutes}.ValidateMeta() ==
              event.fault);
    }
}
