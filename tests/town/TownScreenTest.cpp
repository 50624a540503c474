#include "commands/core/PlayerChanges.h"
#include "tests/ContentFolder.h"
#include "tests/town/OpenTown.h"
#include "ui/nls/TextId.h"
#include "ui/services/LiveEvents.h"
#include "ui/services/Offers.h"
#include "ui/services/People.h"

using Texts = std::vector<std::string>;

// Nothing of the story is due: the hotel is broken, and everybody knows it.
static const std::string quiet = R"("buildings":[{"id":0,"stateId":2},{"id":1,"stateId":1}],"towns":{"activeTownId":1,"towns":[{"id":1,"regionId":1}]},"tutorial":{"houseComixShown":[1]})";

// Everybody who may have something to show, and the order in which they are asked.
struct Askers : WoodenLivesModule, ShellTasks, PaidOffers, DuvadeModule, ProfilePopups {
    Texts asked;
    std::string broken;
    std::nullptr_t Ask(const std::string& name) {
        asked.push_back(name);
        if (name == broken) throw Error("no popup");
        return nullptr;
    }
    CommonPopup* MaybeShowStartPopup(App&) override { return Ask("wooden lives"); }
    UITaskRef GiftLink(App&) override { return Ask("gift link"); }
    UITaskRef OwedInTown(App&) override { return Ask("owed offer"); }
    CommonPopup* CreateOfferPopup(const std::string&) override { return Ask("personal offer"); }
    UITaskRef UpdateReward(App&) override { return Ask("update reward"); }
    UITaskRef PlayerReturn(App&) override { return Ask("return gift"); }
    CommonPopup* MaybeCreateLoginReward(App&) override { return Ask("login gift"); }
};

struct TownScreenWorld : OpenTown {
    explicit TownScreenWorld(const std::string& playerFields = quiet) : OpenTown(playerFields) {
        app.flow = &flow;
        app.levels = &levels;
        app.changes = &player.changes;
    }
    TownMain& Show() {
        auto& town = TownSceneHacks::FindTownMain();
        town.InitAndShow(app);
        return town;
    }
    struct Flow : GameFlow {
        void PlayLevel(StartLevel) override {}
        void GoToTown(std::shared_ptr<const GameStatistics>) override {}
        void OnWinScreenClosed() override {}
        void GoToTownByTrain() override { ++journeys; }
        int journeys = 0;
    } flow;
    struct Levels : LevelSource {
        std::shared_ptr<const LevelStructure> GetLevelStructure(int) override { return std::make_shared<LevelStructure>(); }
    } levels;
};

TEST_CASE("town screen: a broken gift or wheel doesn't keep the town shut") {
    struct BrokenEvents : LiveEventsInfo {
        UITaskRef DailyGift(App&) override { throw Error("no gift"); }
        void AddWheelBtn(App&, UITaskManager&, EventButtonsPane&) override { throw Error("no wheel"); }
    } events;
    TownScreenWorld world;
    world.app.Plug<LiveEventsInfo>(events);
    TownMain& town = world.Show();
    world.Run(0.5f);
    CHECK(world.TakeErrors().size() == 2);
    CHECK_FALSE(town.IsBusy());
}

TEST_CASE("town screen: whoever has something to show is asked in turn; one who fails is told once, and all behind him still come") {
    const Texts all = {"wooden lives", "gift link", "owed offer", "personal offer", "update reward", "return gift", "login gift"};
    for (const std::string& broken : all) {
        CAPTURE(broken);
        TownScreenWorld world;
        Askers askers;
        askers.broken = broken;
        world.app.Plug<WoodenLivesModule>(askers), world.app.Plug<ShellTasks>(askers), world.app.Plug<PaidOffers>(askers), world.app.Plug<DuvadeModule>(askers), world.app.Plug<ProfilePopups>(askers);
        TownMain& town = world.Show();
        world.Run(0.5f);
        CHECK(askers.asked == all);
        CHECK(world.TakeErrors() == Texts{"TownAutoTasks: " + broken + ": no popup"});
        CHECK_FALSE(town.IsBusy());
        town.UpdateTown();                              // asks everybody anew, but him
        world.Run(0.5f);
        CHECK(askers.asked.size() == 2 * all.size() - 1);
    }
}

TEST_CASE("town screen: a broken comic or popup stops nobody") {
    for (const char* file : {"TutorialComix", "TutorialComix_Beside", "BuildingBrokenPopup"}) {
        CAPTURE(file);
        TownScreenWorld world(R"("buildings":[{"id":0,"stateId":2},{"id":1,"stateId":2},{"id":2,"stateId":2},{"id":3,"stateId":2},{"id":4,"stateId":2},{"id":5,"stateId":2},{"id":6,"stateId":2},{"id":7,"stateId":1}],
            "towns":{"activeTownId":1,"towns":[{"id":1,"regionId":3},{"id":2,"regionId":0}]})");
        ContentFolder content(fmt::format("templates/{}.json", file), "{");
        TownMain& town = world.Show();
        world.Wait([&] {
            if (auto* comix = World::FindFirst<TutorialComix>()) comix->HideAndClose();
            if (auto* popup = World::FindFirst<BuildingBrokenPopup>(); popup && popup->State() == UITaskState::running) popup->HideAndClose();
            return !town.IsBusy();
        });
        const Texts errors = world.TakeErrors();
        REQUIRE(errors.size() == 1);
        CHECK(errors[0].contains(fmt::format("templates/{}.json", file)));
        CHECK_FALSE(town.IsBusy());
        CHECK(world.player.player().tutorial.houseComixShown == std::vector{7});
    }
}

TEST_CASE("town screen: a restoration is stored whole before it is seen, and only when all is there") {
    TownScreenWorld world(quiet + R"(,"items":[{"id":"material1","count":2}])");
    TownMain& town = world.Show();
    world.Run(1);
    town.playBtn->Press();
    world.Run(1);
    auto* popup = World::FindFirst<BuildingBrokenPopup>();
    REQUIRE(popup);
    CHECK(popup->progressCountTxt->Text() == "2/2");
    popup->restoreBtn->Press();
    popup->restoreBtn->Press();                         // a double tap
    world.Wait([&] { return world.app.player().buildings.GetState(1) == BuildingState::available; });
    CHECK(world.app.player().items.GetAmount(ItemId::material1) == 0);
    CHECK(world.manager->GetBuildingOrFail(1).selector->CurrentTemplateIdx() == 1);        // the player still sees the old house
    const Texts told = world.player.Told();
    for (const char* what : {"building 1 step 1", "restoreBuilding1 "}) CHECK(std::ranges::count_if(told, [&](auto& line) { return line.starts_with(what); }) == 1);
    world.Run(1.5f);
    CHECK(world.manager->GetBuildingOrFail(1).selector->CurrentTemplateIdx() == 2);
}

TEST_CASE("town screen: before a level stands what its house gives") {
    TownScreenWorld world(quiet);
    auto& popup = Templates::Create<BuildingAvailablePopup>().Init(world.app, 1, world.app.levels->GetLevelStructure(1), nullptr);
    REQUIRE(popup.materials.size() == 3);
    CHECK(popup.materials[0]->sprite == ResourcesHelper::LoadSprite(ItemMetas::Get(ItemId::material4).iconPath));
}
