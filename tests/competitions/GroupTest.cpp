#include "competitions/Rivals.h"
#include "competitions/Tournament.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "engine/json/JsonRead.h"
#include "events/core/EventCalendar.h"
#include "foundation/EvtType.h"
#include "player/gamedata/EventMetaDto.h"
#include "tests/competitions/CompetitionsWorld.h"
#include "ui/events/UIEvents.h"

using Paths = std::vector<std::string>;

TEST_CASE("Each competition has its own rule for the player's place among equal scores") {
    auto table = [](std::vector<int> others, int own, size_t behind) {
        GroupTable rows;
        for (int score : others) rows.push_back({.userId = std::to_string(rows.size()), .score = score});
        std::string text;
        for (auto& row : GroupTables::WithPlayer(rows, {.userId = "me", .score = own}, behind))
            text += (row.userId == "me" ? "me" : row.userId) + " ";
        return text;
    };
    // In a race or a tournament, one member with the same score stays in front of the player.
    CHECK(table({7, 5, 5, 3}, 5, 1) == "0 1 me 2 3 ");
    // In an hour competition, the player is placed before equal members.
    CHECK(table({7, 5, 5}, 5, 0) == "0 me 1 2 ");
    CHECK(table({3, 9, 9}, 4, 1) == "1 2 me 0 ");
    CHECK(table({9, 8}, 10, 1) == "me 0 1 ");
    CHECK(table({}, 0, 1) == "me ");
}

TEST_CASE("Even the longest name doesn't reach the score beside it") {
    CompetitionsWorld world(CompetitionsWorld::Rivals::onServer);
    for (const std::string row : {"TntRow", "HourRow", "BoatRaceTrack"}) {
        CAPTURE(row);
        SceneObject& copy = Templates::Load(row).Copy(nullptr);
        for (Label* label : copy.GetAllInChildren<Label>()) {
            if (!label->object->name.starts_with("playerName")) continue;
            label->SetText(std::string(16, 'W')); // the longest and widest name possible
            CHECK_FALSE(label->Overflows());
        }
    }
}

TEST_CASE("The table of an hour competition is requested once a minute, and contains the player's own score") {
    CompetitionsWorld world(CompetitionsWorld::Rivals::onServer);
    const std::string update = "POST https://game/competition/update/g%201";
    world.web.On("POST https://game/competition/init/raining-hearts", {.body = R"({"id":"g 1","competitors":[{"id":"a","score":0}]})"});
    CHECK(world.Init(heartsId) == "g 1");
    const JsonValue sent = JsonValue::Parse(world.web.requests[0].body);
    CHECK(sent["durationSeconds"].Integer() == 3600);
    CHECK(sent["groupSize"].Integer() == 5);
    CHECK(sent["start"].Text() == "2023-11-14T22:13:20Z");

    // The reply includes the player, and one competitor too many.
    world.web.On(
        update,
        {.body =
             R"({"competitors":[{"id":"a","score":7},{"id":"u1","score":2},{"id":"b","score":5},{"id":"c","score":5},{"id":"d","score":1},{"id":"e","score":9}]})"});
    CHECK(world.Ask(heartsId, 5) == "7 (5) 5 5 1");
    CHECK(JsonValue::Parse(world.web.requests[1].body)["score"].Integer() == 5);
    CHECK(world.Ask(heartsId, 7) == "(7) 7 5 5 1");
    CHECK(world.web.requests.size() == 2);
    // A `notBefore` in the future is ignored, so no request is sent.
    CHECK(world.Ask(heartsId, 7, {.notBefore = world.Now() + TimeSpan::FromSeconds(1)}) == "(7) 7 5 5 1");
    world.Wait(TimeSpan::FromSeconds(30));
    // The last table is older than this `notBefore`, so a request is sent immediately.
    CHECK(world.Ask(heartsId, 7, {.notBefore = world.Now()}) == "(7) 7 5 5 1");
    CHECK(world.web.requests.size() == 3);
    world.Wait(TimeSpan::FromSeconds(60));
    world.Ask(heartsId, 8);
    CHECK(world.web.requests.size() == 4);
    // Another competition has its own group.
    world.web.On("POST https://game/competition/init/rainbow-rush", {.body = R"({"id":"g2","competitors":[]})"});
    CHECK(world.Init(hourId) == "g2");
}

TEST_CASE("If the server's replies are useless, the last good table stays") {
    CompetitionsWorld world(CompetitionsWorld::Rivals::onServer);
    const std::string update = "POST https://game/competition/update/g%201";
    std::string body = R"({"competitors":[{"id":"a","score":7}]})";
    world.web.On(update, [&](auto&) { return WebReply{.status = 200, .body = body}; });
    CHECK(world.Ask(raceId, 1) == "7 (1)");
    for (const char* bad : {"{}", "[]", R"({"finished":false})", R"({"competitors":[{"id":"a"},{"id":"a"}]})", "<html>"}) {
        body = bad;
        world.Wait(TimeSpan::FromMinutes(2));
        INFO(bad);
        CHECK(world.Ask(raceId, 1) == "failed");
        CHECK(world.Text(world.Service(raceId).GetSortedTable("g 1", 2)) == "7 (2)"); // the last good table stays
        const size_t asked = world.web.requests.size();
        CHECK(world.Ask(raceId, 1) == "failed"); // too soon after a failure
        CHECK(world.web.requests.size() == asked);
        CHECK(world.Ask(raceId, 1, {.ignoreRetryDelay = true}) == "failed");
        CHECK(world.web.requests.size() == asked + 1);
    }
}

TEST_CASE("While nobody else has joined a group, the player is alone in its table, and first") {
    CompetitionsWorld world(CompetitionsWorld::Rivals::onServer);
    std::string others;
    world.web.On("POST https://game/competition/update/g%201",
                 [&](auto&) { return WebReply{.status = 200, .body = R"({"competitors":[)" + others + "]}"}; });
    for (int id : {raceId, hourId}) {
        for (const char* nobody : {"", R"({"id":"u1","score":3})"}) {
            others = nobody;
            CHECK(world.Ask(id, 4) == "(4)");
            world.Wait(TimeSpan::FromMinutes(2));
        }
        others = R"({"id":"a","score":7})";
        CHECK(world.Ask(id, 4) == "7 (4)");
    }
}

TEST_CASE("A table that arrives late is still used, but one without any known player isn't") {
    CompetitionsWorld world(CompetitionsWorld::Rivals::onServer);
    world.web.On("POST https://game/competition/update/g%201", [&](auto&) {
        world.Wait(TimeSpan::FromMinutes(2));
        return WebReply{.status = 200, .body = R"({"competitors":[{"id":"a","score":7}]})"};
    });
    CHECK(world.Ask(raceId, 1) == "7 (1)");
    world.web.On("POST https://game/tnt-group-scores", {.body = R"({"scores":{"ghost":99}})"});
    world.web.On("POST https://game/tnt-group-players", {.body = R"({"players":{}})"});
    CHECK(world.Ask(cupId, 1, {}, "12") == "failed");
    CHECK(world.Paths() == Paths{"/competition/update/g%201", "/tnt-group-scores", "/tnt-group-players"});
}

// An hour in the town, in which the server answers every request with the status 502. Now and then the player returns from a level.
TEST_CASE("A town left open asks a broken server about once a minute for each competition") {
    CompetitionsWorld world(CompetitionsWorld::Rivals::onServer);
    for (const char* path : {"competition/update/hour", "competition/update/race", "tnt-group-scores"})
        world.web.On(std::string("POST https://game/") + path, {.status = 502});
    world.Wait(TimeSpan::FromSeconds(1));
    world.player.commands.ExecuteOrFail(HCSetGroupCommand{hourId, "hour"});
    world.player.commands.ExecuteOrFail(StartBundleEventCommand{world.Meta(hourId), world.Now()});
    world.player.commands.ExecuteOrFail(BRCreateSessionCommand{raceId, "race", world.Now(), BoatRaceStartContext::manual});
    world.player.commandsOld.Execute(UpdateTOScoreCommand{cupId, 40});
    world.player.commands.ExecuteOrFail(ServerAssignTntGroupCommand{cupId, 12});
    world.player.commandsOld.Execute(
        TransferTournamentGoalRewardsCommand{{ItemReward::Coins(1)}, world.player.player().bundleEvents.Get(cupId), 30});
    for (const DateTime end = world.Now() + TimeSpan::FromHours(1); world.Now() < end;) {
        auto& screen = SceneObject::New("Screen");
        UITaskManager tasks(*screen.transform);
        world.EnterTown(screen, tasks);
        CHECK(World::FindAll<EventBtn>().size() == 3);
        for (int i = 0; i < 200; ++i, world.Wait(TimeSpan::FromSeconds(0.2))) world.Frame();
        screen.Destroy();
        world.Frame();
    }
    std::map<std::string, int> asked;
    for (const std::string& path : world.Paths()) ++asked[path];
    for (auto& [path, times] : asked) {
        CAPTURE(path);
        CHECK(times <= 60 * 3);
    }
    CHECK(asked["/competition/update/hour"] > 30);
    CHECK(asked["/tnt-group-scores"] > 30);
}

TEST_CASE("Everything that asks for a table while a request is running gets the answer to that request") {
    CompetitionsWorld world(CompetitionsWorld::Rivals::onServer);
    world.web.On("POST https://game/competition/update/g%201", {.body = R"({"finished":true,"competitors":[{"id":"a","score":7}]})"}, 2);
    world.player.commands.ExecuteOrFail(BRCreateSessionCommand{raceId, "g 1", world.Now(), BoatRaceStartContext::manual});
    int answers = 0;
    for (int i = 0; i < 20; ++i) {
        world.owner.Start([](GroupService& service, int& answers) -> Task<> {
            answers += (co_await service.LazyUpdateScoreTable("g 1", 1)).size() == 2;
        }(world.Service(raceId), answers));
        world.Run(0.2f);
    }
    CHECK(answers == 20);
    CHECK(world.web.requests.size() == 1);
    CHECK(world.player.player().bundleEvents.Get(raceId).boatRace.IsFinished()); // the server has closed the group
}

TEST_CASE("A failed request about one race doesn't affect the next race") {
    CompetitionsWorld world(CompetitionsWorld::Rivals::onServer);
    world.web.On("POST https://game/competition/update/old", {.body = "?"}, 1);
    world.web.On("POST https://game/competition/update/new", {.body = R"({"competitors":[{"id":"a","score":7}]})"});
    world.owner.Start([](GroupService& service) -> Task<> {
        try {
            co_await service.LazyUpdateScoreTable("old", 15);
        } catch (const Error&) {}
    }(world.Service(raceId)));
    CHECK(world.Ask(raceId, 1, {.ignoreRetryDelay = true}, "new") == "7 (1)");
}

TEST_CASE("A late answer about the previous group doesn't replace the first table of the new one") {
    CompetitionsWorld world(CompetitionsWorld::Rivals::onServer);
    world.web.On("POST https://game/competition/update/old", {.body = R"({"competitors":[{"id":"a","score":15}]})"}, 1);
    world.web.On("POST https://game/competition/init/boat-race", {.body = R"({"id":"new","competitors":[{"id":"b","score":0}]})"});
    std::string old;
    world.owner.Start([](GroupService& service, std::string& old) -> Task<> {
        try {
            co_await service.LazyUpdateScoreTable("old", 15);
        } catch (const Error& error) {
            old = error.what();
        }
    }(world.Service(raceId), old));
    CHECK(world.Init(raceId) == "new");
    world.Run(2);
    CHECK(old == "The player has joined another group meanwhile");
    CHECK(world.Text(world.Service(raceId).GetSortedTable("new", 1)) == "(1) 0");
}

struct TableListener : UIEventSubscriber {
    explicit TableListener(const CompetitionsWorld& world) : world(world) { Subscribe(); }
    void OnUiEvent(const UIEvent& event) override {
        if (auto* table = event.As<CompetitionTableUpdatedEvent>()) heard.push_back(world.Text(table->sortedRows));
    }
    const CompetitionsWorld& world;
    std::vector<std::string> heard;
};

TEST_CASE("A tournament asks who its players are only if one of them is unknown") {
    CompetitionsWorld world(CompetitionsWorld::Rivals::onServer);
    const TableListener screens(world);
    const std::string scores = "POST https://game/tnt-group-scores", players = "POST https://game/tnt-group-players";
    world.web.On(scores, {.body = R"({"scores":{"a":50,"u1":10,"b":50,"ghost":99}})"});
    world.web.On(scores, {.body = R"({"scores":{"a":60,"u1":10,"b":50}})"});
    world.web.On(
        players,
        {.body = R"({"players":{"a":{"nick":"A","c":true},"b":{"nick":"B","fbUserId":"7"},"u1":{"nick":"Me"},"late":{"nick":"L"}}})"});
    CHECK(world.Ask(cupId, 50, {}, "12") == "50 (50) 50");
    CHECK(JsonValue::Parse(world.web.requests[0].body)["groupId"].Text() == "12");
    world.Wait(TimeSpan::FromMinutes(1));
    CHECK(world.Ask(cupId, 55, {}, "12") == "60 (55) 50");
    CHECK(world.Paths() == Paths{"/tnt-group-scores", "/tnt-group-players", "/tnt-group-scores"});
    const GroupTable table = world.Service(cupId).GetSortedTable("12", 55);
    CHECK(table[0].cheater);
    CHECK(table[2].fbUserId == "7");
    CHECK(screens.heard == std::vector<std::string>{"50 50 (10)", "60 50 (10)"});
}

TEST_CASE("A player who is moved to another group of the tournament sees nobody from the old one") {
    CompetitionsWorld world(CompetitionsWorld::Rivals::onServer);
    for (const char* group : {R"({"scores":{"a":50,"u1":10}})", R"({"scores":{"b":30,"u1":10}})"})
        world.web.On("POST https://game/tnt-group-scores", {.body = group});
    world.web.On("POST https://game/tnt-group-players", {.body = R"({"players":{"a":{"nick":"A"},"b":{"nick":"B"},"u1":{"nick":"Me"}}})"});
    CHECK(world.Ask(cupId, 10, {}, "12") == "50 (10)");
    CHECK(world.Ask(cupId, 10, {}, "13") == "30 (10)");
}

TEST_CASE("A group made up in the console doesn't change, even after a restart") {
    CompetitionsWorld world(CompetitionsWorld::Rivals::ofConsole);
    const TableListener screens(world);
    for (int twice = 0; twice < 2; ++twice)
        Competitions::Of(world.app)
            .Fake(world.Meta(cupId))
            .SetTable({{.userId = "a", .score = 3}, {.userId = "u1"}, {.userId = "b", .score = 8}});
    CHECK(screens.heard == std::vector<std::string>{"8 3 (0)"});
    for (int id : {raceId, hourId, heartsId}) CHECK(world.Init(id) == "1");
    const std::string race = world.Ask(raceId, 0), hour = world.Ask(hourId, 0);
    CHECK(race == EndingWith("(0)"));
    world.Wait(TimeSpan::FromDays(1));
    CHECK(world.Ask(raceId, 0) == race);
    CHECK(world.Ask(hourId, 6) == StartingWith("(6)")); // the best rival has 6, and the player wins a tie
    CompetitionsFeature().registerServices(world.app);  // reads the files again, as a restart does
    CHECK(world.Ask(raceId, 0) == race);
    CHECK(world.Ask(hourId, 0) == hour);
    // The id of a removed event may be used again, for an event of another kind.
    BundleEventMeta other = world.Meta(raceId);
    other.tpe = EvtType::tournament;
    CHECK(Competitions::Of(world.app).Fake(other).Rows().empty());
    Competitions::Of(world.app).Fake(world.Meta(raceId)).ClearTable();
    CHECK_FALSE(Files::Read(Files::DataFolder() + "/fake-boat-race-table.json"));
}

TEST_CASE("Rivals in the calendar's events depend only on the time, even after the clock was wrong") {
    CompetitionsWorld world(CompetitionsWorld::Rivals::ofCalendar);
    world.Init(raceId);
    world.player.commands.ExecuteOrFail(BRCreateSessionCommand{raceId, "1", world.Now(), BoatRaceStartContext::manual});
    CHECK(world.Ask(raceId, 0) == "0 (0) 0 0 0");
    world.Wait(TimeSpan::FromDays(2));
    const std::string later = world.Ask(raceId, 0);
    CHECK(later == EndingWith(" (0)"));
    const std::string file = Files::DataFolder() + "/fake-boat-race-table.json"; // written only when something has changed
    Files::Delete(file);
    CHECK(world.Ask(raceId, 0) == later);
    CHECK_FALSE(Files::Read(file));
    world.Wait(TimeSpan::FromDays(8));
    CHECK(world.Ask(raceId, 0) != later);
    world.Wait(TimeSpan::FromDays(-8));
    CHECK(world.Ask(raceId, 0) == later);
    // When the player finishes the race, the rivals' scores stop changing. Those who were faster stay in front.
    world.Wait(TimeSpan::FromDays(3));
    for (int i = 0; i < 15; ++i) world.player.commands.ExecuteOrFail(BRAddScoreCommand{raceId, 1, world.Now()});
    const std::string arrived = world.Ask(raceId, 15);
    world.Wait(TimeSpan::FromDays(3));
    CHECK(world.Ask(raceId, 15) == arrived);
    CHECK(arrived != Containing("(15) 15"));
}

// Checks the events of the game's own calendar with a player who wins five levels a day. This player should be first in about every third
// race, but seldom in an hour competition, and should move up a league in about two weeks of three. The group should reach its last goal
// in half of the weeks. A player who has only just joined should move down.
TEST_CASE("Rivals are neither too strong nor too weak") {
    const CompetitionsWorld world(CompetitionsWorld::Rivals::ofCalendar);
    const std::string calendar = "events/calendar.json";
    const JsonValue file =
        EventCalendar::MakeEventsFile(JsonValue::Parse(Resources::LoadText(calendar).value(), calendar, JsonValue::Dialect::relaxed), {},
                                      DateTime::Of(2026, 1, 5), [](const std::string& fault) { FAIL(fault); });
    constexpr int count = 400;
    // Returns the percentage of `count` events, each with other rivals, for which `happens` is true.
    auto share = [](BundleEventMeta event, const std::function<bool(const BundleEventMeta&)>& happens) {
        int times = 0;
        for (int i = 0; i < count; ++i, event.id += 100'000) times += happens(event);
        return times * 100 / count;
    };
    std::set<std::string> seen;
    for (const JsonValue& entry : file["events"].Items()) {
        EventMetaDto dto;
        ReadJson(entry, dto);
        const BundleEventMeta meta = MakeEventMeta(dto, [](const std::string&) { return nullptr; }, [](const std::string&) {});
        CAPTURE(meta.name);
        if (meta.tpe == EvtType::boatRace && seen.insert(meta.name).second) {
            const int first = share(meta, [](auto& race) {
                return Rivals::At(race, race.start, race.start + TimeSpan::FromDays(3)).front().score < BoatRaceEventState::levelsToWin;
            });
            CHECK(std::abs(first - 33) < 8);
        }
        if (meta.tpe == EvtType::hourCompetition && seen.insert(meta.name).second) {
            const int points = 5 * (meta.hourCompetition->type == HourCompetitionType::rainbowRush ? 85 : 60);
            const int first = share(meta, [=](auto& hour) {
                const GroupTable others = Rivals::At(hour, hour.start, hour.start + TimeSpan::FromHours(1));
                CHECK(others.back().score > 0);
                return others.front().score <= points;
            });
            CHECK(std::abs(first - 15) < 10);
        }
        if (meta.tpe == EvtType::tournament && seen.insert(meta.name).second) {
            // The player wins 32 levels in the week. The last personal goal needs 60 levels.
            const int points = 32 * meta.tournament->personalGoals.back().goal / 60;
            const int up = share(meta, [=](auto& week) { return Rivals::At(week, week.start, week.pass)[9].score < points; });
            const int lastGoal = share(meta, [=](auto& week) {
                return TournamentRules::SumOf(Rivals::At(week, week.start, week.pass)) + points >= week.tournament->groupGoals.back().goal;
            });
            const int firstGoal = meta.tournament->minGoal->goal, lowest = *Leagues::Find(*meta.tournament, 2)->placeDown;
            const int down = share(meta, [=](auto& week) {
                return Rivals::At(week, week.start, week.pass)[static_cast<size_t>(lowest) - 2].score > firstGoal;
            });
            CHECK(std::abs(up - 65) < 20);
            CHECK(std::abs(lastGoal - 50) < 10);
            CHECK(down > 90);
            CHECK(Rivals::At(meta, meta.start, meta.start).front().score == firstGoal);
            CHECK(meta.tournament->groupGoals.front().goal > meta.tournament->groupSize * firstGoal);
        }
    }
    CHECK(seen.size() == 7);
    // A server's file may have goals that the calendar doesn't have, such as gems. One level brings many gems, so the rivals need
    // much higher scores.
    BundleEventMeta gems = world.Meta(cupId);
    gems.tournament->target = TournamentTarget::specialGem;
    CHECK(Rivals::At(gems, gems.start, gems.pass)[24].score > Rivals::FirstScore(gems) + 50);
}

TEST_CASE("Without a server the player joins a group of the tournament on reaching its first goal") {
    CompetitionsWorld world(CompetitionsWorld::Rivals::ofCalendar);
    auto announce = [&] {
        UIEventManager::OnEvent(BundleActiveEvent({world.Meta(cupId), world.player.player().bundleEvents.Get(cupId)}, EvtType::tournament));
    };
    auto group = [&] { return world.player.player().tournaments.GetActive(cupId)->groupId; };
    world.player.commandsOld.Execute(UpdateTOScoreCommand{cupId, 29});
    announce();
    CHECK_FALSE(group());
    world.player.commandsOld.Execute(UpdateTOScoreCommand{cupId, 1});
    announce();
    CHECK(group() == 1);
    const std::string table = world.Ask(cupId, 30, {}, "1");
    CHECK(std::ranges::count(table, ' ') == 49);
    CHECK(table == Containing("(30)"));
}
