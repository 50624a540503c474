#include <fstream>
#include "offers/SegmentOfferPopup.h"
#include "social/OutsideAdm.h"
#include "tests/app/FreshGame.h"
#include "tests/helpers/ConsoleWalk.h"
#include "tests/helpers/FakeWeb.h"
#include "tests/helpers/WithSettings.h"
#include "tools/gameserver/Players.h"
#include "ui/services/Sdks.h"

namespace {

struct DeveloperOnMap {
    explicit DeveloperOnMap(auto place) { fresh.ToMap(place); }
    DeveloperHand hand;
    FreshGame fresh;
    ScriptedPlayer player{*fresh.game};
    ConsoleWalk walk{player, hand};
};

}

TEST_CASE("Every control of every tab works, for a new player and for one in the second town") {
    for (const char* place : {"level-1", "longhouse"}) {
        CAPTURE(place);
        DeveloperOnMap world(place);
        auto& [hand, fresh, player, walk] = world;
        walk.PressAll();
        CHECK(walk.tabs == 5);
        CHECK(walk.pressed > 150);
    }
}

TEST_CASE("On an upright phone with a notch, lessons can be started from the console") {
    DeveloperOnMap world("hotel");
    Screen::SetDeviceSize({1170, 2532});
    Screen::SetDpi(480);
    Screen::SetInsets({.top = 141, .bottom = 102});
    world.walk.Open("Tutorial");
    world.hand.Press("tutorialLesson_01_FirstLevel");
    CHECK_FALSE(World::FindFirst<AdmPopup>());
}

TEST_CASE("The console opens on the tab that was open when one of its own buttons closed it") {
    struct {
        std::optional<std::string> text; // none: the file isn't changed
        const char* seen;
        size_t warnings;
    } const files[] = {{{}, "[Tutorial steps]", 0},
                       {R"({"tabIdx":99})", "Coins", 1},
                       {"{\"tab", "Coins", 1},
                       {"", "Coins", 1},
                       {R"({"tabIdx":1})", "[Tutorial steps]", 0}};
    DeveloperOnMap world("hotel");
    auto& [hand, fresh, player, walk] = world;
    walk.OpenConsole();
    CHECK(hand.Sees("Coins"));
    hand.Press("Tutorial");
    hand.Press("[x]");
    for (auto& [text, seen, warnings] : files) {
        CAPTURE(text.value_or("as it was"));
        if (text) std::ofstream(AdmPopup::StateFilePath()) << *text;
        walk.OpenConsole();
        CHECK(hand.Sees(seen));
        CHECK(fresh.TakeWarnings().size() == warnings);
        World::FindFirst<AdmPopup>()->HideAndClose();
    }
    std::filesystem::remove(AdmPopup::StateFilePath());
    std::filesystem::create_directory(AdmPopup::StateFilePath());
    walk.OpenConsole();
    CHECK(hand.Sees("Coins"));
    hand.Press("[x]"); // can't save the console's state, because a folder has the file's name
    CHECK(fresh.TakeWarnings().size() == 2);
}

TEST_CASE("Developers can trigger each kind of error report") {
    struct Crashes : FirebaseSdk {
        std::string level = "Info";
        bool IsAvailable() const override { return true; }
        bool IsCollectionEnabled() const override { return true; }
        std::string LogLevel() const override { return level; }
        void SetLogLevel(const std::string& newLevel) override { level = newLevel; }
    } firebase;
    DeveloperHand hand;
    FreshGame fresh;
    fresh.ToMap("hotel");
    fresh.game->app.Register<FirebaseSdk>(firebase);
    ScriptedPlayer player(*fresh.game);
    ConsoleWalk walk(player, hand);
    walk.Open("Integrations");
    hand.Press("[+] Firebase");
    CHECK(hand.Sees("[Firebase] initialized: True, IsCollectionEnabled:True"));
    hand.Press("Debug");
    CHECK(hand.Sees("LogLevel: Debug"));
    for (const char* kind : {"throw", "throw from coroutine"}) {
        CAPTURE(kind);
        hand.Press(kind);
        player.Frames(0.3f);
        CHECK(fresh.TakeErrors().size() == 1);
    }
    hand.Press("CrashlyticsTester(60s)");
    for (int i = 0; i < 70; ++i) hand.frame();
    World::FindFirst<CrashlyticsTester>()->object->Destroy();
    CHECK(fresh.TakeErrors().size() == 2);
}

TEST_CASE("Changes made in the console survive a restart, and so does a reset") {
    DeveloperOnMap world("hotel");
    auto& [hand, fresh, player, walk] = world;
    walk.Open("Main");
    const int before = fresh.game->playerProxy.Get().items.GetCoins();
    hand.Press("+10k", "Coins");
    hand.Type("Campaign progress", "7");
    hand.Press("apply", "Campaign progress");
    hand.Press("= 0", "Lives");
    CHECK(hand.Sees("0 ("));
    PlayerDto saved = fresh.Saved();
    const Player restarted(fresh.game->platform, saved);
    CHECK(restarted.items.GetCoins() == before + 10000);
    CHECK(restarted.CampaignProgress() == 7);
    hand.Press("Reset player");
    hand.Press("Confirm reset player");
    CHECK(hand.Sees("Player reset is done. Restart the game."));
    hand.Press("+10k", "Coins"); // the old player can still play, but is no longer saved
    CHECK(Player(fresh.game->platform, fresh.Saved()).CampaignProgress() == 0);
}

TEST_CASE("When a developer tries the win screen, its new boosters are granted as after a real win") {
    DeveloperOnMap world("hotel");
    auto& [hand, fresh, player, walk] = world;
    walk.Open("Popups");
    const Player& developer = fresh.game->playerProxy.Get();
    const int before = developer.items.GetAmount(ItemId::rainbow);
    hand.Press("7", "Tutor lvl:");
    player.Wait("the win screen", [] { return World::FindFirst<WinScreen>(); });
    CHECK(developer.items.GetAmount(ItemId::rainbow) == before + 3);
    CHECK(developer.tutorial.rainbowOpening); // the next level's popup explains the new booster
}

TEST_CASE("An event that a developer starts again gets its button in town back") {
    DeveloperOnMap world(40);
    auto& [hand, fresh, player, walk] = world;
    walk.Open("Events");
    hand.Press("+ bracelet");
    hand.Press("Update");
    hand.Press("[x]");
    player.Frames(6);
    auto hasButton = [] { return std::ranges::any_of(World::FindAll<EventBtn>(), [](auto* button) { return button->Meta().id == -1; }); };
    CHECK(hasButton());
    // The town checks its events every 5 seconds. Each round of this loop takes at least 6.5 seconds, so it begins at
    // a different moment between two checks.
    for (int times = 0; times < 3; ++times) {
        walk.Open("Events");
        hand.Press("clear state", "-1");
        hand.Press("[x]");
        player.Frames(6.5f);
        CHECK(hasButton());
    }
}

TEST_CASE("A developer sees the sale of the network vk on any platform") {
    DeveloperHand hand;
    const WithSettings shop([](GameSettings& settings) { settings.store = "scripted"; });
    FreshGame fresh;
    fresh.ToMap(40);
    ScriptedPlayer player(*fresh.game);
    ConsoleWalk walk(player, hand);
    walk.Open("Events");
    hand.Press("+ segmentOffer");
    hand.Press("vk sale");
    hand.Press("Update");
    hand.Press("[x]");
    player.Frames(8);
    auto* popup = World::FindFirst<SegmentOfferPopup>();
    REQUIRE(popup);
    CHECK(popup->saleVkBadge->IsActive());
}

TEST_CASE("Whatever a developer does in the console, the game server's replay of the journal gives the same state") {
    const WithSettings server([](GameSettings& settings) { settings.gameServer = "https://game"; });
    DeveloperHand hand;
    GameWorld folders; // provides the data folder in which the test server keeps its files
    Players players(Files::DataFolder() + "/server");
    int saves = 0;
    FakeWeb web;
    web.On("POST https://game/init", [&](const WebRequest& request) {
        return WebReply{.status = 200,
                        .body = WriteJsonText(players.OnInit(JsonHelper::Deserialize<InitReq>(request.body)), JsonProfile::withNulls)};
    });
    web.On("POST https://game/save", [&](const WebRequest& request) {
        ++saves;
        return WebReply{.status = 200,
                        .body = WriteJsonText(players.OnSave(JsonHelper::Deserialize<SaveReq>(request.body)), JsonProfile::withNulls)};
    });
    FreshGame fresh;
    ScriptedPlayer player(*fresh.game);
    ConsoleWalk walk(player, hand);
    walk.PlayAll();
    CHECK(saves > 50);
    CHECK_FALSE(players.FoundDifferences());
}
