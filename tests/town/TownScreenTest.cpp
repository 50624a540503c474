#include "commands/core/CommandsModule.h"
#include "commands/core/PlayerChanges.h"
#include "commands/families/Adm.h"
#include "commands/families/Bonuses.h"
#include "commands/families/TownCommands.h"
#include "engine/motion/Animator.h"
#include "player/rewards/MaterialRewards.h"
#include "player/rewards/WinRewards.h"
#include "tests/helpers/ContentFolder.h"
#include "tests/helpers/DeveloperHand.h"
#include "tests/town/OpenTown.h"
#include "town/buildings/TutorialRepairHouses.h"
#include "ui/nls/TextId.h"
#include "ui/services/LiveEventsInfo.h"
#include "ui/services/Offers.h"
#include "ui/services/People.h"
#include "ui/widgets/ExtraPanel.h"

using Texts = std::vector<std::string>;

// No part of the story is due: the hotel is broken, and its story was already shown.
static const std::string quiet =
    R"("buildings":[{"id":0,"stateId":2},{"id":1,"stateId":1}],"towns":{"activeTownId":1,"towns":[{"id":1,"regionId":1}]},"tutorial":{"houseComixShown":[1]})";

// Replaces all other parts of the game that may have something to show, and records the order in which the town asks them.
struct Askers : LiveEventsInfo, WoodenLivesModule, ShellTasks, PaidOffers, DuvadeModule, ProfilePopups {
    static inline Askers* now = nullptr;
    explicit Askers(App& app) {
        now = this;
        app.Register<LiveEventsInfo>(*this);
        app.Register<WoodenLivesModule>(*this);
        app.Register<ShellTasks>(*this);
        app.Register<PaidOffers>(*this);
        app.Register<DuvadeModule>(*this);
        app.Register<ProfilePopups>(*this);
    }
    Texts asked;
    std::string broken;
    std::nullptr_t Ask(const std::string& name) {
        asked.push_back(name);
        if (name == broken) throw Error("no popup");
        return nullptr;
    }
    struct Hub : EventHub {
        UITaskRef MaybeShowNextPopupTask() override { return now->Ask("live event"); }
    };
    EventHub& AddHub(App&, Component& screen, UITaskManager&, EventButtonsPane&, EventButtonsPane&, bool) override {
        static const bool isKnown = (ComponentTypes::Add<Hub>(), true);
        static_cast<void>(isKnown);
        return screen.object->Add<Hub>();
    }
    UITaskRef DailyGift(App&) override { return Ask("daily gift"); }
    CommonPopup* MaybeShowStartPopup(App&) override { return Ask("wooden lives"); }
    bool CanShowPopup() const override { return broken == "wooden lives"; }
    UITaskRef GiftLink(App&) override { return Ask("gift link"); }
    UITaskRef MaybeDeliverOwed(App&) override { return Ask("owed offer"); }
    CommonPopup* CreateOfferPopup(const std::string&) override { return Ask("personal offer"); }
    UITaskRef UpdateReward(App&) override { return Ask("update reward"); }
    UITaskRef RateUs(App&) override { return Ask("rate us"); }
    UITaskRef PlayerReturn(App&) override { return Ask("return gift"); }
    CommonPopup* MaybeCreateLoginReward(App&) override { return Ask("login gift"); }
};

struct TownScreenWorld : OpenTown {
    explicit TownScreenWorld(const std::string& playerFields = quiet, const char* jumpPoint = nullptr)
        : OpenTown(playerFields, {1920, 1080}, jumpPoint) {
        app.levels = &levels;
        app.changes = &player.changes;
        app.Register(std::make_shared<SessionHints>());
    }
    TownMain& Show(const TownOpenConfig& config = {}) {
        auto& town = TownSceneHacks::FindTownMain();
        town.InitAndShow(app, config);
        return town;
    }
    // Closes everything that opens by itself, until nothing more opens.
    void Rest(const TownMain& town) {
        Wait(
            [&] {
                if (town.tutorialShade->object->IsActive()) town.tutorialShade->UnShadeIfAny();
                for (auto* popup : World::FindAll<BasePopup>())
                    if (popup->State() == UITaskState::running) popup->HideAndClose();
                return !town.IsBusy();
            },
            120);
    }
    struct Levels : LevelSource {
        std::shared_ptr<const LevelStructure> GetLevelStructure(int) override { return std::make_shared<LevelStructure>(); }
    } levels;
};

TEST_CASE("Town screen: the town opens even if the wheel of fortune is broken") {
    struct BrokenEvents : LiveEventsInfo {
        void AddWheelBtn(App&, UITaskManager&, EventButtonsPane&) override { throw Error("no wheel"); }
    } events;
    TownScreenWorld world;
    world.app.Register<LiveEventsInfo>(events);
    TownMain& town = world.Show();
    world.Run(0.5f);
    CHECK(world.TakeErrors().size() == 1);
    CHECK_FALSE(town.IsBusy());
}

TEST_CASE("Town screen: each feature that may show something is asked in turn, and an error in one is logged once and stops no other") {
    const Texts all = {"daily gift", "wooden lives",  "gift link", "owed offer",  "personal offer",
                       "live event", "update reward", "rate us",   "return gift", "login gift"};
    const std::shared_ptr<const GameStatistics> won(&Game(12, Match3GameResult::PlayerWin, {}), [](auto*) {});
    for (const std::string& broken : all) {
        CAPTURE(broken);
        TownScreenWorld world;
        Askers askers(world.app);
        askers.broken = broken;
        TownMain& town = world.Show({.lastLevelStats = won});
        world.Run(0.5f);
        CHECK(askers.asked == all);
        CHECK(world.TakeErrors() == Texts{"TownAutoTasks: " + broken + ": no popup"});
        CHECK_FALSE(town.IsBusy());
        town.UpdateTown(); // asks all parts of the game again, except for the broken one
        world.Run(0.5f);
        CHECK(askers.asked.size() == 2 * all.size() - 1);
        askers.broken.clear();
        town.UpdateTownFull(); // asks all parts of the game again, even the one that was broken
        world.Run(0.5f);
        CHECK(askers.asked.size() == 3 * all.size() - 1);
    }
}

TEST_CASE("Town screen: no story begins before the new lives are explained, unless that fails") {
    struct Lives : WoodenLivesModule {
        bool fails = false;
        bool CanShowPopup() const override { return true; }
        CommonPopup* MaybeShowStartPopup(App&) override { return fails ? throw Error("no popup") : nullptr; }
    } lives;
    for (bool fails : {false, true}) {
        lives.fails = fails;
        TownScreenWorld world("", "bakery");
        world.app.Register<WoodenLivesModule>(lives);
        world.Rest(world.Show());
        CHECK((std::ranges::count(world.app.player().tutorial.houseComixShown, 3) == 1) == fails);
        CHECK(world.TakeErrors().size() == (fails ? 1 : 0));
    }
}

TEST_CASE("Town screen: a region opens before its first house is shown, and the journey begins after the last house") {
    struct {
        const char* point;
        int house, region;
        bool travels;
    } cases[] = {{"bakery", 3, 2, false}, {"bank", 6, 2, false}, {"second-town", 7, 3, true}};
    for (auto& [point, house, region, travels] : cases) {
        CAPTURE(std::string(point));
        TownScreenWorld world("", point);
        const Player& player = world.app.player();
        int regionThen = 0;
        bool isTravelling = false;
        world.afterFrame = [&] {
            if (regionThen == 0 && std::ranges::count(player.tutorial.houseComixShown, house) > 0)
                regionThen = player.towns.ActiveTown().regionId;
            for (auto* comix : World::FindAll<TutorialComix>())
                isTravelling |= comix->comixPane->text->Text() == TextId::comix_secondTown_step0_emily.GetText();
        };
        world.Rest(world.Show());
        CHECK(regionThen == region);
        CHECK(isTravelling == travels);
    }
}

TEST_CASE("Town screen: an error in one of the town's own popups is logged with its name, and the rest still appears") {
    const std::shared_ptr<const GameStatistics> won(&Game(12, Match3GameResult::PlayerWin, 0), [](auto*) {});
    struct {
        const char *name, *file;
        TownOpenConfig config;
    } const all[] = {{"play button of a room", "BuildingAvailablePopup", {.playBtnAction = true}},
                     {"house after a win", "BuildingAvailablePopup", {.lastLevelStats = won}},
                     {"way to the first room", nullptr, {}}};
    for (auto& [name, file, config] : all) {
        CAPTURE(std::string(name));
        TownScreenWorld world(quiet, file ? nullptr : "bakery");
        Askers askers(world.app);
        ContentFolder broken(fmt::format("templates/{}.json", file ? file : "none"), "{");
        TownMain& town = world.Show(config);
        if (!file) town.tutorialShade = nullptr;
        world.Frame();
        town.tutorialShade ? world.Rest(town) : world.Run(1);
        const Texts errors = world.TakeErrors();
        REQUIRE(errors.size() == 1);
        CHECK(errors[0] == StartingWith(fmt::format("TownAutoTasks: {}: ", name)));
        if (file) CHECK(askers.asked.back() == "login gift");
        else CHECK(town.IsBusy()); // the story of the broken house follows
    }
}

TEST_CASE("Town screen: if a new booster is due, the first daily gift waits for the next visit") {
    // `won` is the level that was just won; 0: none. It may differ from the campaign's progress, because each house has its own
    // level.
    struct {
        int won, progress;
        bool comes;
    } cases[] = {{5, 5, false}, {0, 5, true}, {7, 6, false}, {6, 7, true}};
    for (auto& [won, progress, comes] : cases) {
        CAPTURE(won);
        TownScreenWorld world;
        const Askers askers(world.app);
        world.player.commands.ExecuteOrFail(AdmSetCampaignProgressCommand{progress});
        TownOpenConfig config;
        if (won) config.lastLevelStats = {&Game(won, Match3GameResult::PlayerWin, {}), [](auto*) {}};
        world.Show(config);
        world.Run(0.5f);
        CHECK((askers.asked.at(0) == "daily gift") == comes);
    }
}

TEST_CASE("Town screen: after a win the camera moves to the house that can be restored thanks to a gift") {
    struct Gift : LiveEventsInfo {
        UITaskRef DailyGift(App& app) override {
            app.commands->ExecuteOrFail(AddTutorRewardCommand{{ItemReward(ItemId::material8, 2)}});
            return nullptr;
        }
    } gift;
    TownScreenWorld world(
        R"("buildings":[{"id":0,"stateId":2},{"id":1,"stateId":2},{"id":2,"stateId":2},{"id":3,"stateId":1}],"towns":{"activeTownId":1,"towns":[{"id":1,"regionId":2}]},
                          "tutorial":{"houseComixShown":[3]},"items":[{"id":"material3","count":2}])");
    world.app.Register<LiveEventsInfo>(gift);
    world.Show({.lastLevelStats = std::shared_ptr<const GameStatistics>(&Game(12, Match3GameResult::PlayerWin, 2), [](auto*) {})});
    const float bakery = world.manager->GetBuildingOrFail(3).transform->Position().x;
    CHECK(std::abs(world.View().Center().x - bakery) > 3); // the camera is at the café, which gave the missing material
    world.Run(3);
    REQUIRE(World::FindFirst<BuildingBrokenPopup>());
    CHECK(World::FindFirst<BuildingBrokenPopup>()->BuildingId() == 3);
    CHECK(std::abs(world.View().Center().x - bakery) < 0.5f);
}

TEST_CASE("Town screen: a house whose popup is broken leaves the town as it was") {
    TownScreenWorld world;
    TownMain& town = world.Show();
    world.Rest(town);
    auto tap = [&](int house) {
        world.RunTask(world.manager->CameraToBuildingTask(house, true, false));
        world.Tap(world.manager->GetBuildingOrFail(house).ScreenRect().Center());
        world.Run(1);
    };
    for (auto& [file, house] : {std::pair("BuildingLockedPopup", 2), {"BuildingBrokenPopup", 1}, {"BuildingAvailablePopup", 0}}) {
        ContentFolder broken(fmt::format("templates/{}.json", file), "{");
        tap(house);
        CHECK(world.TakeErrors().size() == 1);
        CHECK_FALSE(town.IsBusy());
    }
    tap(1);
    auto* popup = World::FindFirst<BuildingBrokenPopup>();
    REQUIRE(popup);
    const Vec2 info = popup->info->GetRectTransform().WorldRect().Center();
    {
        ContentFolder broken("templates/TutorialRepairHouses.json", "{");
        world.Tap(info);
        CHECK(world.TakeErrors().size() == 1);
    }
    world.Tap(info);
    world.Run(5);
    CHECK(World::FindFirst<TutorialRepairHouses>()->okBtn->transform->LocalScale().x == 1);
}

TEST_CASE("Town screen: the popup of a locked or broken house can be closed by its button, and by a tap beside it") {
    TownScreenWorld world;
    auto closes = [&](auto& popup, Btn& button) {
        popup.StartTask();
        world.Run(1);
        button.Press();
        world.Run(1);
        return World::FindAll<CommonPopup>().empty();
    };
    for (bool isBeside : {false, true}) {
        CAPTURE(isBeside);
        auto& locked = Templates::Create<BuildingLockedPopup>().Init(world.app, 2);
        CHECK(closes(locked, isBeside ? *locked.blackVeil : *locked.closeBtn));
        auto& broken = Templates::Create<BuildingBrokenPopup>().Init(world.app, 1);
        CHECK(closes(broken, isBeside ? *broken.blackVeil : *broken.closeBtn));
    }
}

TEST_CASE("Town screen: a tap on a house opens it, also while a bubble says that a life was lost") {
    TownScreenWorld world;
    world.app.Get<SessionHints>().lifeWasLost = true;
    TownMain& town = world.Show();
    world.Run(2);
    CHECK(World::FindFirst<SimpleFlexibleTextTooltip>());
    world.Tap(town.Manager().GetBuildingOrFail(1).ScreenRect().Center());
    CHECK_FALSE(World::FindFirst<SimpleFlexibleTextTooltip>());
    CHECK(World::FindFirst<BuildingBrokenPopup>());
}

TEST_CASE("Town screen: when Mila first explains where to search, she is in the house's place as soon as the popup opens") {
    TownScreenWorld world;
    for (bool explains : {true, false}) {
        auto& popup = Templates::Create<BuildingBrokenPopup>().Init(world.app, 1);
        popup.StartTask();
        for (int frame = 0; frame < 30; ++frame, world.Frame()) {
            CHECK(popup.dark->object->IsActive() == explains);
            CHECK(popup.house->object->IsActive() != explains);
        }
        popup.FinishAndClose();
    }
}

// Every comic, popup and effect of the town, at a point of the story where it is due.
TEST_CASE("Town screen: a broken comic, popup or effect is logged with its file's name, and the player can go on") {
    struct {
        const char *file, *place;
    } const all[] = {{"TutorialComix", "level-1"},
                     {"TutorialComix_Beside", "level-1"},
                     {"BuildingAvailablePopup", "level-1"},
                     {"TownUnlockEffects", "level-2"},
                     {"TutorialComix_Beside", "bakery"},
                     {"BuildingBrokenPopup", "bakery"},
                     {"TutorialComix", "fishman"},
                     {"TutorialComix", "second-town"},
                     {"TutorialComix_Right_VillageGirl", "second-town"},
                     {"TutorialComix_Left_ForTrain_Emily", "second-town"},
                     {"TutorialComix_Beside", "second-town-intro"},
                     {"TutorialComix_Left_WithTrainBtn_Emily", "second-town-intro"}};
    for (auto& [file, place] : all) {
        CAPTURE(file);
        CAPTURE(place);
        TownScreenWorld world("", place);
        auto tellsIt = [&] {
            const Texts errors = world.TakeErrors();
            return !errors.empty() &&
                   std::ranges::all_of(errors, [&](auto& line) { return line.contains(fmt::format("templates/{}.json", file)); });
        };
        ContentFolder broken(fmt::format("templates/{}.json", file), "{");
        TownMain& town = world.Show();
        world.Rest(town);
        CHECK(tellsIt());
        // A house is visible and can be tapped.
        const int first = TownInfos::GetOrFail(world.manager->townId).firstBuildingId;
        world.RunTask(world.manager->CameraToBuildingTask(first, true, false));
        world.Run(0.5f);
        world.Tap(world.manager->GetBuildingOrFail(first).ScreenRect().Center());
        CHECK((town.IsBusy() || tellsIt()));
    }
}

TEST_CASE("Town screen: a step of a restoration is completed even if a part of it can't be shown") {
    struct {
        const char *file, *place;
        int house;
        BuildingState then;
    } const all[] = {{"TownUnlockEffects", "cafe", 2, BuildingState::available},
                     {"TownUnlockEffects_Better", "admin", 4, BuildingState::broken},
                     {"TutorialComix_Beside", "cafe", 2, BuildingState::available},
                     {"BlueBoxRewardsScreen", "cafe", 2, BuildingState::available}};
    for (auto& [file, place, house, then] : all) {
        CAPTURE(file);
        TownScreenWorld world("", place);
        TownMain& town = world.Show();
        world.Rest(town);
        town.playBtn->Press();
        world.Run(1);
        ContentFolder broken(fmt::format("templates/{}.json", file), "{");
        auto* popup = World::FindFirst<BuildingBrokenPopup>();
        REQUIRE(popup);
        popup->restoreBtn->Press();
        world.Run(0.5f);
        world.Rest(town);
        const Texts errors = world.TakeErrors();
        CHECK_FALSE(errors.empty());
        for (auto& line : errors) CHECK(line == Containing(fmt::format("templates/{}.json", file)));
        CHECK(world.app.player().buildings.GetState(house) == then);
        CHECK(world.app.player().buildings.GetById(house).restoreStep == 1);
        CHECK(world.manager->GetBuildingOrFail(house).selector->CurrentTemplateIdx() == static_cast<int>(then));
    }
}

TEST_CASE("Town screen: a restoration is saved as a whole before it is shown, and only if nothing is missing") {
    TownScreenWorld world(quiet + R"(,"items":[{"id":"material1","count":2}])");
    TownMain& town = world.Show();
    world.Run(1);
    town.playBtn->Press();
    world.Run(1);
    auto* popup = World::FindFirst<BuildingBrokenPopup>();
    REQUIRE(popup);
    CHECK(popup->progressCountTxt->Text() == "2/2");
    popup->restoreBtn->Press();
    popup->restoreBtn->Press(); // a double tap
    world.Wait([&] { return world.app.player().buildings.GetState(1) == BuildingState::available; });
    CHECK(world.app.player().items.GetAmount(ItemId::material1) == 0);
    CHECK(world.manager->GetBuildingOrFail(1).selector->CurrentTemplateIdx() == 1); // the player still sees the old house
    const Texts told = world.player.TakeLog();
    for (const char* what : {"building 1 step 1", "restoreBuilding1 "})
        CHECK(std::ranges::count_if(told, [&](auto& line) { return line.starts_with(what); }) == 1);
    world.Run(1.5f);
    CHECK(world.manager->GetBuildingOrFail(1).selector->CurrentTemplateIdx() == 2);
}

TEST_CASE("Town screen: the room button slides away with all others, but is in its place when an arrow points at it; both take taps") {
    TownScreenWorld world("", "bakery");
    TownMain& town = world.Show();
    auto middle = [&] { return town.roomDecorBtn->GetRectTransform().WorldRect().Center(); };
    CHECK(middle().y < -90); // the buttons stay hidden, because something will open by itself
    world.Wait([&] { return town.tutorialShade->object->IsActive(); });
    auto darkness = [&] {
        float sum = 0;
        for (CanvasGroup* group : World::FindAll<CanvasGroup>())
            if (group->object == town.tutorialShade->object || group->object->name == "Dusk") sum += group->alpha;
        return sum;
    };
    CHECK(darkness() < 0.2f); // the town darkens gradually, and brightens gradually
    world.Run(0.5f);
    CHECK(darkness() == 1);
    const Vec2 place = middle();
    CHECK(place.y > 0);
    const SceneObject& arrow = *town.roomDecorBtn->object->Find("rootClickable/pointer");
    world.Tap(arrow.GetRectTransform().WorldRect().Center()); // this test has no room list to open, so the town's story continues
    CHECK(darkness() > 0.7f);
    world.Run(0.7f);
    CHECK(darkness() == 0);
    CHECK_FALSE(town.tutorialShade->object->IsActive());
    CHECK(town.IsBusy());
    CHECK(middle().y < -90);
    world.Rest(town);
    world.Run(0.5f);
    CHECK(middle() == place);
    CHECK_FALSE(arrow.IsActive());

    town.tutorialShade->ShadeAndPointToTask(*town.roomDecorBtn->object)->StartTask();
    world.Run(0.1f);
    const float dusk = darkness();
    town.tutorialShade->UnShadeIfAny(); // the player taps before the town is dark
    CHECK(darkness() == dusk);
}

TEST_CASE("Town screen: a developer can hide parts of the map") {
    DeveloperHand hand;
    TownScreenWorld world;
    TownMain& town = world.Show();
    world.Rest(town);
    const TownRegion& region = world.manager->GetRegionOrFail(1);
    CHECK_FALSE(hand.Sees("Sunlight"));
    hand.Press("fps: ");
    hand.Press("Sunlight");
    hand.Press("decorNature", "region 1:");
    CHECK_FALSE(world.manager->sunlight->IsActive());
    CHECK_FALSE(region.decorNature->IsActive());
    CHECK(region.decorCity->IsActive());
    hand.Press("Animators off");
    CHECK_FALSE(region.lamps->GetAllInChildren<Animator>()[0]->IsEnabled());
    hand.Press("on");
    CHECK(region.lamps->GetAllInChildren<Animator>()[0]->IsEnabled());
    town.playBtn->Press(); // opens a popup, which the developer overlay must not cover
    world.Run(1);
    CHECK_FALSE(hand.Sees("fps: "));
}

TEST_CASE("Town screen: the popup before a level shows what its house gives, and beside it an event's panel") {
    struct Panel : ExtraPanel, ExtraPanelProvider {
        const SceneObject* host = nullptr;
        ExtraPanel* CreateExtraPanel(Transform& parent) override { return &SceneObject::New("panel", &parent).Add<Panel>(); }
        void PostInit() override { host = popup->object; }
    } provider;
    static const bool isKnown = (ComponentTypes::Add<Panel>(), true);
    static_cast<void>(isKnown);
    TownScreenWorld world(quiet);
    auto& popup = Templates::Create<BuildingAvailablePopup>().Init(world.app, 1, world.app.levels->GetLevelStructure(1), &provider);
    REQUIRE(popup.object->GetInChildren<Panel>(true));
    CHECK(popup.object->GetInChildren<Panel>(true)->host == popup.object);
    REQUIRE(popup.materials.size() == 3);
    CHECK(popup.materials[0]->sprite == ResourcesHelper::LoadSprite(ItemMetas::Get(ItemId::material4).iconPath));
}

TEST_CASE("Town screen: a level promises coupons for the player's room only if a win gives some") {
    for (bool isHappy : {false, true}) {
        TownWorld world(isHappy ? Event(EvtType::happyTimes) : "");
        world.player.commands.ExecuteOrFail(ActivateRoomDecorCommand{RoomDecors::firstRoomId, ServerTime::GetUtcNow()});
        for (LevelHardnessType hardness : EnumValues<LevelHardnessType>()) {
            CAPTURE(EnumName(hardness));
            auto level = std::make_shared<LevelStructure>();
            level->HardnessType = hardness;
            const auto& popup = Templates::Create<BuildingAvailablePopup>().Init(world.app, 0, level, nullptr);
            const int coupons = WinRewards::GetDecorCouponsOnLevelWin({.result = Match3GameResult::PlayerWin, .hardness = hardness});
            CHECK(popup.decorCoupons->IsActive() == (coupons > 0 && !isHappy));
            CHECK(popup.decorCoupons2x->IsActive() == (coupons > 0 && isHappy));
        }
    }
}

TEST_CASE("Town screen: the person who speaks beside a level's popup stays inside a window that is turned while she appears") {
    TownScreenWorld world(quiet);
    auto& popup = Templates::Create<BuildingAvailablePopup>().Init(world.app, 0, world.app.levels->GetLevelStructure(1), nullptr);
    popup.tutor->object->SetActive(true);
    popup.StartTask();
    world.Run(0.1f);
    Screen::SetDeviceSize({1024, 768});
    world.Run(1);
    CHECK(popup.tutor->textPane->GetRectTransform().WorldRect().x >= 0);
}

TEST_CASE("Town screen: the mark on a material shows how much of it is collected, while the house under repair needs some") {
    TownScreenWorld world(quiet);
    const ItemAndCount cost = MaterialRewards::NextStep(world.app.model->buildings, world.app.player(), TownInfos::firstTownId).at(0);
    auto& mark = Templates::Create<HouseNeed>("HouseNeed");
    struct {
        int have, wonNow;
        std::string says;
    } const cases[] = {{0, 0, fmt::format("0/{}", cost.count)}, {cost.count, 0, ""}, {cost.count, 1, "done"}, {cost.count + 1, 1, ""}};
    for (auto& [have, wonNow, says] : cases) {
        CAPTURE(have);
        world.app.commands->ExecuteOrFail(AdmUpdateStateCommand{[&](Player& player) { player.items.SetAmount(cost.itemId, have); }});
        mark.Init(world.app, cost.itemId, wonNow);
        CHECK((!mark.object->IsActive() ? "" : mark.done->IsActive() ? "done" : mark.count->Text()) == says);
    }
    mark.Init(world.app, ItemId::coin);
    CHECK_FALSE(mark.object->IsActive());
}

// The café is broken. It needs two bells from the hotel, where the player was last, and a brick from the station.
static const std::string toCafe =
    R"("buildings":[{"id":0,"stateId":2},{"id":1,"stateId":2,"levelId":4},{"id":2,"stateId":1}],"towns":{"activeTownId":1,"towns":[{"id":1,"regionId":1}]})";
static const std::string cafeIsTold = R"(,"tutorial":{"houseComixShown":[2]})";

static std::shared_ptr<const GameStatistics> Played(int house, Match3GameResult result) {
    auto stats = std::make_shared<GameStatistics>(StartLevel(std::make_shared<LevelStructure>()));
    stats->start.buildingId = house;
    stats->gameResultState = result;
    return stats;
}

TEST_CASE("Town screen: the camera doesn't move when the town's first story begins") {
    TownScreenWorld world("", "level-1");
    world.Show();
    const Vec2 before = world.View().Center();
    world.Wait([] { return World::FindFirst<TutorialComix>(); });
    CHECK(world.View().Center() == before);
}

TEST_CASE("Town screen: it opens where something can be done; \"play\" leads there, and an arrow points there if nothing else is shown") {
    const std::string bells = R"(,"items":[{"id":"material4","count":2}])", brick = R"(,"items":[{"id":"material2","count":1}])",
                      all = R"(,"items":[{"id":"material2","count":1},{"id":"material4","count":2}])";
    struct {
        const char* name;
        std::string fields;
        std::shared_ptr<const GameStatistics> lastLevel;
        int house;
    } const cases[] = {{"a start: back to the hotel", toCafe + cafeIsTold, {}, 1},
                       {"a start: the hotel has given all", toCafe + cafeIsTold + bells, {}, 0},
                       {"a start: all is there", toCafe + cafeIsTold + all, {}, 2},
                       {"a lost level", toCafe + cafeIsTold, Played(0, Match3GameResult::PlayerLose), 0},
                       {"a lost level that gives nothing needed", toCafe + cafeIsTold + brick, Played(0, Match3GameResult::PlayerLose), 1},
                       {"a won level, whose next popup is closed", toCafe + cafeIsTold + bells, Played(1, Match3GameResult::PlayerWin), 0},
                       {"a story, whose list of what is missing is closed", toCafe + bells, {}, 0}};
    for (auto& [name, fields, lastLevel, house] : cases) {
        CAPTURE(std::string(name));
        TownScreenWorld world(fields);
        Screen::SetDeviceSize({1170, 2532}); // an upright phone shows only two houses side by side
        TownMain& town = world.Show({.lastLevelStats = lastLevel});
        auto isArrowVisible = [&] {
            return world.View().Contains(world.manager->GetBuildingOrFail(house).arrowContainer->transform->Position());
        };
        CHECK(isArrowVisible());
        auto arrows = [&] {
            std::vector<int> ids;
            for (auto& [id, building] : world.manager->Buildings())
                if (building->arrowContainer->IsActive()) ids.push_back(id);
            return ids;
        };
        bool isInTheWay = false;
        world.afterFrame = [&] { isInTheWay |= town.IsBusy() && !arrows().empty(); };
        world.Rest(town);
        CHECK_FALSE(isInTheWay);
        CHECK(arrows() == std::vector{house});
        world.Run(3);
        CHECK(isArrowVisible());
        world.manager->scrollView->PanTo(20, 0, {}, true); // the player looks elsewhere, and opens and closes something
        town.taskManager.Enqueue(SimpleUITask::Empty());
        world.Run(3);
        CHECK_FALSE(isArrowVisible());
        town.playBtn->Press();
        world.Run(0.5f);
        auto* restoration = World::FindFirst<BuildingBrokenPopup>();
        CHECK((restoration != nullptr) == (house == 2));
        CHECK((World::FindFirst<LevelPopup>() != nullptr) == (house != 2));
    }
}

TEST_CASE("Town screen: the arrow's house isn't behind the buttons at the lower edge") {
    TownScreenWorld world;
    TownMain& town = world.Show();
    const auto& station = world.manager->GetBuildingOrFail(0);
    const Vec2 place = station.transform->Position();
    world.manager->scrollView->PanTo(place.x, place.y + 6, {}, true); // as after a story about a house further up
    world.Rest(town);
    world.Run(3);
    CHECK(station.arrowContainer->IsActive());
    CHECK(station.ScreenRect().y > town.playBtn->GetRectTransform().WorldRect().Top());
}

TEST_CASE("Town screen: \"play\" returns to where a missing thing was looked for, or to where a locked house sent the player") {
    TownScreenWorld world(toCafe + cafeIsTold);
    TownMain& town = world.Show({.lastLevelStats = Played(0, Match3GameResult::PlayerLose)});
    world.Rest(town);
    auto leadsTo = [&](int house) {
        town.playBtn->Press();
        world.Run(0.5f);
        REQUIRE(World::FindFirst<LevelPopup>());
        world.Rest(town);
        CHECK(world.manager->GetBuildingOrFail(house).arrowContainer->IsActive());
    };
    world.manager->OnBuildingClick(2);
    world.Run(1);
    World::FindFirst<BuildingBrokenPopup>()->materialSlots[0]->mainBtn->Press();
    world.Run(1);
    leadsTo(1);
    world.manager->OnBuildingClick(3);
    world.Run(1);
    World::FindFirst<BuildingLockedPopup>()->okBtn->Press();
    world.Run(1);
    CHECK(world.manager->GetBuildingOrFail(2).arrowContainer->IsActive());
    town.playBtn->Press();
    world.Run(0.5f);
    CHECK(World::FindFirst<BuildingBrokenPopup>());
    world.Rest(town);
    leadsTo(0); // the café can't be restored yet
}
