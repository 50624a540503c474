#include "commands/families/Bonuses.h"
#include "commands/families/EventLifecycle.h"
#include "commands/families/TownCommands.h"
#include "engine/draw/Screen.h"
#include "engine/scene/ComponentFields.h"
#include "foundation/EvtType.h"
#include "level/ChestEventPopup.h"
#include "level/LevelPopup.h"
#include "level/LevelQuestions.h"
#include "level/Match3Strips.h"
#include "level/WinScreen.h"
#include "level/WinScreenSpecialEvent.h"
#include "match3/board/HeadlessGame.h"
#include "match3/levelfiles/LevelText.h"
#include "player/rewards/MaterialRewards.h"
#include "tests/level/ScreensWorld.h"
#include "ui/nls/TextId.h"
#include "ui/services/Ads.h"
#include "ui/services/Developers.h"
#include "ui/services/LiveEventsInfo.h"

namespace {

// A player who has tried level 12 `attempts` times, while a chest event, a tournament and a first-try event are active.
struct EventWorld : ScreensWorld, LevelSource, BoardPlayer, BoardLiveEvents {
    explicit EventWorld(int attempts)
        : ScreensWorld(fmt::format(R"("levels":[{{"id":12,"attempts":{}}}],{})", attempts, States())),
          attempts(attempts) {
        app.levels = this;
        record->LevelId = 12;
    }
    static std::string States() {
        std::string all;
        for (EvtType type : {EvtType::chest, EvtType::tournament, EvtType::firstTry})
            all += fmt::format(R"({}{{"id":{},"activated":{}}})", all.empty() ? "" : ",", static_cast<int>(type), now.ToUnixMillis());
        return fmt::format(R"("bundleEvents":{{"events":[{}]}})", all);
    }
    std::shared_ptr<const LevelStructure> GetLevelStructure(int) override { return record; }
    int AttemptsAtLevel(int) const override { return attempts; }
    std::vector<BoardLiveEvent> Active(DateTime, int) const override {
        return {{.id = static_cast<int>(EvtType::tournament), .type = EvtType::tournament, .target = TournamentTarget::redGem}};
    }
    // Lists the visible objects with the same parent as `usual`, each with its visible parts: "startIcon:gold ".
    static std::string Seen(const SceneObject& usual) {
        std::string seen;
        for (Transform* other : usual.transform->Parent()->Children()) {
            if (!other->object->IsActive()) continue;
            seen += other->object->name + ":";
            for (Transform* part : other->Children())
                if (part->object->IsActive()) seen += part->object->name + " ";
        }
        return seen;
    }
    static auto StakesShown(const EventStakes& stakes) {
        return stakes.HasWarned() ? std::ranges::count(Seen(*stakes.confirmPopupIcon), ':') : 0;
    }

    int attempts;
    static constexpr std::string_view level = R"(moves 30
colours R G B Y
goal COLOR R 90

board
? ? ? ? ? ?
? ? ? ? ? ?
? ? ? ? ? ?
? ? ? ? ? ?
? ? ? ? ? ?
)";
    std::shared_ptr<LevelStructure> record = std::make_shared<LevelStructure>(LevelText::Parse(level, "events").record);
};

}

TEST_CASE("The popup before a level shows the chest and the crown that can still be won") {
    const std::pair<const char*, const TextId0&> chests[] = {{"chest-gold", TextId::tooltip_gold_title},
                                                             {"chest-silver", TextId::tooltip_silver_title},
                                                             {"chest-bronze", TextId::tooltip_bronze_title}};
    for (size_t attempts = 0; attempts <= std::size(chests); ++attempts) {
        CAPTURE(attempts);
        EventWorld world(static_cast<int>(attempts));
        auto& popup = Templates::Create<RetryMatch3Popup>().Init(world.app, 0);
        CHECK(popup.crown->IsActive());
        auto* chest = popup.startIcon->transform->Parent()->object->GetInChildren<Btn>();
        REQUIRE((chest != nullptr) == (attempts < std::size(chests)));
        if (!chest) continue;
        CHECK(chest->object->Need<Image>().sprite->name == chests[attempts].first);
        popup.StartTask();
        world.Run(0.5f);
        auto hint = [&] { return popup.tooltip->transform->Parent()->object->GetInChildren<Label>(); };
        CHECK_FALSE(hint());
        chest->Press();
        world.Run(2.9f);
        CHECK(hint()->Text() == chests[attempts].second.GetText());
        CHECK_FALSE(chest->IsInteractable());
        world.Run(0.2f);
        CHECK_FALSE(hint());
        CHECK(chest->IsInteractable());
    }
    EventWorld over(0);
    for (auto& event : *over.player.game.events.loaded) event.end = now - TimeSpan::FromDays(1);
    CHECK(EventWorld::Seen(*Templates::Create<RetryMatch3Popup>().Init(over.app, 0).startIcon).empty());
}

TEST_CASE("Each event that gives chests shows its own pictures, once they are loaded") {
    struct : LiveEventsInfo {
        const SceneObject* FindOwnTemplate(const BundleEventMeta& event, std::string_view) override {
            return event.id == 101 ? own : nullptr;
        }
        const SceneObject* own = nullptr;
    } packs;
    EventWorld world(1);
    world.app.Register<LiveEventsInfo>(packs);
    SceneObject& own = SceneObject::NewRect("own");
    for (const char* part : {"gold", "silver", "attempt1"}) SceneObject::NewRect(part, own.transform);
    packs.own = &own;
    auto& events = *world.player.game.events.loaded;
    for (int id : {101, 102}) {
        events.push_back({.id = id, .tpe = EvtType::chest, .start = now, .pass = now, .end = now + TimeSpan::FromDays(1)});
        world.player.commandsOld.Execute(ActivateBundleEventCommand{events.back()});
    }
    events.back().assetBundleUrl = "https://packs/on-its-way.pack";

    CHECK(EventWorld::Seen(*Templates::Create<RetryMatch3Popup>().Init(world.app, 0).startIcon) == "startIcon:silver own:silver ");
    HeadlessGame game(world.record, 5, {.player = &world});
    auto& question = UiManager::CreateUi<ExitLevel>(world.app);
    question.Initialize(game.core, {});
    CHECK(EventWorld::Seen(*question.stakes->confirmPopupIcon) == "confirmPopupIcon:attempt1 own:attempt1 ");
}

TEST_CASE("After the question whether to leave, the offer to try again begins in a dark screen") {
    EventWorld world(3);
    HeadlessGame game(world.record, 5, {.player = &world});
    auto& question = UiManager::CreateUi<ExitLevel>(world.app);
    question.Initialize(game.core, {});
    world.Run(0.5f);
    question.exitBtn->Press();
    auto& offer = Templates::Create<RetryMatch3Popup>().Init(world.app, 0);
    offer.StartTask();
    CHECK(offer.blackVeil->TargetImage()->color.a == doctest::Approx(Style::FindColor("veil")->a));
}

TEST_CASE("A player who would lose something in a live event is asked once more before the level ends") {
    for (int attempts : {1, 3}) {
        CAPTURE(attempts);
        EventWorld world(attempts);
        int quits = 0;
        UIEventProxy::AddTo(SceneObject::New("ear"),
                            [&](const UIEvent& event) { quits += event.As<QuitLevelEvent>() || event.As<PredefeatCanceledEvent>(); });
        auto& events = *world.player.game.events.loaded; // another tournament, in which this level gains nothing
        events.insert(
            events.begin(),
            {.id = 101, .tpe = EvtType::tournament, .start = now, .pass = now + TimeSpan::FromDays(1), .end = now + TimeSpan::FromDays(2)});
        world.player.commandsOld.Execute(ActivateBundleEventCommand{events.front()});
        HeadlessGame game(world.record, 5, {.player = &world, .liveEvents = &world});
        while (game.core.TOM2Manager.GetActiveTOsScores()[static_cast<int>(EvtType::tournament)] == 0) {
            game.PlayHint();
            game.RunUntilStable();
        }

        auto& question = UiManager::CreateUi<ExitLevel>(world.app);
        question.Initialize(game.core, {});
        world.Run(0.5f);
        question.exitBtn->Press();
        world.Run(0.6f);
        const bool asksAgain = attempts < 3; // until the third attempt a chest is at stake
        CHECK(quits == !asksAgain);
        if (asksAgain) {
            CHECK(world.StakesShown(*question.stakes) == 1);
            question.exitBtn->Press();
            CHECK(quits == 1);
        }
        world.Run(0.6f);

        auto& offer = Templates::Create<PreDefeatPopup>().Init(world.app, game.core);
        offer.StartTask();
        world.Run(0.5f);
        offer.blackVeil->Press(); // ignored, because this tap was meant for the board
        CHECK_FALSE(world.StakesShown(*offer.stakes));
        for (int taps = 0; taps < 2; ++taps) world.Tap(*offer.closeBtn); // a double tap isn't an answer to the warning
        world.Run(0.6f);
        CHECK(quits == 1);
        // The player can lose tournament points, a key for a first try and, until the third attempt, an event's chest.
        CHECK(world.StakesShown(*offer.stakes) == (attempts < 3 ? 3 : 2));
        CHECK(offer.stakes->object->GetAllInChildren<StakeSlot>().back()->count->Text() == Containing("−1"));
        offer.closeBtn->Press();
        world.Run(0.6f);
        CHECK(quits == 2);
    }
}

TEST_CASE("When moves run out, a swipe or quick tap that was meant for the board neither buys any nor gives up") {
    EventWorld world(3);
    HeadlessGame game(world.record, 5, {.player = &world});
    auto& offer = Templates::Create<PreDefeatPopup>().Init(world.app, game.core);
    offer.StartTask();
    world.Run(0.3f);
    int presses = 0;
    for (Btn* button : {offer.buyBtn.get(), offer.closeBtn.get()}) {
        button->onClick.Add([&] { ++presses; });
        world.Tap(*button);
    }
    world.Run(0.3f);
    for (Btn* button : {offer.buyBtn.get(), offer.closeBtn.get()}) {
        const Vec2 place = button->GetRectTransform().WorldRect().Center();
        Pointer::Down(place, 1);
        Pointer::Move(place + Vec2{60, 0}, 1);
        Pointer::Up(place + Vec2{60, 0}, 1);
        world.Run(0.1f);
    }
    CHECK(presses == 0);
}

TEST_CASE("When moves run out, each goal shows how much of it is done, even if webs or ivy have grown") {
    EventWorld world(3);
    TasksPanel& goals = *Templates::Create<PreDefeatPopup>().tasksPanel;
    for (auto& [left, says] : {std::pair(6, ">0</color>/6"), {2, ">4</color>/6"}, {21, ">0</color>/21"}, {0, "6/6"}}) {
        CAPTURE(left);
        goals.Initialize({{.Type = LevelTaskType::REMOVE_SPIDERWEB, .CurrentAmount = left, .InitialAmount = 6}});
        CHECK(goals.Slot(0).count->Text() == EndingWith(says));
        CHECK(goals.Slot(0).count->object->IsActive());
    }
}

TEST_CASE("However many goals a level has, they fit on their plate") {
    EventWorld world(3);
    std::string text(EventWorld::level);
    text.insert(text.find("goal"), "goal COLOR G 90\ngoal COLOR B 90\ngoal COLOR Y 90\ngoal BONUS_ANY 90\ngoal BONUS BOMB 9\n");
    world.record = std::make_shared<LevelStructure>(LevelText::Parse(text, "goals").record);
    HeadlessGame game(world.record, 5, {.player = &world});
    Screen::SetDeviceSize({1080, 1920});
    auto& strip = UiManager::CreateUi<Match3_StripUI>(world.app);
    strip.tasksPanel->Initialize(game.core.LevelTasksProgress.Tasks);
    auto& retry = Templates::Create<RetryMatch3Popup>().Init(world.app, 0);
    auto& offer = Templates::Create<PreDefeatPopup>().Init(world.app, game.core);
    auto& question = UiManager::CreateUi<ExitLevel>(world.app);
    question.Initialize(game.core, {});
    retry.StartTask();
    offer.StartTask();
    world.Run(0.5f);
    for (auto& panel : {retry.taskPanel, offer.tasksPanel, question.tasksPanel, strip.tasksPanel}) {
        CAPTURE(panel->object->Path());
        auto place = [](const Component& part) { return part.GetRectTransform().WorldRect(); };
        const Rect plate = place(*panel).Intersection({0, 0, Screen::Size().x, Screen::Size().y});
        constexpr float rim = 5;
        CHECK(place(panel->Slot(0)).x > plate.x + rim);
        CHECK(place(panel->Slot(5)).Right() < plate.Right() - rim);
    }
}

TEST_CASE("A breaking heart appears beside a button that costs a life, and nowhere else") {
    struct {
        const char* what;
        int progress;
        bool isUnlimited, breaks;
    } const cases[] = {{"the first levels are free", 3, false, false}, {"a life", 4, false, true}, {"unlimited lives", 4, true, false}};
    for (auto& [what, progress, isUnlimited, breaks] : cases) {
        CAPTURE(what);
        struct Beginner : EventWorld {
            explicit Beginner(int progress) : EventWorld(0), progress(progress) {}
            int CampaignProgress() const override { return progress; }
            int progress;
        } world(progress);
        if (isUnlimited) world.player.commands.ExecuteOrFail(TransferRewardsCommand({UnlimitedLivesReward(600)}, StatRewardType::levelWin));
        HeadlessGame game(world.record, 5, {.player = &world});
        auto& question = UiManager::CreateUi<ExitLevel>(world.app);
        question.Initialize(game.core, {});
        CHECK(question.heart->object->IsActive() == breaks);
        CHECK(Templates::Create<PreDefeatPopup>().Init(world.app, game.core).heart->object->IsActive() == breaks);
    }
}

TEST_CASE("A new booster is explained once, and a locked one says how it can be unlocked") {
    EventWorld world(0);
    world.record->LevelId = 4;
    world.player.commands.CheckAndExecute(MarkTutorForOpenCommand{BoosterId::BOMB, true});
    auto bubble = [] {
        auto* shown = World::FindFirst<SimpleFlexibleTextTooltip>();
        return shown ? shown->mainTxt->Text() : "";
    };
    for (const std::string& text : {TextId::popup_building_available_text_bomb.GetText(), std::string()}) {
        auto& popup = Templates::Create<RetryMatch3Popup>().Init(world.app, 0);
        popup.StartTask();
        world.Run(1);
        CHECK(bubble() == text);
        FlexibleTooltipWrapper::CloseAll<SimpleFlexibleTextTooltip>();
        world.Run(0.5f);
        popup.boosterPanel->object->GetInChildren<BoosterSlot>()->btn->Press();
        CHECK(bubble() == TextId::popup_building_available_text_continue_playing.GetText());
        FlexibleTooltipWrapper::CloseAll<SimpleFlexibleTextTooltip>();
        popup.HideAndClose();
        world.Run(1);
    }
}

TEST_CASE("A free booster whose time is up is deselected, unless the player owns one") {
    for (int owned : {0, 1}) {
        CAPTURE(owned);
        EventWorld world(0);
        world.player.Load(
            DeserializePlayer(world.player.platform, fmt::format(R"({{"userId":"u1","language":"en","levels":[{{"id":3,"complete":true}}],
            "items":[{{"id":"bomb","count":{},"infiniteTimeEnd":{}}}]}})",
                                                                 owned, now.ToUnixMillis() / 1000 + 60)));
        auto& popup = Templates::Create<RetryMatch3Popup>().Init(world.app, 0);
        popup.StartTask();
        world.Run(1);
        CHECK(popup.boosterPanel->GetSelected().IsBoosterSelected(BoosterId::BOMB));
        TestGame::SetNow(now + TimeSpan::FromMinutes(1));
        world.Run(1.1f);
        CHECK(popup.boosterPanel->GetSelected().IsBoosterSelected(BoosterId::BOMB) == (owned > 0));
        popup.playBtn->Press();
        CHECK(popup.IsFinishingOrFinished()); // the play button works
    }
}

TEST_CASE("Boosters that arrive while the popup before a level is open are counted there") {
    EventWorld world(0);
    auto& popup = Templates::Create<RetryMatch3Popup>().Init(world.app, 0);
    popup.StartTask();
    world.player.commands.ExecuteOrFail(AddTutorRewardCommand{{ItemReward(ItemId::bomb, 2)}});
    CHECK(popup.boosterPanel->object->GetInChildren<BoosterSlot>()->countTxt->Text() == "2");
}

struct FiveEvents : LiveEventsInfo {
    FiveEvents() { ComponentTypes::Add<TownBtn>(); }
    EventHub& AddHub(App&, Component& screen, UITaskManager&, EventButtonsPane& left, EventButtonsPane&, bool) override {
        left.Init();
        SceneObject& button = SceneObject::NewRect("event");
        button.Add<TownBtn>().GetRectTransform().SetSize({152, 152});
        for (int i = 0; i < 5; ++i) left.CreateAndAddCustomButton<TownBtn>(button);
        return screen.object->Add<EventHub>();
    }
};

TEST_CASE("There is room for the points of events beside the panel of a won level, or below it in an upright window") {
    FiveEvents events;
    for (const auto& [window, points, width] : {std::tuple(Vec2{1920, 1080}, 9, 1200.0f),
                                                {{1200, 1600}, 900, 1614.25f},
                                                {{960, 1080}, 90, 1444.0f},
                                                {{2532, 1170}, 90, 1444.0f}}) {
        CAPTURE(window.x);
        EventWorld world(0);
        world.app.Register<LiveEventsInfo>(events);
        Screen::SetDeviceSize(window);
        GameStatistics statistics(StartLevel(world.record));
        statistics.eventScores.Set(1, points);
        auto& win = Templates::Create<WinScreen>().Init(world.app, statistics, std::vector<Reward>(5, ItemReward::Coins(50)),
                                                        {[] {}, [] {}, [] {}});
        win.StartTask();
        world.Run(2.5f);
        CHECK(win.panel->WorldRect().width == doctest::Approx(width));
        for (TownBtn* button : win.eventLeftButtonsPane->Buttons()) {
            const Rect place = button->GetRectTransform().WorldRect();
            CHECK(place.y > 0);
            if (window.y > window.x) CHECK(place.Top() < win.panel->WorldRect().y);
        }
        const auto items = win.object->GetAllInChildren<WinScreenItem>();
        CHECK(items.front()->GetRectTransform().WorldRect().x > win.panel->WorldRect().x + 30);
    }
}

TEST_CASE("On an upright phone, many rewards of a level fit into their panel, and nothing else becomes smaller") {
    EventWorld world(0);
    Screen::SetDeviceSize({1170, 2532});
    float counter = 0;
    for (size_t rewards : {1, 5}) {
        CAPTURE(rewards);
        auto& win = Templates::Create<WinScreen>().Init(world.app, GameStatistics(StartLevel(world.record)),
                                                        std::vector<Reward>(rewards, ItemReward::Coins(50)), {[] {}, [] {}, [] {}});
        win.StartTask();
        world.Run(2.5f);
        const Rect panel = win.panel->WorldRect();
        for (auto* item : win.object->GetAllInChildren<WinScreenItem>())
            CHECK(item->GetRectTransform().WorldRect().Intersection(panel) == item->GetRectTransform().WorldRect());
        const float width = win.coinsPane->GetRectTransform().WorldRect().width;
        CHECK((rewards == 1 || width == counter));
        counter = width;
    }
}

TEST_CASE("While a window is made wider, the panel of a won level never shrinks") {
    FiveEvents events;
    EventWorld world(0);
    world.app.Register<LiveEventsInfo>(events);
    GameStatistics statistics(StartLevel(world.record));
    statistics.eventScores.Set(1, 38);
    auto& win = Templates::Create<WinScreen>().Init(world.app, statistics, {ItemReward::Coins(50)}, {[] {}, [] {}, [] {}});
    win.StartTask();
    world.Run(2.5f);
    float before = 0;
    for (float width = 500; width <= 2000; width += 50) {
        CAPTURE(width);
        Screen::SetDeviceSize({width, 1000});
        world.Run(0.1f);
        const float now = win.panel->WorldRect().width / Screen::Size().x * width;
        CHECK(now > before - 1);
        before = now;
    }
}

TEST_CASE("A win marks a material that is complete now, even if it brought more than was missing") {
    for (int won : {1, 2}) {
        CAPTURE(won);
        EventWorld world(0);
        const ItemAndCount cost = MaterialRewards::NextStep(world.app.model->buildings, world.app.player(), TownInfos::firstTownId).at(0);
        const std::vector<Reward> rewards(static_cast<size_t>(won), ItemReward(cost.itemId, 1));
        world.player.commands.ExecuteOrFail(
            TransferRewardsCommand({ItemReward(cost.itemId, cost.count - 1 + won)}, StatRewardType::levelWin));
        auto& win =
            Templates::Create<WinScreen>().Init(world.app, GameStatistics(StartLevel(world.record)), rewards, {[] {}, [] {}, [] {}});
        for (auto* item : win.object->GetAllInChildren<WinScreenItem>()) CHECK(item->need->done->IsActiveInTree());
    }
}

TEST_CASE("A new booster is shown after its campaign level, not after a level of the day with the same number") {
    for (auto reason : {Match3GameReason::Common, Match3GameReason::LevelOfTheDayEvent}) {
        EventWorld world(0);
        world.record->LevelId = 3;
        bool isClosed = false;
        auto& win = Templates::Create<WinScreen>().Init(world.app, GameStatistics(StartLevel(world.record, 0, reason)),
                                                        {ItemReward::Coins(50)}, {[] {}, [] {}, [&] { isClosed = true; }});
        win.StartTask();
        world.Run(2.5f);
        const size_t parts = win.coinsPane->transform->Children().size();
        win.blackVeilBtn->Press();
        world.Run(0.5f);
        CHECK(win.coinsPane->transform->Children().size() > parts);
        win.blackVeilBtn->Press();
        world.Frame();
        CHECK(win.coinsPane->transform->Children().size() == parts); // no flying coin is left over the next screen
        world.Run(1);
        CHECK(isClosed == (reason != Match3GameReason::Common));
        CHECK((World::FindFirst<NewBoosterPopup>() == nullptr) == isClosed);
    }
}

TEST_CASE("Two taps on the win screen of a special event continue only once, and it closes behind the curtain") {
    struct : Roads {
        void OnWinScreenClosed() override { ++closed; }
        int closed = 0;
    } roads;
    EventWorld world(0);
    world.app.flow = &roads;
    auto& win = UiManager::CreateUi<WinScreenSpecialEvent>(world.app);
    win.Initialize();
    win.closeBtn->Press(); // ignored, because this tap was meant for the board
    world.Run(0.4f);
    for (int taps = 0; taps < 2; ++taps) win.closeBtn->Press();
    CHECK(roads.closed == 1);
    world.Run(1);
    CHECK_FALSE(UiManager::GetUI<WinScreenSpecialEvent>());
}

TEST_CASE("The chest event's popup closes with its button or a tap beside it") {
    EventWorld world(0);
    for (bool beside : {false, true}) {
        auto& popup = UiManager::CreateUi<ChestEventPopup>(world.app);
        popup.Initialize();
        world.Run(0.5f);
        (beside ? popup.blackVeil.get() : popup.closeBtn.get())->Press();
        world.Run(0.5f);
        CHECK_FALSE(UiManager::GetUI<ChestEventPopup>());
    }
}

// ---- video ads

namespace {

// A fake ad network. The test decides whether ads are allowed, and whether the player watches them to the end.
struct Cinema : EventWorld, AbTestModule, Ads {
    Cinema() : EventWorld(3) {
        app.Register<AbTestModule>(*this);
        app.Register<Ads>(*this);
    }
    bool IsShowIgAds() const override { return isOpen; }
    bool CanShowAd() const override { return true; }
    bool CanUseRewardedAd() const override { return true; }
    bool IsRewardedVideoPreloaded() override { return isReady; }
    bool ShowRewardedVideo(AdRewardType, OnResult onResult) override { return films += "reward ", onResult(isWatched), true; }
    bool ShowInterstitialVideo(AdInterstitialType, OnResult onResult) override { return films += "between ", onResult(false), true; }
    bool isOpen = true, isReady = false, isWatched = true;
    std::string films;
};

}

TEST_CASE("When moves run out, watching an ad gives two more, once per level, and a player who gives up sees an ad first") {
    for (bool isWatched : {true, false}) {
        CAPTURE(isWatched);
        Cinema world;
        world.isWatched = isWatched;
        int defeats = 0;
        UIEventProxy::AddTo(SceneObject::New("ear"), [&](const UIEvent& event) { defeats += event.Is<PredefeatCanceledEvent>(); });
        HeadlessGame game(world.record, 5, {.player = &world});
        auto& turns = game.core.TurnsManager;
        const int before = turns.turns;
        auto& offer = PreDefeatPopup::Create(world.app, game.core);
        offer.StartTask();
        world.Run(0.5f);
        CHECK_FALSE(offer.advBtn->IsInteractable());
        world.isReady = true;
        world.Run(0.3f);
        const Vec2 place = offer.advBtn->GetRectTransform().WorldRect().Center();
        Pointer::Down(place); // a swipe that was meant for the board
        Pointer::Move(place + Vec2{60, 0});
        Pointer::Up(place + Vec2{60, 0});
        world.Frame();
        CHECK(world.films.empty());
        offer.advBtn->Press();
        world.Run(0.5f);
        CHECK(turns.turns == before + (isWatched ? 2 : 0));
        if (isWatched) {
            CHECK_FALSE(World::FindFirst<PreDefeatPopup>());
            CHECK_FALSE(PreDefeatPopup::Create(world.app, game.core).advBtn);
            continue;
        }
        CHECK_FALSE(offer.advBtn->object->IsActive());
        // More moves are offered for coins, but not for watching an ad.
        CHECK(offer.descriptionTxt->Text() == Containing("5 "));
        for (int taps = 0; taps < 2; ++taps) { // the first tap shows a warning
            offer.closeBtn->Press();
            world.Run(0.6f);
        }
        CHECK(world.films == "reward between ");
        CHECK(defeats == 1);
    }
}

TEST_CASE("Watching an ad doubles the coins of a win; if it isn't watched to the end, another ad comes before the next screen") {
    struct {
        bool isOpen, watches;
        int coins;
        const char* films;
    } const cases[] = {{true, true, 50, "reward "}, {true, false, 0, "reward between "}, {false, false, 0, ""}};
    for (auto& [isOpen, watches, coins, films] : cases) {
        CAPTURE(films);
        Cinema world;
        world.isOpen = isOpen, world.isWatched = watches, world.isReady = true;
        bool isClosed = false;
        auto& win = Templates::Create<WinScreen>().Init(world.app, GameStatistics(StartLevel(world.record)),
                                                        {ItemReward(ItemId::decorCoupon, 60), ItemReward::Coins(50)},
                                                        {[] {}, [] {}, [&] { isClosed = true; }});
        win.StartTask();
        world.Run(2.5f);
        CHECK(win.tapToContinueTxt->object->IsActive() == !isOpen);
        (isOpen ? win.advBtn.get() : win.blackVeilBtn.get())->Press();
        CHECK(world.player.player().items.GetCoins() == coins); // credited before the screen shows them
        world.Run(1.2f);
        CHECK(win.object->GetAllInChildren<WinScreenItem>()[1]->valueTxt->Text() == std::to_string(50 + coins));
        world.Run(3);
        CHECK(isClosed);
        CHECK(world.films == films);
    }
}

TEST_CASE("If a win brought no coins, no ad is offered to double them") {
    Cinema world;
    auto& win = Templates::Create<WinScreen>().Init(world.app, GameStatistics(StartLevel(world.record)), {}, {[] {}, [] {}, [] {}});
    win.StartTask();
    world.Run(2.5f);
    CHECK(win.tapToContinueTxt->object->IsActive());
    CHECK_FALSE(win.bottomButtons->object->IsActive());
}
