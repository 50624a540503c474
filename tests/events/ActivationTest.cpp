#include "commands/families/TownCommands.h"
#include "events/HappyTimes.h"
#include "events/Kinds.h"
#include "events/core/BundleEventCtl.h"
#include "events/core/EventActivation.h"
#include "events/core/EventCalendar.h"
#include "foundation/EvtType.h"
#include "tests/events/EventsWorld.h"
#include "ui/events/UIEvents.h"

// Registers a minimal EventKind for each type of event, which shows nothing on the screen. A test may replace some of them.
struct PlainKinds {
    PlainKinds() {
        for (EvtType type : EnumValues<EvtType>())
            if (type != EvtType::unsupported && type != EvtType::chest)
                SetEventKind(type, {.begin = [](auto&, auto&) { return true; }, .severalAtOnce = type == EvtType::tournament});
    }
};

TEST_CASE("On a Wednesday the calendar's events start immediately, without a request, but only some of them for a beginner") {
    PlainKinds kinds;
    EventsWorld world;
    world.StartLoader();
    // The calendar's event "bracelet" is missing, because it can't start after Tuesday.
    CHECK(world.Running() == "levelOfTheDay fever lines rainbowRush happyWednesday");
    CHECK(world.web.requests.empty());

    world.player.Load(DeserializePlayer(world.player.platform, "{" + EventsWorld::PlayerWith(7) + "}"));
    EventActivation::ActivateAllBundleEvents(world.app);
    CHECK(world.Running() == "lines");
}

TEST_CASE("There are still events after the clock was corrected, and after five weeks without a restart") {
    PlainKinds kinds;
    for (auto [start, later] : {std::pair(DateTime::Of(2020, 1, 1), DateTime::Of(2026, 1, 7, 12)),
                                {DateTime::Of(2026, 1, 7, 12), DateTime::Of(2026, 2, 12, 12)}}) {
        EventsWorld world("", start);
        world.StartLoader();
        TestGame::SetNow(later);
        world.Run(BundleEventManager::periodicInvokerPeriod + 0.1f);
        CHECK_FALSE(world.Running().empty());
    }
}

TEST_CASE("Each running event is announced repeatedly, but logged only once") {
    PlainKinds kinds;
    EventsWorld world;
    std::map<int, int> announced;
    UIEventProxy::AddTo(SceneObject::New("Listener"), [&](const UIEvent& event) {
        if (auto* active = event.As<BundleActiveEvent>()) ++announced[active->activeEvent.meta.id];
    });
    world.StartLoader();
    world.Run(11);
    CHECK(announced.size() == 5);
    for (auto& [id, times] : announced) CHECK(times == 3);
    int told = 0;
    for (auto& line : world.lines) told += line.find("Active event") != std::string::npos;
    CHECK(told == 5);
}

TEST_CASE("An event can be ended now, as the guide explains: players who have begun it can only take their prizes") {
    PlainKinds kinds;
    const DateTime tuesday = DateTime::Of(2026, 1, 6, 12);
    EventsWorld world(eventsUrl, tuesday);
    JsonValue file = EventCalendar::MakeEventsFile(JsonValue::Parse(TestCalendar::Text(), "", JsonValue::Dialect::relaxed), {}, tuesday,
                                                   [](const std::string& fault) { FAIL(fault); });
    world.web.On("GET https://events/events.json", {.body = file.ToText()});
    world.StartLoader();
    world.Run(0.1f);
    CHECK(world.Running() == "levelOfTheDay bracelet fever lines rainbowRush");

    for (JsonValue& event : file["events"].Items()) {
        event[event.Find("pass") ? "pass" : "end"] = tuesday.ToString();
        if (event.Find("duration")) event["duration"]["minutes"] = 1;
    }
    FakeWeb web;
    web.On("GET https://events/events.json", {.body = file.ToText()});
    TestGame::SetNow(tuesday + TimeSpan::FromMinutes(2));
    world.StartLoader();
    world.Run(0.1f);
    CHECK(world.Running() == "lines rainbowRush");
    for (auto* event : world.player.liveEvents.GetActive(world.player.player(), ServerTime::GetUtcNow()))
        CHECK(event->IsPassed(ServerTime::GetUtcNow()));
}

TEST_CASE("An event that can't start gives the reason") {
    PlainKinds kinds;
    SetEventKind(EvtType::hourCompetition, {.begin = {}, .refusal = [](const App&) { return " not fitting ab test group"; }});
    EventsWorld world;
    auto& events = world.player.events.emplace();
    const DateTime now = ServerTime::GetUtcNow(), later = now + TimeSpan::FromHours(1);
    auto add = [&](int id, EvtType type, DateTime start, DateTime pass) {
        events.push_back({.id = id, .tpe = type, .name = "e", .start = start, .pass = pass, .end = later, .durationMinutes = 60});
    };
    add(1, EvtType::bracelet, now, now);
    add(2, EvtType::bracelet, now, later);
    add(3, EvtType::tournament, now, later);
    add(4, EvtType::tournament, now, later);
    add(5, EvtType::piggy, now + TimeSpan::FromMilliseconds(1), later);
    add(6, EvtType::gemFever, now, now - TimeSpan::FromMilliseconds(1));
    add(7, EvtType::hourCompetition, now, later);
    add(8, EvtType::chest, now, later);
    EventActivation::ActivateAllBundleEvents(world.app);
    const char* expected[] = {"Activated event 1:e",
                              "Cannot activate new event right now: already have event with the same type 1:e, 2:e",
                              "Activated event 3:e",
                              "Activated event 4:e",
                              "Cannot activate new event right now: not started yet, 5:e",
                              "Cannot activate new event right now: already passed, 6:e",
                              "Cannot activate new event right now:  not fitting ab test group, 7:e",
                              "Cannot activate new event right now: no feature has registered this type of event, 8:e"};
    for (size_t i = 0; i < std::size(expected); ++i) CHECK(events[i].activationMessage == expected[i]);
}

// ---- on a screen

struct HubWorld : EventsWorld {
    HubWorld() {
        StartLoader();
        screen.Add<RectTransform>();
    }
    SceneObject& screen = SceneObject::New("Screen");
    UITaskManager tasks{*screen.transform};
    BundleEventCtl& AddHub(bool isWinScreen = false) {
        auto& pane = Templates::Load("EventButtonsPane");
        auto& hub = screen.Add<BundleEventCtl>();
        hub.Init(app, tasks, pane.Copy(screen.transform).Need<EventButtonsPane>(), pane.Copy(screen.transform).Need<EventButtonsPane>(),
                 isWinScreen);
        return hub;
    }
};

TEST_CASE("A screen starts each running event once, and an event that fails doesn't stop the others") {
    PlainKinds kinds;
    std::string begun;
    auto begin = [&](BundleEventCtl&, const ActiveEventMeta& active) {
        begun += active.meta.name + " ";
        return true;
    };
    SetEventKind(EvtType::levelOfTheDay, {.begin = [](auto&, auto&) -> bool { throw InvalidOperationError("no levels"); }});
    SetEventKind(EvtType::gemFever, {.begin = begin, .onWinScreen = true});
    SetEventKind(EvtType::tournament,
                 {.begin = [&, tries = 0](BundleEventCtl&, const ActiveEventMeta&) mutable { return begun += "not now ", ++tries == 2; }});
    HubWorld world;
    world.AddHub();
    CHECK(begun == "fever not now ");
    CHECK(world.TakeErrors().size() == 1);
    world.Run(16);
    CHECK(begun == "fever not now not now ");
    begun.clear();
    world.AddHub(true);
    CHECK(begun == "fever ");
}

TEST_CASE("The level of the day has only one button, however often it is announced") {
    PlainKinds kinds;
    SetEventKind(EvtType::levelOfTheDay, LevelOfTheDayKind());
    HubWorld world;
    auto& hub = world.AddHub();
    world.Run(11);
    CHECK(hub.left().Buttons().size() == 1);
}

TEST_CASE("Happy times open one popup a day, for players who have a room") {
    PlainKinds kinds;
    SetEventKind(EvtType::happyTimes, HappyTimesKind());
    HubWorld world;
    CHECK_FALSE(world.AddHub().MaybeShowNextPopupTask());
    world.player.commands.ExecuteOrFail(ActivateRoomDecorCommand{RoomDecors::firstRoomId, ServerTime::GetUtcNow()});
    world.Run(6);
    REQUIRE(World::FindFirst<HappyTimesPopup>());
    World::FindFirst<HappyTimesPopup>()->okBtn->Press();
    world.Run(11);
    CHECK_FALSE(World::FindFirst<HappyTimesPopup>(true));
}

TEST_CASE("An event that a wrong date had started too early gets its button on its real day") {
    PlainKinds kinds;
    int buttons = 0;
    SetEventKind(EvtType::gemRiver, {.begin = [&](auto&, auto&) { return ++buttons > 0; }});
    HubWorld world;
    const DateTime today = ServerTime::GetUtcNow(), nextWeek = today + TimeSpan::FromDays(7);
    TestGame::SetNow(nextWeek);
    world.Run(6);
    TestGame::SetNow(today);
    world.Run(6);
    world.AddHub();
    CHECK(buttons == 0);
    TestGame::SetNow(nextWeek);
    world.Run(6);
    CHECK(buttons == 1);
}

TEST_CASE("Event popups wait until the screen asks for them, and later ones open immediately") {
    PlainKinds kinds;
    struct Shown : UITask {
        explicit Shown(std::string name) : name(std::move(name)) { state = UITaskState::initialized; }
        std::string ToString() const override { return name; }
        void OnStartTask() override { Finish(); }
        std::string name;
    };
    HubWorld world;
    BundleEventCtl& hub = world.AddHub();
    std::string shown;
    auto offer = [&](const char* name, bool hasTask) {
        const BundleEventMeta& meta =
            *world.player.liveEvents.GetFirstActive(*EnumValue<EvtType>(name), world.player.player(), ServerTime::GetUtcNow());
        hub.AddedEventPopupTask(meta, [=, &shown](const ActiveEventMeta&) -> UITaskRef {
            shown += std::string(name) + " ";
            return hasTask ? UITaskRef(std::make_shared<Shown>(name)) : UITaskRef();
        });
    };
    offer("gemFever", false);
    offer("levelOfTheDay", true);
    offer("happyTimes", true);
    CHECK(shown == "");
    CHECK(hub.MaybeShowNextPopupTask()->ToString() == "levelOfTheDay");
    TestGame::SetNow(ServerTime::GetUtcNow() + TimeSpan::FromDays(1)); // happy Wednesday is over
    CHECK_FALSE(hub.MaybeShowNextPopupTask());
    CHECK(shown == "gemFever levelOfTheDay ");
    offer("levelOfTheDay", true);
    CHECK(shown == "gemFever levelOfTheDay levelOfTheDay ");
}
