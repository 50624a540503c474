#include "events/EventsAdm.h"
#include "events/core/EventCalendar.h"
#include "foundation/EvtType.h"
#include "tests/events/EventsWorld.h"
#include "tests/helpers/InTimeZone.h"

static const JsonValue& Good() {
    static const JsonValue file = JsonValue::Parse(R"({"events": [
        {"id": 1, "name": "gems", "tpe": "bracelet", "start": "2026-01-07T00:00:00Z", "end": "2026-01-09T00:00:00Z", "duration": {"minutes": 60},
            "bracelet": {"gems": [{"color": 2, "count": 3, "rewards": [{"simple": {"itemId": "coin", "count": 5}}]}]}},
        {"id": 2, "name": "sale", "tpe": "segmentOffer", "start": "2026-01-07T01:00:00Z", "end": "2026-01-09T00:00:00Z", "duration": {"minutes": 60},
            "segmentOffer": {"rows": [
                {"payer": "zero", "levelRange": [10, null], "products": [{"rewards": []}, {"productId": "segment", "rewards": []}], "soldOutRewards": []},
                {"payer": "payer", "products": [], "soldOutRewards": []}]}},
        {"id": 3, "name": "pig", "tpe": "piggy", "start": "2026-01-07T02:30:00+02:00", "end": "2026-01-09T00:00:00Z"}
    ]})");
    return file;
}
static JsonValue OnlyGems() {
    JsonValue file = Good();
    file["events"].Items().resize(1);
    return file;
}
static JsonValue Steps(const std::vector<int>& counts) {
    std::string steps;
    for (int count : counts) steps += fmt::format(R"({}{{"count": {}, "rewards": []}})", steps.empty() ? "" : ", ", count);
    return JsonValue::Parse(R"({"steps": [)" + steps + "]}");
}
static WebReply Reply(const JsonValue& file) { return {.body = file.ToText()}; }

TEST_CASE("A bad entry in the events file affects no other entry, and one log line says what is wrong") {
    using Spoil = std::function<void(JsonValue & bracelet, JsonValue & sale, JsonValue & pig)>;
    const struct {
        Spoil spoil;
        const char *stay, *line;
    } cases[] = {
        {[](auto& gems, auto&, auto&) { gems.Remove("start"); }, "3:pig 2:sale", "Event 1:gems is left out: \"start\" is missing"},
        {[](auto& gems, auto&, auto&) { gems["end"] = "tomorrow"; }, "3:pig 2:sale", "Event 1:gems is left out: \"tomorrow\" is no date"},
        {[](auto& gems, auto&, auto&) { gems["duration"]["minutes"] = "60"; }, "3:pig 2:sale", "Event 1:gems is left out: 1:"},
        {[](auto& gems, auto&, auto&) { gems["bracelet"].Remove("gems"); }, "3:pig 2:sale",
         "Event 1:gems is left out: \"gems\" is missing"},
        {[](auto& gems, auto&, auto&) { gems["bracelet"]["gems"].Items()[0]["rewards"].Items()[0]["simple"]["itemId"] = "gold"; },
         "3:pig 2:sale", "Event 1:gems is left out: Unknown reward item: gold"},
        {[](auto& gems, auto&, auto&) {
             for (int i = 0; i < 7; ++i) gems["bracelet"]["gems"].Items().push_back(JsonValue(gems["bracelet"]["gems"].Items()[0]));
         },
         "3:pig 2:sale", "Event 1:gems is left out: \"gems\" has 8 entries, not 1 to 7"},
        {[](auto& gems, auto&, auto&) { gems["bracelet"]["gems"].Items()[0]["color"] = 8; }, "3:pig 2:sale",
         "Event 1:gems is left out: no gem has the color 8"},
        {[](auto& gems, auto&, auto&) { gems["firstTry"] = Steps({1, 2, 3, 4}); }, "3:pig 2:sale",
         "Event 1:gems is left out: \"steps\" has 4 entries, not 1 to 3"},
        {[](auto& gems, auto&, auto&) { gems["firstTry"] = Steps({2, 2}); }, "3:pig 2:sale",
         "Event 1:gems is left out: each step's count must be higher than the one before"},
        {[](auto& gems, auto&, auto&) { gems = 7; }, "3:pig 2:sale", "Event : is left out: "},
        {[](auto&, auto& sale, auto&) { sale["segmentOffer"]["rows"].Items()[1]["payer"] = "Payer"; }, "1:gems 3:pig",
         "Event 2:sale is left out: Unknown segment offer payer type: Payer"},
        {[](auto&, auto&, auto& pig) { pig["pass"] = "2026-01-08T00:00:00Z"; }, "1:gems 2:sale",
         "Meta validation failed for 3:pig. Event of type piggy must not have pass! Now pass != end!"},
        {[](auto&, auto&, auto& pig) { pig["tpe"] = "Piggy"; }, "1:gems 2:sale", "Unknown event type for 3:pig"},
        {[](auto&, auto&, auto& pig) { pig["minClientVersion"] = "99.0"; }, "1:gems 2:sale", "App version too low for 3:pig"},
    };
    for (auto& [spoil, stay, line] : cases) {
        CAPTURE(line);
        JsonValue file = Good();
        auto& entries = file["events"].Items();
        spoil(entries[0], entries[1], entries[2]);
        EventsWorld world(eventsUrl);
        world.web.On("GET https://events/events.json", Reply(file));
        world.StartLoader();
        world.Run(0.1f);
        CHECK(world.Loaded() == stay);
        int told = 0;
        for (auto& text : world.lines) told += text.find(line) != std::string::npos;
        CHECK(told == 1);
        world.TakeErrors();
    }
}

TEST_CASE("A row with a misspelt product is left out instead of becoming free") {
    JsonValue file = Good();
    file["events"].Items()[1]["segmentOffer"]["rows"].Items()[0]["products"].Items()[1]["productId"] = "segmant";
    EventsWorld world(eventsUrl);
    world.web.On("GET https://events/events.json", Reply(file));
    world.StartLoader();
    world.Run(0.1f);
    const auto& rows = world.player.liveEvents.GetBundleEventMeta(2)->segmentOffer->rows;
    REQUIRE(rows.size() == 1);
    CHECK(rows[0].MakeRowFilterString() == "payer");
    REQUIRE(world.warnings.size() == 1);
    CHECK(world.warnings[0] == Containing("Event 2:sale: Unknown product, its row is left out: segmant"));
}

TEST_CASE("In an events file, null counts as missing") {
    EventsWorld world(eventsUrl);
    world.web.On("GET https://events/events.json", {.body = R"({"events": [
        {"id": 1, "name": "day", "tpe": "levelOfTheDay", "start": "2026-01-07T00:00:00Z", "pass": null, "end": "2026-01-09T00:00:00Z", "duration": null, "minClientVersion": null,
            "assetBundles": null, "rewards": null, "tournament": null, "levelOfTheDay": {"levels": [{"num": 5}, null, {}, {"num": null}]}},
        {"id": 2, "name": null, "tpe": null, "start": "2026-01-07T00:00:00Z", "end": "2026-01-09T00:00:00Z"},
        {"id": 3, "name": "cup", "tpe": "tournament", "start": "2026-01-07T00:00:00Z", "pass": "2026-01-08T00:00:00Z", "end": "2026-01-09T00:00:00Z",
            "tournament": {"kind": 1, "groupSize": 9, "target": "redGem", "minGoal": null, "personalGoals": null, "groupGoals": null, "leagues": [{"num": 1, "placeUp": null, "placeDown": null, "rewards": []}]}}]})"});
    world.StartLoader();
    world.Run(0.1f);
    CHECK(world.Loaded() == "1:day 3:cup");
    CHECK(world.player.liveEvents.GetBundleEventMeta(1)->levelOfTheDay->levels == std::vector{5, 0, 0, 0});
    CHECK(world.player.liveEvents.GetBundleEventMeta(3)->tournament->minGoal->goal == 1); // the first point is enough
}

TEST_CASE("A tournament's goals are sorted from low to high, whatever their order in the file") {
    EventsWorld world(eventsUrl);
    world.web.On("GET https://events/events.json", {.body = R"({"events": [
        {"id": 3, "name": "cup", "tpe": "tournament", "start": "2026-01-07T00:00:00Z", "pass": "2026-01-08T00:00:00Z", "end": "2026-01-09T00:00:00Z",
            "tournament": {"kind": 1, "groupSize": 9, "target": "redGem", "leagues": [{"num": 1, "rewards": []}],
                "personalGoals": [{"goal": 300, "rewards": []}, {"goal": 100, "rewards": []}, {"goal": 200, "rewards": []}],
                "groupGoals": [{"goal": 5000, "rewards": []}, {"goal": 1000, "rewards": []}]}}]})"});
    world.StartLoader();
    world.Run(0.1f);
    const Tournament& cup = *world.player.liveEvents.GetBundleEventMeta(3)->tournament;
    for (auto* ladder : {&cup.personalGoals, &cup.groupGoals}) CHECK(std::ranges::is_sorted(*ladder, {}, &GoalReward::goal));
    CHECK(cup.personalGoals.size() + cup.groupGoals.size() == 5);
}

TEST_CASE("An event without a time zone starts by the device's local time") {
    const InTimeZone riga("EET-2");
    for (const char* start : {"2026-01-07T12:00:00", "2026-01-07 12:00", "2026-01-07T10:00:00Z", "2026-01-07 13:00:00+03"}) {
        CAPTURE(start);
        const EventMetaDto event{.tpe = "piggy", .start = start, .end = "2026-01-09"};
        CHECK(MakeEventMeta(event, [](auto&) { return nullptr; }, [](auto&) {}).start == DateTime::Of(2026, 1, 7, 10));
    }
}

TEST_CASE("Of the events that a developer adds, the console lists only those that the game accepts") {
    EventsWorld world;
    EventsAdm console(world.app, world.StartLoader());
    EventMetaDto event{.id = -1, .fake = true, .tpe = "boatRace", .start = "2026-01-07T11:00:00Z"};
    event.pass = event.end = "2026-01-09T12:00:00Z";
    console.AdmUpdateFakeEvent(event); // rejected, because the event leaves no time to collect the prize
    CHECK(console.AdmLoadFakeEvents().empty());
    CHECK(world.TakeErrors().size() == 1);
    event.end = "2026-01-09T13:00:00Z";
    console.AdmUpdateFakeEvent(event);
    CHECK(console.AdmLoadFakeEvents().size() == 1);
}

TEST_CASE("If the server sends no usable events file, the last good one is used") {
    EventsWorld world(eventsUrl);
    const std::string get = "GET https://events/events.json";
    world.web.On(get, Reply(Good()));
    world.StartLoader();
    world.Run(0.1f);
    CHECK(world.Loaded() == "1:gems 3:pig 2:sale");
    struct {
        WebReply reply;
        float delay;
        size_t errors;
        const char* loaded;
    } cases[] = {
        {{.body = Good().ToText().substr(0, 400)}, 0, 1, "1:gems 3:pig 2:sale"},
        {{.body = R"({"status":"maintenance"})"}, 0, 0, "1:gems 3:pig 2:sale"},
        {{.status = 502, .body = R"({"events": []})"}, 0, 0, "1:gems 3:pig 2:sale"},
        {FakeWeb::Lost(), 0, 0, "1:gems 3:pig 2:sale"},
        {FakeWeb::Lost(), 30, 0, "1:gems 3:pig 2:sale"},
        {{.body = "{}"}, 0, 0, ""}, // a valid file without any events
    };
    for (auto& [reply, delay, errors, loaded] : cases) {
        world.player.events.reset();
        FakeWeb web;
        web.On(get, reply, delay);
        world.StartLoader();
        world.Run(0.1f);
        CHECK(world.Loaded() == loaded);
        CHECK(world.TakeErrors().size() == errors);
    }
}

TEST_CASE("While the server is being asked, no event starts because of the file from the last visit") {
    SetEventKind(EvtType::bracelet, {.begin = [](auto&, auto&) { return true; }});
    JsonValue putOff = OnlyGems();
    putOff["events"].Items()[0]["start"] = "2026-01-08T00:00:00Z";
    // The event "gems" lasts an hour from the moment at which the player gets it. So if it begins today, it is over tomorrow.
    struct {
        WebReply reply;
        const char *today, *tomorrow;
    } cases[] = {{Reply(putOff), "", "gems"}, {FakeWeb::Lost(), "gems", ""}};
    for (auto& [reply, today, tomorrow] : cases) {
        EventsWorld world(eventsUrl, DateTime::Of(2026, 1, 6, 12));
        const std::string get = "GET https://events/events.json";
        world.web.On(get, Reply(OnlyGems()));
        world.StartLoader();
        world.Run(0.1f);

        TestGame::SetNow(DateTime::Of(2026, 1, 7, 12));
        FakeWeb web;
        web.On(get, reply, 7);
        world.StartLoader();
        world.Run(6);
        CHECK(world.Running() == "");
        world.Run(1.5f);
        CHECK(world.Running() == today);
        TestGame::SetNow(DateTime::Of(2026, 1, 8, 12));
        world.Run(5);
        CHECK(world.Running() == tomorrow);
    }
}

TEST_CASE("An event that the server postpones goes on for players who have already started it") {
    SetEventKind(EvtType::bracelet, {.begin = [](auto&, auto&) { return true; }});
    JsonValue putOff = OnlyGems();
    putOff["events"].Items()[0]["start"] = "2026-01-08T00:00:00Z";
    EventsWorld world(eventsUrl);
    for (const JsonValue& file : {OnlyGems(), putOff}) {
        FakeWeb web;
        web.On("GET https://events/events.json", Reply(file));
        world.StartLoader();
        world.Run(0.1f);
        CHECK(world.Running() == "gems");
        TestGame::SetNow(DateTime::Of(2026, 1, 7, 12, 50));
    }
}

TEST_CASE("An event that the server has extended by months goes on, even if the file from the last visit says it is over") {
    SetEventKind(EvtType::piggy, {.begin = [](auto&, auto&) { return true; }});
    JsonValue longer = Good();
    longer["events"].Items()[2]["end"] = "2026-05-01T00:00:00Z";
    EventsWorld world(eventsUrl);
    const DateTime began = ServerTime::GetUtcNow().Date();
    for (const JsonValue& file : {Good(), longer}) {
        FakeWeb web;
        web.On("GET https://events/events.json", Reply(file));
        world.player.events.reset();
        world.StartLoader();
        world.Run(0.1f);
        CHECK(world.player.player().bundleEvents.Get(3).activated.Date() == began);
        TestGame::SetNow(DateTime::Of(2026, 4, 1));
    }
}

TEST_CASE("After a failed load the server is asked again, at growing intervals") {
    EventsWorld world(eventsUrl);
    world.web.On("GET https://events/events.json", FakeWeb::Lost());
    world.web.On("GET https://events/events.json", FakeWeb::Lost());
    world.web.On("GET https://events/events.json", Reply(Good()));
    world.StartLoader();
    world.Run(29);
    CHECK(world.web.requests.size() == 1);
    world.Run(2);
    CHECK(world.web.requests.size() == 2);
    world.Run(58);
    CHECK_FALSE(world.player.events);
    world.Run(3);
    CHECK(world.Loaded() != "");
    world.Run(300);
    CHECK(world.web.requests.size() == 3);
}

TEST_CASE("An event added by a developer stays when the calendar creates new events at midnight") {
    EventsWorld world;
    world.StartLoader().AdmUpdateFakeEvent(
        {.id = -1, .fake = true, .tpe = "piggy", .name = "made", .start = "2026-01-07T11:00:00Z", .end = "2026-01-09T12:00:00Z"});
    TestGame::SetNow(DateTime::Of(2026, 1, 8, 0, 1));
    world.Run(6);
    CHECK(world.Loaded() == EndingWith(" -1:made"));
}

// ---- the calendar

static JsonValue Calendar() { return JsonValue::Parse(TestCalendar::Text(), "calendar.json", JsonValue::Dialect::relaxed); }
static JsonValue Made(DateTime now) {
    return EventCalendar::MakeEventsFile(Calendar(), {}, now, [](const std::string& fault) { FAIL_CHECK(fault); });
}
static const JsonValue* Find(const JsonValue& file, int id) {
    for (auto& event : file["events"].Items())
        if (event["id"].Integer() == id) return &event;
    return nullptr;
}

TEST_CASE("On every day of a week the calendar creates the same events for that week") {
    for (int day : {5, 8, 11}) {
        const JsonValue file = Made(DateTime::Of(2026, 1, day, 13));
        const JsonValue* rush = Find(file, 1000032922);
        REQUIRE(rush);
        CHECK((*rush)["pass"].Text() == "2026-01-07T20:00:00Z");
        REQUIRE(Find(file, 1000092922));
        CHECK((*Find(file, 1000092922))["tpe"].Text() == "gemFever");
        CHECK((*Find(file, 1000092923))["tpe"].Text() == "gemRiver");
    }
    // The bracelet could be played until the 9th. After that it is kept for a week, because a prize may be waiting.
    CHECK(Find(Made(DateTime::Of(2026, 1, 15)), 1000042922));
    CHECK_FALSE(Find(Made(DateTime::Of(2026, 1, 16)), 1000042922));
}

TEST_CASE("A changed calendar reaches a player who was away, but doesn't change the events that they had begun") {
    SetEventKind(EvtType::bracelet, {.begin = [](auto&, auto&) { return true; }});
    EventsWorld world("", DateTime::Of(2026, 1, 5, 12));
    auto endOf = [&](int id) { return world.player.liveEvents.GetBundleEventMeta(id)->end; };
    world.StartLoader(); // on Monday, the bracelet begins
    JsonValue calendar = Calendar();
    for (auto& entry : calendar["entries"].Items())
        if (entry["number"].Integer() == 4 || entry["number"].Integer() == 11) entry["hours"] = 24;
    world.content.Write("events/calendar.json", calendar.ToText());
    TestGame::SetNow(DateTime::Of(2026, 1, 8, 12)); // on Thursday, the piggy bank has been there for twelve hours
    world.StartLoader();
    CHECK(endOf(1000042922) == DateTime::Of(2026, 1, 7));
    CHECK(endOf(1000042923) == DateTime::Of(2026, 1, 13));
    CHECK(endOf(1000112922) == DateTime::Of(2026, 1, 9));
    world.content.Write("events/calendar.json", R"({"entries": []})");
    world.StartLoader();
    CHECK(world.Loaded() == Containing("1000042922:bracelet"));
    CHECK(world.Loaded() != Containing("1000042923:bracelet"));
}

TEST_CASE("If the stored list of started events is damaged, all other events still work") {
    const DateTime now = DateTime::Of(2026, 1, 7, 12);
    const size_t all = Made(now)["events"].Items().size();
    struct {
        const char* last;
        int told;
    } cases[] = {{"[7]", 0}, {R"({"events": 7})", 0}, {R"({"events": [7, {"id": 1, "start": "soon"}]})", 2}};
    for (auto& [last, told] : cases) {
        CAPTURE(last);
        int complaints = 0;
        const JsonValue file =
            EventCalendar::MakeEventsFile(Calendar(), JsonValue::Parse(last), now, [&](const std::string&) { ++complaints; });
        CHECK(file["events"].Items().size() == all);
        CHECK(complaints == told);
    }
}
