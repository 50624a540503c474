#include "commands/families/ProgressEvents.h"
#include "commands/families/Adm.h"
#include "engine/draw/Screen.h"
#include "events/Bracelet.h"
#include "events/FirstTryPopup.h"
#include "events/Kinds.h"
#include "events/LevelOfTheDay.h"
#include "events/LevelOfTheDayStart.h"
#include "events/core/BundleEventCtl.h"
#include "foundation/EvtType.h"
#include "level/WinScreen.h"
#include "tests/events/EventsWorld.h"
#include "tests/helpers/DeveloperHand.h"
#include "ui/nls/LocalizedText.h"
#include "ui/rewards/PrizeBoxes.h"
#include "ui/rewards/RewardScreens.h"
#include "ui/tooltips/FlexibleTooltip.h"

// A running event, and a screen that shows its popup.
struct EventScreen : EventsWorld {
    static constexpr int id = 7;
    explicit EventScreen(
        BundleEventMeta newMeta, const std::function<void(Player&, EventState&)>& play = [](Player&, EventState&) {})
        : meta(std::move(newMeta)) {
        const DateTime now = ServerTime::GetUtcNow();
        meta.id = id, meta.name = "event", meta.start = now - TimeSpan::FromDays(2), meta.end = meta.pass = now + TimeSpan::FromDays(1),
        meta.durationMinutes = 60;
        player.events = {meta};
        Change([&](Player& all, EventState&) {
            all.bundleEvents.Add(EventState(id, now));
            play(all, all.bundleEvents.Get(id));
        });
    }
    void Change(const std::function<void(Player&, EventState&)>& change) {
        player.commands.ExecuteOrFail(AdmAnyActionCommand{[&](Player& all) {
            static EventState none(0, {});
            EventState* state = all.bundleEvents.GetOrNull(id);
            change(all, state ? *state : none);
        }});
    }
    const EventState& State() const { return player.player().bundleEvents.Get(id); }
    int Coins() const { return player.player().items.GetCoins(); }
    static SceneObject& MakeScreen() {
        SceneObject& object = SceneObject::New("Screen");
        object.Add<RectTransform>();
        return object;
    }
    // Confirms every prize that appears during the given time.
    void Watch(float seconds) {
        for (float passed = 0; passed < seconds; passed += 0.1f) {
            Run(0.1f);
            if (auto* prize = World::FindFirst<SimpleRewardsScreen>(); prize && prize->okBtn->object->IsActive()) prize->okBtn->Press();
            if (auto* box = World::FindFirst<BlueBoxRewardsScreen>(); box && box->okBtn->object->IsActive()) box->okBtn->Press();
        }
    }
    BundleEventMeta meta;
    BundleEventCtl& AddHub(bool isWinScreen = false) {
        auto& pane = Templates::Load("EventButtonsPane");
        auto& hub = screen.Add<BundleEventCtl>();
        hub.Init(app, tasks, pane.Copy(screen.transform).Need<EventButtonsPane>(), pane.Copy(screen.transform).Need<EventButtonsPane>(),
                 isWinScreen);
        return hub;
    }
    SceneObject& screen = MakeScreen();
    UITaskManager tasks{*screen.transform};
};

static BundleEventMeta ThreeChests() {
    return {.tpe = EvtType::firstTry,
            .firstTry = FirstTry{{{3, {ItemReward::Coins(1)}}, {7, {ItemReward::Coins(10)}}, {12, {ItemReward::Coins(100)}}}}};
}
static BundleEventMeta TwoCharms() {
    return {.tpe = EvtType::bracelet,
            .bracelet = Bracelet{{{3, 5, UnresolvedRewardList({}, {{ItemReward::Coins, 1, 1, 1, 1}})},
                                  {2, 8, UnresolvedRewardList({ItemReward::Coins(10)}, {})}}}};
}
static BundleEventMeta Lantern() { return {.tpe = EvtType::levelOfTheDay, .levelOfTheDay = LevelOfTheDay{{12, 13}}}; }

static bool IsWhole(const Component& part) { return part.GetRectTransform().WorldRect().Right() <= Screen::Size().x; }

TEST_CASE("New keys fill the bar, open each chest that they are enough for, and then count towards the next one") {
    EventScreen world(ThreeChests(), [](Player&, EventState& state) { state.firsttry.score = 5; });
    Screen::SetDeviceSize({1080, 1920});
    auto& popup = Templates::Create<FirstTryPopup>().Init(world.app, world.meta);
    world.tasks.Enqueue(popup);
    CHECK(popup.progressCounter->Text() == "0/3");
    CHECK_FALSE(popup.closeBtn->object->IsActive());
    world.Watch(8);
    CHECK(popup.progressCounter->Text() == "2/4");
    CHECK(world.State().rewardsTaken == std::vector{0});
    CHECK(world.State().firsttry.prevScore == 5);
    CHECK(world.Coins() == 1);
    CHECK(IsWhole(*popup.closeBtn));
    popup.closeBtn->Press();
    world.Run(0.5f);
    CHECK_FALSE(World::FindFirst<FirstTryPopup>(true));
}

TEST_CASE("The tooltip of a level's crown is drawn at the same scale as the crown, and is completely visible") {
    EventScreen world(ThreeChests());
    Screen::SetDeviceSize({1080, 1920});
    SceneObject& screen = SceneObject::NewRect("screen");
    auto& canvas = screen.Add<Canvas>();
    canvas.room = {1300, 830};
    canvas.FitToScreen();
    SceneObject& crown = SceneObject::NewRect("crown", screen.transform);
    crown.transform->SetPosition({0, Screen::Size().y});
    auto& tooltip = Templates::Create<FirstTryCrownTooltip>().Init(world.app, world.meta);
    tooltip.ShowAt(*crown.transform);
    world.Run(0.3f);
    CHECK(tooltip.root->ToWorld().a == doctest::Approx(crown.transform->ToWorld().a));
    CHECK(tooltip.root->WorldRect().x == doctest::Approx(0));
    CHECK(tooltip.root->WorldRect().Top() == doctest::Approx(Screen::Size().y));
}

TEST_CASE("When the bracelet's bar is full, a locket and a box open, and the next charm starts at zero") {
    EventScreen world(TwoCharms(), [](Player&, EventState& state) { state.bracelet.score = 6, state.bracelet.prevScore = 2; });
    Screen::SetDeviceSize({1080, 1920});
    auto& popup = Templates::Create<BraceletPopup>().Init(world.app, world.meta);
    world.tasks.Enqueue(popup);
    world.Run(1.5f);
    CHECK(popup.counter->Text() == "5/5");
    popup.blackVeil->Press(); // does nothing, because the popup is locked while a prize is given
    world.Watch(10);
    CHECK(popup.counter->Text() == "0/8");
    CHECK(world.State().rewardsTaken == std::vector{0});
    CHECK(world.Coins() == 1);
    CHECK(popup.closeBtn->object->IsActive());
    CHECK(IsWhole(*popup.closeBtn));
}

TEST_CASE("A tooltip shows what the box will contain, even though the contents are random") {
    BundleEventMeta bracelet = TwoCharms();
    bracelet.bracelet->gems[0].rewards = UnresolvedRewardList({}, {{ItemReward::Coins, 1, 1, 1, 1'000'000}});
    EventScreen world(bracelet);
    auto& popup = Templates::Create<BraceletPopup>().Init(world.app, world.meta);
    world.tasks.Enqueue(popup);
    world.Run(2);
    popup.boxTooltip->Press();
    const std::string shown = World::FindFirst<SimpleFlexibleRewardsTooltip>()->itemContainer->object->GetInChildren<Label>()->Text();
    popup.closeBtn->Press();
    world.Run(1);
    world.Change([](Player&, EventState& state) { state.bracelet.score = 5; });
    world.tasks.Enqueue(Templates::Create<BraceletPopup>().Init(world.app, world.meta));
    world.Watch(10);
    CHECK(std::to_string(world.Coins()) == shown);
}

TEST_CASE("The developer's fields for the bracelet's scores show the current values") {
    DeveloperHand hand;
    EventScreen world(TwoCharms(), [](Player&, EventState& state) { state.bracelet.score = 4, state.bracelet.prevScore = 1; });
    world.tasks.Enqueue(Templates::Create<BraceletPopup>().Init(world.app, world.meta));
    world.Run(1.5f);
    hand.Press("Expand Adm");
    CHECK(hand.Field("Prev Score") == "1");
    CHECK(hand.Field("Current Score") == "4");
}

// The game is closed at some moment between the win and the last part of its prize, and then started again.
TEST_CASE("A prize is neither lost nor given twice, whenever the game is closed") {
    struct {
        BundleEventMeta meta;
        std::function<void(Player&, EventState&)> play;
        std::function<UITaskRef(EventScreen&)> open;
        int coins;
    } cases[] = {
        {ThreeChests(), [](Player&, EventState& state) { state.firsttry.score = 12; },
         [](EventScreen& world) -> UITaskRef { return Templates::Create<FirstTryPopup>().Init(world.app, world.meta); }, 111},
        {TwoCharms(), [](Player&, EventState& state) { state.bracelet.score = 5; },
         [](EventScreen& world) -> UITaskRef { return Templates::Create<BraceletPopup>().Init(world.app, world.meta); }, 1},
        {Lantern(), [](Player&, EventState& state) { state.levelOfTheDay.stepState = StepState::levelCompleted; },
         [](EventScreen& world) -> UITaskRef { return Templates::Create<LevelOfTheDayPopup>().Init(world.app, world.meta); }, 220},
    };
    for (auto& event : cases) {
        for (float end : {0.2f, 1.1f, 1.7f, 2.5f, 3.4f, 4.8f, 7.3f}) {
            CAPTURE(EnumName(event.meta.tpe));
            CAPTURE(end);
            EventScreen world(event.meta, event.play);
            world.tasks.Enqueue(event.open(world));
            world.Watch(end);
            const std::string saved = world.player.Json();
            World::Clear();
            world.player.Load(DeserializePlayer(world.player.platform, saved));
            SceneObject& next = EventScreen::MakeScreen();
            UITaskManager tasks{*next.transform};
            if (!world.State().finished) tasks.Enqueue(event.open(world));
            world.Watch(20);
            CHECK(world.Coins() == event.coins);
            if (auto* popup = World::FindFirst<FirstTryPopup>()) popup->closeBtn->Press();
            if (auto* popup = World::FindFirst<BraceletPopup>()) popup->closeBtn->Press();
            if (auto* popup = World::FindFirst<LevelOfTheDayPopup>()) popup->closeBtn->Press();
            world.Run(1);
            CHECK(World::FindAll<CommonPopup>().empty());
            World::Clear();
        }
    }
}

TEST_CASE("The level of the day shows a pier with fifteen days, one of them today") {
    struct {
        int activeStep;
        StepState state;
        int first, today, won;
        bool canPlay;
    } cases[] = {{0, StepState::stepActive, 0, 0, 0, true},
                 {17, StepState::stepActive, 15, 17, 2, true},
                 {15, StepState::prevStepCompleted, 0, 14, 15, false},
                 {0, StepState::stepFailed, 0, 0, 0, false}};
    for (auto& day : cases) {
        CAPTURE(day.activeStep);
        EventScreen world(Lantern(), [&](Player& all, EventState& state) {
            all.levelOfTheDay.activeStep = day.activeStep;
            state.levelOfTheDay.stepState = day.state;
            state.levelOfTheDay.dayIndex = 2;
        });
        Screen::SetDeviceSize({1080, 2340});
        auto& popup = Templates::Create<LevelOfTheDayPopup>().Init(world.app, world.meta);
        world.tasks.Enqueue(popup);
        world.Run(0.1f);
        const auto steps = popup.object->GetAllInChildren<LevelOfTheDayStepBtn>();
        REQUIRE(steps.size() == 15);
        CHECK(popup.GetActiveStep() == day.today);
        CHECK(steps[0]->object->GetInChildren<Label>()->Text() ==
              (day.first == 0 && day.today == 0 && day.canPlay ? "Play" : fmt::format("Day {}", day.first + 1)));
        int won = 0, play = 0;
        for (auto* step : steps) {
            won += step->won->object->IsActive();
            play += step->playBtn->object->IsActiveInTree();
        }
        CHECK(won == day.won);
        CHECK(play == day.canPlay);
        auto sees = [&](Vec2 window) {
            Screen::SetDeviceSize(window);
            world.Run(0.1f);
            const Rect today = steps[static_cast<size_t>(day.today % 15)]->GetRectTransform().WorldRect();
            return today.x >= 0 && today.Right() <= Screen::Size().x;
        };
        for (Vec2 window : {Vec2{1080, 2340}, {2340, 1080}, {1100, 1080}, {1080, 2340}}) // a phone is turned, a window is made narrower
            CHECK(sees(window));
        popup.scrollView->SetPosition({day.today == 14 ? 0.0f : 1.0f, 0}); // the player looks at other days
        world.Run(0.1f);
        CHECK_FALSE(sees({1080, 1500}));
    }
}

TEST_CASE("Each gift on the pier shows its contents, even today's") {
    EventScreen world(Lantern(), [](Player& all, EventState& state) {
        all.levelOfTheDay.activeStep = 2;
        state.levelOfTheDay.stepState = StepState::stepActive;
        state.levelOfTheDay.dayIndex = 2;
    });
    auto& popup = Templates::Create<LevelOfTheDayPopup>().Init(world.app, world.meta);
    world.tasks.Enqueue(popup);
    world.Run(1);
    const auto steps = popup.object->GetAllInChildren<LevelOfTheDayStepBtn>();
    CHECK(steps[2]->today->gift->sprite->name == "day-gift-3");
    for (Btn* gift : {steps[2]->giftBtn.get(), steps[3]->clickable.get()}) {
        gift->Press();
        world.Run(0.5f);
        auto* prize = World::FindFirst<SimpleFlexibleRewardsTooltip>();
        REQUIRE(prize);
        CHECK(prize->object->GetAllInChildren<SimpleRewardItem>().size() == 2);
        FlexibleTooltipWrapper::CloseAll<SimpleFlexibleRewardsTooltip>();
        world.Run(0.5f);
    }
    CHECK_FALSE(World::FindFirst<LevelOfTheDayStartMatch3Popup>(true));
}

TEST_CASE("Taps on the pier don't get in the way of a prize") {
    EventScreen world(Lantern(), [](Player& all, EventState& state) {
        all.levelOfTheDay.activeStep = 1;
        state.levelOfTheDay.stepState = StepState::levelCompleted;
        state.levelOfTheDay.dayIndex = 1; // yesterday: once the prize is credited, the next lantern is today's
    });
    auto& popup = Templates::Create<LevelOfTheDayPopup>().Init(world.app, world.meta);
    world.tasks.Enqueue(popup);
    for (float passed = 0; passed < 2; passed += 0.1f) {
        world.Run(0.1f);
        popup.object->GetAllInChildren<LevelOfTheDayStepBtn>()[2]->clickable->Press();
        CHECK_FALSE(World::FindFirst<SimpleFlexibleRewardsTooltip>());
    }
    world.Watch(3);
    CHECK(popup.closeBtn->object->IsActive());
}

TEST_CASE("A level of the day keeps counting its days when the server postpones it, even after a restart") {
    for (int missed : {2, 0}) { // how many days of the event were over when the player joined
        CAPTURE(missed);
        EventScreen world(Lantern());
        const DateTime now = ServerTime::GetUtcNow();
        world.player.events->front().start = now - TimeSpan::FromDays(missed);
        auto dayAfter = [&](int days) {
            TestGame::SetNow(now + TimeSpan::FromDays(days));
            world.player.Load(DeserializePlayer(world.player.platform, world.player.Json()));
            LevelOfTheDayStateInfo::BringUpToDate(world.app, world.id);
            return world.State().levelOfTheDay.dayIndex - missed;
        };
        CHECK(dayAfter(0) == 0);
        world.player.events->front().start = now + TimeSpan::FromDays(10);
        CHECK(dayAfter(1) == 1);
        CHECK(dayAfter(11) == 11);
    }
}

TEST_CASE("At midnight the pier shows the next day, and after the last day it closes") {
    EventScreen world(Lantern(), [&](Player& all, EventState& state) {
        all.levelOfTheDay.activeStep = 1;
        state.levelOfTheDay.stepState = StepState::prevStepCompleted;
        state.levelOfTheDay.dayIndex = 2;
    });
    auto& popup = Templates::Create<LevelOfTheDayPopup>().Init(world.app, world.meta);
    world.tasks.Enqueue(popup);
    auto canPlay = [&] {
        return std::ranges::any_of(popup.object->GetAllInChildren<LevelOfTheDayStepBtn>(),
                                   [](auto* step) { return step->playBtn->object->IsActiveInTree(); });
    };
    world.Run(1.5f);
    CHECK(popup.GetActiveStep() == 0);
    CHECK_FALSE(canPlay());
    TestGame::SetNow(DateTime::Of(2026, 1, 8));
    for (int i = 0; i < 50; ++i) {
        world.Frame();
        const auto days = popup.object->GetAllInChildren<LevelOfTheDayStepBtn>();
        const float lantern = days[static_cast<size_t>(popup.GetActiveStep())]->transform->Position().x;
        CHECK(popup.todayLight->Position().x == doctest::Approx(lantern)); // the light follows immediately
    }
    CHECK(popup.GetActiveStep() == 1);
    CHECK(canPlay());
    TestGame::SetNow(world.meta.end + TimeSpan::FromSeconds(1));
    world.Run(2);
    CHECK_FALSE(World::FindFirst<LevelOfTheDayPopup>(true));
}

TEST_CASE("The popup before the level of the day depends on the number of lost tries") {
    struct {
        int fails;
        StepState state;
        bool retry;
        const char *title, *button;
        bool boosters;
    } cases[] = {{2, StepState::stepActive, false, "Level of the day", "Play", true},
                 {1, StepState::stepActive, true, "Level of the day", "Try again", true},
                 {3, StepState::stepFailed, true, "No tries left", "OK", false}};
    for (auto& start : cases) {
        CAPTURE(start.fails);
        EventScreen world(Lantern(), [&](Player&, EventState& state) {
            state.levelOfTheDay.failsCounter = start.fails;
            state.levelOfTheDay.stepState = start.state;
        });
        auto& popup = Templates::Create<LevelOfTheDayStartMatch3Popup>().Init(world.app, world.meta, start.retry);
        world.tasks.Enqueue(popup);
        world.Run(0.7f);
        int lost = 0;
        for (auto& blocker : popup.slotBlockers) lost += blocker->IsActive();
        CHECK(lost == start.fails);
        CHECK(popup.bannerTitleText->Text() == start.title);
        CHECK(popup.mainButtonText->Text() == start.button);
        CHECK(popup.boosterPanel->object->IsActive() == start.boosters);
        if (start.retry) continue; // closing this popup would leave the board, which doesn't exist here
        popup.closeBtn->Press();
        world.Run(1);
        CHECK_FALSE(World::FindFirst<LevelOfTheDayStartMatch3Popup>(true));
    }
}

TEST_CASE("On an upright phone, little sea is below the popup before the level of the day") {
    EventScreen world(Lantern(), [](Player&, EventState& state) { state.levelOfTheDay.stepState = StepState::stepActive; });
    Screen::SetDeviceSize({1170, 2532});
    auto& popup = Templates::Create<LevelOfTheDayStartMatch3Popup>().Init(world.app, world.meta, false);
    world.tasks.Enqueue(popup);
    // It rises from below the screen.
    CHECK(popup.object->Find("root/ribbon")->GetRectTransform().WorldRect().Top() < 0);
    world.Run(0.1f);
    for (Vec2 screen : {Vec2{2532, 1170}, {1170, 2532}}) { // the phone is turned while the popup rises, and when it is open
        Screen::SetDeviceSize(screen);
        world.Run(0.7f);
        CHECK(popup.root->WorldRect().y < 0.2f * Screen::Size().y);
        CHECK(popup.mainBtn->GetRectTransform().WorldRect().y > 0);
    }
}

TEST_CASE("When the shop closes, the popup before the level of the day returns in a dark screen") {
    EventScreen world(Lantern(), [](Player&, EventState& state) { state.levelOfTheDay.stepState = StepState::stepActive; });
    auto& popup = Templates::Create<LevelOfTheDayStartMatch3Popup>().Init(world.app, world.meta, false);
    world.tasks.Enqueue(popup);
    world.Run(0.5f);
    const float dark = popup.blackVeil->TargetImage()->color.a;
    popup.Hide();
    world.Run(0.5f);
    popup.Show();
    CHECK(popup.blackVeil->TargetImage()->color.a == dark);
}

TEST_CASE("An event that has ended keeps its button only while a won prize is waiting") {
    SetEventKind(EvtType::bracelet, BraceletKind());
    for (int score : {4, 5}) {
        CAPTURE(score);
        EventScreen world(TwoCharms(), [=](Player&, EventState& state) { state.bracelet.score = score; });
        auto& hub = world.AddHub();
        CHECK(hub.HasButton(EvtType::bracelet));
        TestGame::SetNow(ServerTime::GetUtcNow() + TimeSpan::FromHours(2));
        world.Run(1.5f);
        CHECK(hub.HasButton(EvtType::bracelet) == (score == 5));
        CHECK(bool(hub.MaybeShowNextPopupTask()) == (score == 5));
        World::Clear();
    }
}

TEST_CASE("After the end of a first try event its button returns only if its keys open a chest, and never on the win screen") {
    SetEventKind(EvtType::firstTry, FirstTryKind());
    for (int score : {2, 3}) {
        CAPTURE(score);
        EventScreen world(ThreeChests(), [=](Player&, EventState& state) { state.firsttry.score = score; });
        TestGame::SetNow(ServerTime::GetUtcNow() + TimeSpan::FromHours(2));
        CHECK(world.AddHub().HasButton(EvtType::firstTry) == (score == 3));
        CHECK_FALSE(world.AddHub(true).HasButton(EvtType::firstTry));
        World::Clear();
    }
}

TEST_CASE("A cancelled event leaves the town, and its popup closes even if a chest was about to open") {
    SetEventKind(EvtType::bracelet, BraceletKind());
    SetEventKind(EvtType::firstTry, FirstTryKind());
    for (const BundleEventMeta& meta : {TwoCharms(), ThreeChests()}) {
        EventScreen world(meta, [](Player&, EventState& state) { state.firsttry.score = state.bracelet.score = 5; });
        auto& hub = world.AddHub();
        CHECK(hub.HasButton(meta.tpe));
        if (meta.firstTry) world.tasks.Enqueue(Templates::Create<FirstTryPopup>().Init(world.app, world.meta));
        world.Run(0.5f);
        world.player.events->clear(); // as if a newer events file no longer contained the event
        world.Watch(3);
        CHECK_FALSE(hub.HasButton(meta.tpe));
        CHECK(World::FindAll<CommonPopup>().empty());
        World::Clear();
    }
}

TEST_CASE("A tap in the town opens the event as the newest file describes it") {
    SetEventKind(EvtType::bracelet, BraceletKind());
    EventScreen world(TwoCharms(), [](Player&, EventState& state) { state.bracelet.score = 5; });
    auto& hub = world.AddHub();
    world.player.events->front().bracelet->gems[0].count = 9;
    CHECK_FALSE(hub.MaybeShowNextPopupTask());
    hub.left().Buttons()[0]->onClick();
    world.Watch(3);
    CHECK(World::FindFirst<BraceletPopup>()->counter->Text() == "5/9");
    CHECK(world.Coins() == 0);
}

TEST_CASE("After an event's end its popup gives the waiting prizes and closes, and its button disappears") {
    struct {
        EventKind kind;
        BundleEventMeta meta;
        std::function<void(EventState&)> play;
        int coins;
    } cases[] = {
        {FirstTryKind(), ThreeChests(), [](EventState& state) { state.firsttry.score = 9; }, 11},
        {FirstTryKind(), ThreeChests(), [](EventState& state) { state.firsttry.score = state.firsttry.prevScore = 9; }, 11},
        {BraceletKind(), TwoCharms(), [](EventState& state) { state.bracelet.score = 5; }, 1},
        {LevelOfTheDayKind(), Lantern(), [](EventState& state) { state.levelOfTheDay.stepState = StepState::levelCompleted; }, 220}};
    for (auto& event : cases) {
        CAPTURE(EnumName(event.meta.tpe));
        SetEventKind(event.meta.tpe, event.kind);
        EventScreen world(event.meta, [&](Player&, EventState& state) { event.play(state); });
        TestGame::SetNow(ServerTime::GetUtcNow() + TimeSpan::FromDays(3));
        auto& hub = world.AddHub();
        hub.left().Buttons().at(0)->onClick();
        world.Watch(15);
        CHECK(world.Coins() == event.coins);
        CHECK(World::FindAll<CommonPopup>().empty());
        CHECK_FALSE(hub.HasButton(event.meta.tpe));
        World::Clear();
    }
}

TEST_CASE("On the win screen an event's button counts up by what the level gave") {
    EventScreen world(TwoCharms(), [](Player&, EventState& state) { state.bracelet.score = 4, state.bracelet.prevScore = 1; });
    auto& button = Templates::Create<BraceletEventBtn>();
    button.Init(world.app, world.meta);
    button.SetWinScreenMode({{EventScreen::id, 3}});
    CHECK(button.progressText->Text() == "1/5");
    button.RunWinAnim({});
    world.Run(1.2f);
    CHECK(button.progressText->Text() == "1/5");
    button.RunWinAnim({{EventScreen::id, 3}});
    world.Run(1.2f);
    CHECK(button.progressText->Text() == "4/5");
    CHECK(button.object->Find("gain/spark")->Need<Image>().sprite->name == "blueberries");
    CHECK(world.State().bracelet.prevScore == 4);
}

TEST_CASE("However quickly a player leaves the win screen, the next one begins with the keys that they have now") {
    EventScreen world(ThreeChests(), [](Player&, EventState& state) { state.firsttry.score = 1; });
    EventsFeature().registerServices(world.app);
    GameStatistics won(StartLevel(std::make_shared<LevelStructure>()));
    won.eventScores.Set(EventScreen::id, 1);
    auto& win = Templates::Create<WinScreen>().Init(world.app, won, {ItemReward::Coins(50)}, {[] {}, [] {}, [] {}});
    win.StartTask();
    world.Run(2.5f);
    for (int tap = 0; tap < 2; ++tap) win.blackVeilBtn->Press();
    CHECK(world.State().firsttry.prevScoreForWinScreen == 1);
}
