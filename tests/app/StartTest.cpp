#include "app/ShellPopups.h"
#include "app/StartScreens.h"
#include "app/States.h"
#include "engine/Preferences.h"
#include "foundation/FileUtils.h"
#include "foundation/GameSettings.h"
#include "tests/FakeWeb.h"
#include "tests/app/FreshGame.h"
#include "ui/screens/CurtainUI.h"

namespace {

// Other settings for the length of a test.
struct WithSettings {
    explicit WithSettings(const std::function<void(GameSettings&)>& change) {
        GameSettings settings = before;
        change(settings);
        GameSettings::Set(settings);
    }
    ~WithSettings() { GameSettings::Set(before); }
    const GameSettings before = GameSettings::Get();
};

void ServerSays(FakeWeb& web, InitResp answer) {
    answer.time = ServerTime::GetTimeUnixMillis();
    web.On("POST https://game/init", {.body = WriteJsonText(answer, JsonProfile::mapper)});
}

}

TEST_CASE("Without a server the first button can be pressed within a second, and nothing is sent") {
    FakeWeb nobody;
    FreshGame fresh;
    fresh.Run(1);
    auto* consent = World::FindFirst<AppStartGDPRScreen>();
    REQUIRE(consent);
    consent->acceptBtn->Press();
    fresh.Run(0.6f);
    CHECK(fresh.game->playerProxy.Get().tracking.isAcceptedGDPR);
    CHECK(World::FindFirst<AppStartScreen>());
}

TEST_CASE("A save that can't be read is set aside, and the player is told while the game begins anew") {
    GameWorld world;
    FileUtils::WriteAllText(Files::DataFolder() + "/PlayerProgress", "rubbish");
    {
        Game game;
        game.Start();
        world.Run(1);
        CHECK(world.TakeErrors().size() == 2);          // from the save, and from who tells it
        auto* notice = World::FindFirst<MessagePopup>();
        REQUIRE(notice);
        notice->button->Press();
        world.Run(0.5f);
        CHECK_FALSE(World::FindFirst<MessagePopup>());
        CHECK(World::FindFirst<AppStartGDPRScreen>());
        Content::Forget();
        World::Clear();
    }
    CHECK(Files::Read(Files::DataFolder() + "/PlayerProgress.unreadable") == "rubbish");
}

TEST_CASE("Developers can skip the lessons") {
    FreshGame fresh;
    fresh.Run(1);
    fresh.game->adm.Grant(DeveloperToolsDto{true, fresh.game->playerProxy.Get().userId, "2100-01-01T00:00:00Z"});
    World::FindFirst<AppStartGDPRScreen>()->acceptBtn->Press();
    fresh.Run(0.6f);
    auto* start = World::FindFirst<AppStartScreen>();
    REQUIRE(start);
    CHECK_FALSE(start->levelEditorBtn->object->IsActive());
    CHECK_FALSE(start->facebookBtn->object->IsActive());
    REQUIRE(start->skipTutorialBtn->object->IsActive());
    start->skipTutorialBtn->Press();
    fresh.Run(3);
    REQUIRE(fresh.game->fsm.Get<TownState>());
    CHECK(fresh.game->playerProxy.Get().CampaignProgress() == 2);
    CHECK(fresh.game->playerProxy.Get().buildings.GetLevelNum(TownInfos::firstBuildingId) == 3);
    CHECK_FALSE(World::FindFirst<AppStartScreen>());
}

TEST_CASE("A game that must be updated asks for it, then for another try, and starts as soon as the server lets it") {
    FakeWeb web;
    WithSettings settings([](GameSettings& settings) { settings.gameServer = "https://game"; });
    ServerSays(web, {.userId = "100001", .updatePopup = InitUpdatePopupDto{.blockApp = true}});
    ServerSays(web, {.userId = "100001"});
    web.On("POST https://game/save", {.body = WriteJsonText(SaveResp{.time = ServerTime::GetTimeUnixMillis()}, JsonProfile::mapper)});
    FreshGame fresh;
    fresh.Run(1);
    auto* update = World::FindFirst<AppUpdatePopup>();
    REQUIRE(update);
    CHECK_FALSE(update->closeBtn->object->IsActive());
    update->blackVeil->Press();
    fresh.Run(1);
    REQUIRE(World::FindFirst<AppUpdatePopup>());
    update->updateBtn->Press();                         // no store here: it closes after all
    fresh.Run(1);
    CHECK(fresh.TakeErrors().size() == 1);
    REQUIRE(World::FindFirst<MessagePopup>());
    World::FindFirst<MessagePopup>()->button->Press();
    fresh.Run(1);
    CHECK(World::FindFirst<AppStartGDPRScreen>());
    CHECK(fresh.game->playerProxy.Get().userId == "100001");
}

TEST_CASE("A scene that doesn't arrive is asked for again, over the closed curtain") {
    FreshGame fresh;
    fresh.Run(1);
    bool isLost = true;
    Content::SetScript([&](const std::string& address) { return Content::Answer{.fails = isLost && address == "Match3Scene"}; });
    fresh.game->PlayLevel(StartLevel(fresh.game->GetLevelStructure(1), 0, Match3GameReason::Common, {}, {}, {}, TownInfos::firstBuildingId));
    fresh.Run(3);
    CHECK(fresh.TakeErrors().size() == 2);              // the move is none of the table's; the scene is missing
    auto* message = World::FindFirst<MessagePopup>();
    REQUIRE(message);
    CHECK(message->object->Need<Canvas>().sortingOrder > UiManager::GetUI<CurtainUI>()->GetCanvas().sortingOrder);
    isLost = false;
    message->button->Press();
    fresh.Run(4);
    CHECK(fresh.game->fsm.Get<Match3State>());
}

TEST_CASE("The server's picture is fetched from a safe address, and only a picture is shown") {
    GameWorld world;
    FakeWeb web;
    const std::string picture = EncodePng(Pixels(40, 20));
    web.On("GET https://game/pier.png", {.body = picture});
    web.On("GET http://localhost:80/pier.png", {.body = picture});
    web.On("GET https://game/page", {.body = "<html>"});
    web.On("GET https://game/lost", FakeWeb::Lost());
    struct {
        std::string url;
        bool isShown;
    } const cases[] = {{"https://game/pier.png", true}, {"http://localhost:80/pier.png", true}, {"https://game/page", false}, {"https://game/lost", false},
                       {"http://game/pier.png", false}, {"http://localhost.game/pier.png", false}, {"http://localhost:80@game/pier.png", false}, {"file:///etc/passwd", false}, {"", false}};
    for (auto& [url, isShown] : cases) {
        CAPTURE(url);
        auto& popup = Templates::Create<AppUpdatePopup>();
        const SpriteRef own = popup.image->sprite;
        popup.Init({.imageUrl = url});
        popup.StartTask();
        world.Run(0.5f);
        CHECK(popup.image->object->IsActive());
        CHECK((popup.image->sprite == own) != isShown);
        CHECK(world.TakeWarnings().size() == (isShown ? 0u : 1u));
        popup.HideAndClose();
        world.Run(0.5f);
    }
    CHECK(web.requests[0].maxBytes == 2'000'000);
}

TEST_CASE("All gifts for an update are granted, once") {
    FreshGame fresh;
    fresh.Run(1);
    AppUpdateRewardPopup::SetAfterUpdate({.rewards = {{.simple = SimpleRewardDto{"coin", 300}}, {.simple = SimpleRewardDto{"bomb", 2}}}});
    auto& popup = Templates::Create<AppUpdateRewardPopup>().Init(fresh.game->app);
    CHECK(fresh.TakeErrors().size() == 1);              // only one can be shown
    popup.StartTask();
    fresh.Run(0.5f);
    popup.claimRewardBtn->Press();
    popup.claimRewardBtn->Press();
    fresh.Run(0.5f);
    CHECK(fresh.game->playerProxy.Get().items.GetCoins() == 300);
    CHECK(fresh.game->playerProxy.Get().items.GetAmount(ItemId::bomb) == 2);
    CHECK_FALSE(AppUpdateRewardPopup::NeedToShowRewardWindow());
}

TEST_CASE("Stars are asked for at level 15, and again 15 levels after a no") {
    struct {
        int progress, prevLevel;
        bool rated;
        bool asks;
    } const cases[] = {{14, 0, false, false}, {15, 0, false, true}, {34, 20, false, false}, {35, 20, false, true}, {90, 20, true, false}};
    for (auto& [progress, prevLevel, rated, asks] : cases) {
        CAPTURE(progress);
        Player player(PlatformImpl::DefaultInit(), "u1");
        std::vector<PlayerZqLevel> levels(static_cast<size_t>(progress));
        for (auto& level : levels) level.complete = true;
        player.levels.AdmSetAll(levels);
        player.rateUs.prevLevel = prevLevel, player.rateUs.rated = rated;
        CHECK(AppRateUsPopup::IsCanShow(player) == asks);
    }
}

TEST_CASE("Developers choose where content comes from, and the next start remembers it") {
    GameWorld world;
    using Mode = RemoteContentManager::Mode;
    const std::string folder = Files::DataFolder(), file = folder + "/content-source";
    RemoteContentManager content(folder);
    CHECK(content.GetMode() == Mode::prod);
    content.AdmSetMode(Mode::dev);
    CHECK(content.GetMode() == Mode::dev);
    CHECK(RemoteContentManager(folder).GetMode() == Mode::dev);
    FileUtils::WriteAllText(file, "dev\n");
    CHECK(RemoteContentManager(folder).GetMode() == Mode::prod);
    content.AdmSetMode(Mode::prod);
    CHECK_FALSE(Files::Read(file));
}
