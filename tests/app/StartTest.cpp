#include "app/BeginInRoom.h"
#include "app/ShellPopups.h"
#include "app/StartScreens.h"
#include "app/States.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Adm.h"
#include "engine/files/Preferences.h"
#include "engine/scene/CoverParent.h"
#include "foundation/FileUtils.h"
#include "leveleditor/LevelPanels.h"
#include "player/state/Constants.h"
#include "rooms/RoomDecorScene.h"
#include "shop/LivesPopups.h"
#include "tests/app/FreshGame.h"
#include "tests/helpers/ContentFolder.h"
#include "tests/helpers/FakeWeb.h"
#include "tests/helpers/ScriptedPlayer.h"
#include "tests/helpers/WithSettings.h"
#include "ui/adm/AdmServices.h"
#include "ui/screens/CurtainUI.h"
#include "ui/services/People.h"
#include "ui/services/Sdks.h"
#include "ui/sound/Sounds.h"

namespace {

void ServerSays(FakeWeb& web, InitResp answer) {
    web.On("POST https://game/init", [answer](const WebRequest&) mutable {
        answer.time = ServerTime::GetTimeUnixMillis();
        return WebReply{WebResult::success, 200, "", WriteJsonText(answer, JsonProfile::withNulls)};
    });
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

TEST_CASE("The log begins with the version and the build") {
    ContentFolder content("BuildInfo.txt", R"({"branchName":"main","buildNum":"12"})");
    FreshGame fresh;
    CHECK(fresh.lines.at(0) == EndingWith("Version " + GameSettings::Get().version.ToString() + ", build main:12"));
}

TEST_CASE("A crash report contains the seed of the level being played") {
    struct CrashReports : CrashReportsSdk {
        std::string level;
        void SetLevel(const std::string& newLevel) override { level = newLevel; }
    };
    FreshGame fresh;
    auto reports = std::make_shared<CrashReports>();
    fresh.game->app.Register<CrashReportsSdk>(reports);
    fresh.ToMap(7);
    fresh.game->PlayLevel(StartLevel(fresh.game->levels.GetLevelStructure(8)));
    ScriptedPlayer(*fresh.game).WaitForLevel();
    const auto level = std::ranges::find(EngineLog::Last(), "Level", &LogLine::tag);
    REQUIRE(level != EngineLog::Last().end());
    CHECK(level->text == fmt::format("8, version 1, seed {}, event 0", GameCore::Instance().Random.GetSeed()));
    CHECK(reports->level == level->text); // reported separately, because the log keeps only its last 50 lines
    fresh.game->GoToTown(nullptr);
    fresh.Run(5);
    CHECK(reports->level == "");
}

TEST_CASE("A save that can't be read is renamed; the player gets a message, and the game begins from scratch") {
    GameWorld world;
    FileUtils::WriteAllText(Files::DataFolder() + "/PlayerProgress", "rubbish");
    {
        Game game;
        game.Start();
        world.Run(1);
        CHECK(world.TakeErrors().size() == 2); // where the save is kept, and that the game can't continue with it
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

TEST_CASE("A player whose progress is on the game server isn't told that the save here can't be read") {
    FakeWeb web;
    WithSettings settings([](GameSettings& settings) { settings.gameServer = "https://game"; });
    ServerSays(web, {.userId = "100001", .progress = R"({"items":[{"id":"coin","count":27}],"lives":{}})"});
    web.On("POST https://game/save", FakeWeb::Lost());
    GameWorld world;
    FileUtils::WriteAllText(Files::DataFolder() + "/PlayerProgress", "rubbish");
    Game game;
    game.Start();
    world.Run(1);
    CHECK(world.TakeErrors().size() == 2); // the same as without a server
    CHECK(game.playerProxy.Get().items.GetCoins() == 27);
    CHECK_FALSE(World::FindFirst<MessagePopup>());
    Content::Forget();
    World::Clear();
}

TEST_CASE("A save that can neither be read nor renamed isn't overwritten: the player can only try again") {
    GameWorld world;
    const std::string save = Files::DataFolder() + "/PlayerProgress", aside = save + ".unreadable";
    FileUtils::WriteAllText(save, "rubbish");
    std::filesystem::create_symlink(aside, aside); // nothing can be moved to this place
    Game game;
    game.Start();
    for (int tries = 0; tries < 2; ++tries) {
        world.Run(1);
        CHECK(world.TakeErrors().size() == 1);
        auto* question = World::FindFirst<MessagePopup>();
        REQUIRE(question);
        CHECK(Files::Read(save) == "rubbish");
        if (tries == 1) std::filesystem::remove(aside);
        question->button->Press();
    }
    world.Run(1);
    CHECK(world.TakeErrors().size() == 2); // where the save is kept, and that the game can't continue with it
    CHECK(Files::Read(aside) == "rubbish");
    CHECK(World::FindFirst<AppStartGDPRScreen>());
    Content::Forget();
    World::Clear();
}

TEST_CASE("If the progress can't be saved, a message says why") {
    FreshGame fresh;
    fresh.ToMap(2);
    const std::string unfinished = Files::DataFolder() + "/PlayerProgress.tmp"; // every save is written there first
    std::filesystem::create_directory(unfinished);
    fresh.game->changes.Save();
    fresh.Run(1);
    CHECK(fresh.TakeErrors().size() == 1);
    const auto* notice = World::FindFirst<MessagePopup>();
    REQUIRE(notice);
    CHECK(notice->text->Text() == NLS::GetText("saveNotice.noAccess"));
    std::filesystem::remove(unfinished);
}

TEST_CASE("If its first screens are missing, the game exits with an error message instead of loading forever") {
    for (std::string missing : {"AppStartGDPR", "AppStartScreen"}) {
        CAPTURE(missing);
        ContentFolder content("templates/" + missing + ".json", R"({"Nonsense": {}})");
        FreshGame fresh;
        fresh.Run(1);
        if (auto* consent = World::FindFirst<AppStartGDPRScreen>()) consent->acceptBtn->Press();
        fresh.Run(0.6f);
        CHECK(fresh.game->startError);
        CHECK(fresh.TakeErrors().size() == 1);
    }
}

TEST_CASE("The town opens even if the black screen before it is missing") {
    ContentFolder content("templates/Prefabs/UI/PREF_UI_BlackScreen.json", R"({"Nonsense": {}})");
    FreshGame fresh;
    fresh.ToMap(2);
    CHECK(fresh.game->fsm.Get<TownState>());
    CHECK_FALSE(World::FindFirst<AppStartScreen>());
    CHECK(fresh.TakeErrors().size() == 1);
}

TEST_CASE("A player who starts a level while the town is still fading in never sees the town") {
    FreshGame fresh;
    AppStartScreen& start = fresh.ToStartScreen();
    fresh.game->commands.ExecuteOrFail(AdmSetCampaignProgressCommand{2});
    fresh.game->townScenes.LoadSceneIfNotLoaded();
    fresh.Run(1);
    start.playBtn->Press();
    fresh.Run(0.2f);
    REQUIRE(UiManager::GetUI<BlackScreen>());
    fresh.game->PlayLevel(
        StartLevel(fresh.game->levels.GetLevelStructure(3), 0, Match3GameReason::Common, {}, {}, {}, TownInfos::firstBuildingId));
    for (int i = 0; i < 100; ++i) {
        fresh.Frame(0.05f);
        REQUIRE_FALSE(World::FindFirst<TownMain>());
    }
    CHECK(fresh.game->fsm.Get<Match3State>());
    CHECK_FALSE(UiManager::GetUI<BlackScreen>());
}

TEST_CASE("The loading screen changes to the player's language") {
    FreshGame fresh;
    const Lang before = NLS::CurrentLang();
    auto* loading = World::FindFirst<AppLoadingScreen>();
    for (Lang lang : {Lang::ru, Lang::de}) {
        NLS::SetLang(lang);
        CHECK(loading->logoRu->IsActive() == (lang == Lang::ru));
        CHECK(loading->logoEn->IsActive() == (lang != Lang::ru));
    }
    NLS::SetLang(before);
}

TEST_CASE("The loading screen's title and text don't stick out behind a message, and return when it is closed") {
    GameWorld world;
    const PlatformImpl platform = PlatformImpl::DefaultInit();
    AppLoadingScreen::GetOrCreateAndShow(platform, AppLoadingScreen::Style::AppLoading);
    const auto& loading = *World::FindFirst<AppLoadingScreen>();
    auto& message = MessagePopup::ShowNow("connection.error.title", "connection.error.text", "connection.error.retry_btn");
    for (const bool isOpen : {true, false}) {
        if (!isOpen) message.button->Press();
        world.Run(0.6f);
        for (auto* part : {loading.logoEn->transform, loading.loadingTxt->transform}) CHECK(CanvasGroup::At(part).alpha == !isOpen);
    }
}

TEST_CASE("The loading screen covers the whole window, also on a phone held sideways") {
    FreshGame fresh;
    for (Vec2 window : {Vec2{1920, 1080}, {844, 340}, {1080, 1920}}) {
        CAPTURE(window.x);
        Screen::SetDeviceSize(window);
        fresh.Frame();
        const Rect screen{1, 1, Screen::Size().x - 2, Screen::Size().y - 2}; // the whole window, apart from rounding
        const auto& picture = World::FindFirst<CoverParent>()->GetRectTransform();
        CHECK(picture.WorldRect().Intersection(screen) == screen);
    }
}

TEST_CASE("On an upright phone, the start screen's Play button is wide, and its title covers the loading screen's, below the notch") {
    FreshGame fresh;
    Screen::SetDeviceSize({1170, 2532});
    Screen::SetInsets({.top = 141});
    fresh.Run(1);
    World::FindFirst<AppStartGDPRScreen>()->acceptBtn->Press();
    fresh.Run(1);
    const auto& start = *World::FindFirst<AppStartScreen>();
    const Rect button = start.playBtn->GetRectTransform().WorldRect();
    CHECK(button.width > 0.45f * Screen::Size().x);
    CHECK(button.Right() < Screen::Size().x);
    const Rect title = start.logoEn->GetRectTransform().WorldRect();
    CHECK(title.Center().y + 0.4f * title.height < Screen::SafeArea().Top()); // its picture has a margin
    CHECK(title == World::FindFirst<AppLoadingScreen>()->logoEn->GetRectTransform().WorldRect());
}

TEST_CASE("On an upright phone, \"Loading…\" above the train is below the notch") {
    GameWorld world;
    Screen::SetDeviceSize({1170, 2532});
    Screen::SetInsets({.top = 141});
    const PlatformImpl platform = PlatformImpl::DefaultInit();
    AppLoadingScreen::GetOrCreateAndShow(platform, AppLoadingScreen::Style::TrainLoading);
    const auto& text = *World::FindFirst<AppLoadingScreen>()->loadingTxt;
    CHECK(text.GetRectTransform().WorldRect().Top() < Screen::SafeArea().Top());
}

TEST_CASE("The message about an update is in the player's own language, not in the machine's") {
    const std::string german = R"({"userId":"100001","language":"de","items":[],"lives":{}})";
    struct {
        std::string save, previous;
        std::optional<std::string> there;
        bool isRuSocial = false;
    } cases[] = {{german, "", {}}, {"rubbish", german, {}}, {"", "", german}, {german, "", {}, true}};
    for (const auto& row : cases) {
        CAPTURE(row.save);
        FakeWeb web;
        WithSettings settings([](GameSettings& settings) { settings.gameServer = "https://game"; });
        const JsonValue texts = JsonValue::Object({{"en", "Come aboard"}, {"de", "Komm an Bord"}});
        const InitUpdatePopupDto update{.localizedText = texts, .blockApp = !row.there};
        ServerSays(web, {.userId = "100001", .progress = row.there, .updatePopup = update});
        NLS::SetLang(Lang::en);
        GameWorld world;
        if (!row.save.empty()) FileUtils::WriteAllText(Files::DataFolder() + "/PlayerProgress", row.save);
        if (!row.previous.empty()) FileUtils::WriteAllText(Files::DataFolder() + "/PlayerProgress.previous", row.previous);
        Game game;
        game.platform.isRuSocial = row.isRuSocial;
        game.Start();
        world.Run(1);
        CHECK(world.TakeErrors().size() == (row.previous.empty() ? 0 : 1)); // the error says that the damaged save was renamed
        REQUIRE(World::FindFirst<AppUpdatePopup>());
        CHECK(World::FindFirst<AppUpdatePopup>()->text->Text() == "Komm an Bord");
        Content::Forget();
        World::Clear();
    }
}

TEST_CASE("The start screen's buttons work before \"play\" has fully appeared, and only the first tap counts") {
    for (auto [first, second, levelsWon] : {std::tuple(&AppStartScreen::playBtn, &AppStartScreen::skipTutorialBtn, 0),
                                            {&AppStartScreen::skipTutorialBtn, &AppStartScreen::playBtn, 2}}) {
        FreshGame fresh;
        fresh.Run(1);
        fresh.game->adm.Grant(DeveloperToolsDto{true, fresh.game->playerProxy.Get().userId, "2100-01-01T00:00:00Z"});
        World::FindFirst<AppStartGDPRScreen>()->acceptBtn->Press();
        while (!World::FindFirst<AppStartScreen>()) fresh.Frame(0.016f);
        fresh.Frame(0.016f);
        auto& screen = *World::FindFirst<AppStartScreen>();
        (screen.*first)->Press();
        (screen.*second)->Press();
        fresh.Run(1);
        CHECK_FALSE(fresh.game->fsm.Get<StartScreenState>());
        CHECK(fresh.game->playerProxy.Get().CampaignProgress() == levelsWon);
    }
}

TEST_CASE("The first screen waits for the advertising id, but for three seconds at most, and appears once") {
    struct SlowStats : StatsModule {
        bool RequestAdvertisingId(AdvertisingAnswer newAnswer) override {
            answer = std::move(newAnswer);
            return true;
        }
        AdvertisingAnswer answer;
    };
    for (auto [answersAfter, comesAfter] : {std::pair(0.5, 0.6), {4.0, 3.0}}) {
        CAPTURE(answersAfter);
        SlowStats stats;
        FreshGame fresh(&stats);
        while (!stats.answer) fresh.Frame();
        const double asked = Clock::Time();
        std::optional<double> came;
        while (Clock::Time() < asked + 5) {
            if (stats.answer && Clock::Time() >= asked + answersAfter) std::exchange(stats.answer, {})("some-id", true, "");
            fresh.Frame();
            if (!came && World::FindFirst<AppStartGDPRScreen>()) came = Clock::Time() - asked;
        }
        REQUIRE(came);
        CHECK(std::abs(*came - comesAfter) < 0.1);
        CHECK(World::FindAll<AppStartGDPRScreen>().size() == 1);
    }
}

TEST_CASE("In Russian social networks the loading screen is in Russian, and the game starts without a play button") {
    GameWorld world;
    NLS::SetLang(Lang::en);
    FileUtils::WriteAllText(Files::DataFolder() + "/PlayerProgress", R"({"language":"de","items":[],"lives":{}})");
    Game game;
    game.platform.isRuSocial = true;
    game.platform.isWithPlayButton = false;
    game.Start();
    CHECK(World::FindFirst<AppLoadingScreen>()->loadingTxt->Text() == "Загрузка…");
    world.Run(1);
    CHECK(NLS::CurrentLang() == Lang::de); // the player's own choice
    World::FindFirst<AppStartGDPRScreen>()->acceptBtn->Press();
    world.Run(2);
    CHECK(UiManager::GetUI<CurtainUI>());
    Content::Forget();
    World::Clear();
}

TEST_CASE("The start screen offers to connect to Facebook until the player starts playing") {
    struct : FacebookModule {
        void Init(std::function<void()> newOnComplete) override { onComplete = std::move(newOnComplete); }
        void Connect(std::function<void()> newOnResult) override { onResult = std::move(newOnResult); }
        bool IsLoggedIn() const override { return isLoggedIn; }
        void OnLoggedIn() override { isKnown = true; }
        std::function<void()> onComplete, onResult;
        bool isLoggedIn = false, isKnown = false;
    } facebook;
    for (bool playsFirst : {true, false}) {
        CAPTURE(playsFirst);
        FreshGame fresh;
        fresh.Run(0.1f);
        App& app = fresh.game->app;
        app.Register<FacebookModule>(facebook);
        auto& start = Templates::Create<AppStartScreen>();
        int played = 0;
        start.InitAndShow(
            app, {.onPlayClicked = [&] { ++played; }, .onPlayButtonShown = [] {}, .onLevelEditorClicked = {}, .onSkipTutorialClicked = {}});
        fresh.Run(0.5f);
        for (int taps = 0; playsFirst && taps < 2; ++taps) start.playBtn->Press();
        CHECK(played == playsFirst);
        facebook.onComplete();
        CHECK(start.facebookBtn->object->IsActive() == !playsFirst);
        start.facebookBtn->Press();
        start.CloseRaw();
        fresh.Run(0.1f);
        if (playsFirst) continue;
        facebook.isLoggedIn = true; // the network was slow, and the player is already playing
        facebook.onResult();
        CHECK(facebook.isKnown);
    }
}

TEST_CASE("A room opened directly begins after the start screen, and leaving it leads to the town, once") {
    ContentFolder content("scenes/Room.json", R"({"children": [
        {"RoomDecorScene": {"roomDecorId": 1, "finalRewards": "coin: 5"}, "children": [{"name": "camera", "Camera": {}}, {"name": "decorStepList", "DecorStepList": {"steps": ["big-carpet"]}, "children": [
            {"name": "big-carpet", "DecorStep": {"cost": 1, "actionIcon": "coin"}, "children": [{"name": "actionPos"}, {"name": "popupArrowPos"}]}]}]}]})");
    FreshGame fresh;
    Game& game = *fresh.game;
    game.ownStart = [&game] { game.fsm.Go<RoomDecorGameState>(game); };
    fresh.ToStartScreen().playBtn->Press();
    fresh.Run(0.1f);
    REQUIRE(game.fsm.Get<RoomDecorGameState>());
    CHECK_FALSE(World::FindFirst<AppStartScreen>());

    for (int taps = 0; taps < 2; ++taps) game.LeaveRoom({});
    fresh.Run(3);
    REQUIRE(game.fsm.Get<TownState>());

    game.fsm.Go<ToRoomDecorState>(game, "Room");
    fresh.Run(3);
    CHECK(game.fsm.Get<RoomDecorGameState>());
    CHECK_THROWS(game.fsm.Go<ToTownLoaderState>(game, TownOpenConfig{.townId = 7}));
    CHECK(game.fsm.Get<RoomDecorGameState>());
    CHECK_FALSE(UiManager::GetUI<CurtainUI>());
}

TEST_CASE("A developer can start in any room, even as a new player, and leaves it for the town") {
    FreshGame fresh;
    Game& game = *fresh.game;
    CHECK_THROWS_WITH(BeginInRoom(game, 4), "There is no room 4");
    BeginInRoom(game, 2);
    fresh.ToStartScreen().playBtn->Press();
    fresh.Run(4);
    REQUIRE(game.fsm.Get<RoomDecorGameState>());
    CHECK(World::FindFirst<RoomDecorScene>()->roomDecorId == 2);
    CHECK_FALSE(World::FindFirst<AppStartScreen>());
    game.LeaveRoom({});
    fresh.Run(4);
    CHECK(game.fsm.Get<TownState>());
}

TEST_CASE("The level editor opens from a developer's start screen, and immediately in a build that contains only the editor") {
    ContentFolder content("scenes/LevelEditorScene.json", "{}");
    for (bool isOnlyEditor : {false, true}) {
        CAPTURE(isOnlyEditor);
        FreshGame fresh;
        fresh.game->platform.isDev = true;
        fresh.game->platform.isZqEditorOnly = isOnlyEditor;
        if (isOnlyEditor) fresh.Run(1);
        else fresh.ToStartScreen().levelEditorBtn->Press();
        fresh.game->OpenLevelEditor(); // a second tap
        fresh.Run(0.5f);
        CHECK(fresh.game->fsm.Get<LevelEditorState>());
        CHECK_FALSE(World::FindFirst<AppStartScreen>());
        CHECK_FALSE(World::FindFirst<AppLoadingScreen>());
    }
}

TEST_CASE("Developers go from the map to the level editor and on to a test play, however often they tap") {
    FreshGame fresh;
    fresh.ToMap(2);
    fresh.game->OpenLevelEditor();
    fresh.Run(0.5f);
    REQUIRE(fresh.game->fsm.Get<LevelEditorState>());
    const StartLevel test(fresh.game->levels.GetLevelStructure(1), 0, Match3GameReason::LevelEditor);
    for (int taps = 0; taps < 2; ++taps) fresh.game->PlayLevel(test);
    fresh.Run(0.5f);
    REQUIRE(fresh.game->fsm.Get<Match3State>());

    // Returns to the editor while the settings are open and Escape is pressed.
    UiManager::GetUI<Match3MainUI>()->settingsPanel->toggle->Press();
    fresh.Run(0.5f);
    fresh.game->OpenLevelEditor();
    Pointer::Press("Escape");
    fresh.Run(0.5f);
    CHECK(fresh.game->fsm.Get<LevelEditorState>());

    // If the game can't show a level, it returns to the editor immediately, with a message that says why.
    const ContentFolder broken("templates/Prefabs/Match3Elements/PREF_CellBg.json", "{");
    fresh.game->PlayLevel(test);
    fresh.Run(0.5f);
    CHECK(fresh.TakeErrors().size() == 1);
    CHECK(fresh.game->fsm.Get<LevelEditorState>());
    REQUIRE(World::FindFirst<MessagePanel>());
    CHECK(World::FindFirst<MessagePanel>()->Said() == Containing("PREF_CellBg.json"));

    // The editor has no music, the town does.
    CHECK_FALSE(Sounds::Instance().mainThemePlayer->audioSourceLoop->IsPlaying());
    fresh.game->GoToTown(nullptr);
    fresh.Run(3);
    REQUIRE(fresh.game->fsm.Get<TownState>());
    CHECK(Sounds::Instance().mainThemePlayer->audioSourceLoop->IsPlaying());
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
    CHECK_FALSE(World::FindFirst<AppStartScreen>());
}

TEST_CASE("If the server demands an update, the game asks for it, then offers to try again, and starts once the server allows it") {
    FakeWeb web;
    WithSettings settings([](GameSettings& settings) {
        settings.gameServer = "https://game";
        settings.storePageUrl = "market://cloverbay";
    });
    const JsonValue texts = JsonValue::Object({{"en", "Come aboard"}, {"de", JsonValue()}, {"lv", 5}}); // only partly translated
    ServerSays(web, {.userId = "100001", .updatePopup = InitUpdatePopupDto{.localizedText = texts, .blockApp = true}});
    ServerSays(web, {.userId = "100001"});
    web.On("POST https://game/save", {.body = WriteJsonText(SaveResp{.time = ServerTime::GetTimeUnixMillis()}, JsonProfile::withNulls)});
    NLS::SetLang(Lang::de);
    FreshGame fresh;
    fresh.Run(1);
    auto* update = World::FindFirst<AppUpdatePopup>();
    REQUIRE(update);
    CHECK(update->text->Text() == "Come aboard");
    CHECK_FALSE(update->closeBtn->object->IsActive());
    update->blackVeil->Press();
    fresh.Run(1);
    REQUIRE(World::FindFirst<AppUpdatePopup>());
    update->updateBtn->Press(); // fails, because only phones can open that store; the popup closes
    fresh.Run(1);
    CHECK(fresh.TakeErrors().size() == 2);
    REQUIRE(World::FindFirst<MessagePopup>());
    World::FindFirst<MessagePopup>()->button->Press();
    fresh.Run(1);
    CHECK(World::FindFirst<AppStartGDPRScreen>());
    CHECK(fresh.game->playerProxy.Get().userId == "100001");
}

TEST_CASE("If the game server has other progress, the player chooses which to play, and the other is kept in a file") {
    auto state = [](const std::string& id, int levels, int coins) {
        PlayerDto dto{.userId = id, .language = "en", .items = {{.id = "coin", .count = coins}}, .levels = std::vector<ZqLevelDto>()};
        for (int i = 1; i <= levels; ++i) dto.levels->push_back({.id = i, .complete = true});
        return dto;
    };
    struct {
        size_t button;
        int coins;
        const char* kept;
        int keptCoins;
    } cases[] = {{0, 3209, "server", 27}, {1, 27, "replaced", 3209}};
    for (auto& [button, coins, kept, keptCoins] : cases) {
        FakeWeb web;
        WithSettings settings([](GameSettings& settings) { settings.gameServer = "https://game"; });
        ServerSays(web, {.userId = "100001", .progress = JsonHelper::SerializeToString(state("100001", 2, 27))});
        web.On("POST https://game/save", FakeWeb::Lost());
        GameWorld world;
        PlayerDto here = state("mob-1", 41, 3209);
        here.levels->back().complete = false; // won, but offered again after the campaign's last level
        here.buildings = {{.id = 0, .stateId = 2, .levelId = 41, .sagaLoop = 1}, {.id = 1, .stateId = 1}};
        here.patchInfo = PlayerPatchInfoDto{{}, 1}; // has changes that were never sent to the server
        const std::string save = Files::DataFolder() + "/PlayerProgress";
        FileUtils::WriteAllText(save, JsonHelper::SerializeToString(here));
        Game game;
        game.Start();
        world.Run(1);
        auto* question = World::FindFirst<WhichProgressPopup>();
        REQUIRE(question);
        CHECK(question->levels[0]->Text() == "Level 42");
        CHECK(question->coins[1]->Text() == "27");
        world.Tap({960, 5}); // the player taps the loading screen again and again
        world.Tap(*question->playBtns[1 - button]);
        question->playBtns[button]->Press();
        world.Run(3);
        CHECK(game.playerProxy.Get().items.GetCoins() == coins);
        CHECK(DeserializeToDto(PlayerSave::ReadText(save)).items[0].count == coins);
        CHECK(DeserializeToDto(PlayerSave::ReadText(save + "." + kept)).items[0].count == keptCoins);
        World::Clear();
    }
}

TEST_CASE("A scene that fails to load can be requested again, in a message over the closed curtain") {
    FreshGame fresh;
    fresh.Run(1);
    bool isLost = true;
    Content::SetScript([&](const std::string& address) { return Content::Answer{.fails = isLost && address == "Match3Scene"}; });
    fresh.game->PlayLevel(
        StartLevel(fresh.game->levels.GetLevelStructure(1), 0, Match3GameReason::Common, {}, {}, {}, TownInfos::firstBuildingId));
    fresh.Run(3);
    CHECK(fresh.TakeErrors().size() == 2); // the state machine's table has no such transition, and the scene is missing
    auto* message = World::FindFirst<MessagePopup>();
    REQUIRE(message);
    CHECK(message->object->Need<Canvas>().sortingOrder > UiManager::GetUI<CurtainUI>()->GetCanvas().sortingOrder);
    isLost = false;
    message->button->Press();
    fresh.Run(4);
    CHECK(fresh.game->fsm.Get<Match3State>());
}

TEST_CASE("The curtain opens after five seconds even if the frames never become smooth") {
    FreshGame fresh;
    fresh.ToMap(3);
    fresh.game->PlayLevel(StartLevel(fresh.game->levels.GetLevelStructure(4)));
    while (!GameCore::IsMatch3() && Clock::Time() < 20) fresh.Frame();
    const double ready = Clock::RealTime();
    while (!fresh.game->fsm.Get<Match3State>() && Clock::RealTime() < ready + 20) fresh.Frame(0.12f);
    const double opening = Constants::LoadWithCurtanFadeOutDuration / Clock::longestFrame * 0.12f;
    CHECK(std::abs(Clock::RealTime() - ready - opening - 5) < 0.5);
}

TEST_CASE("A picture from the server is loaded only from a safe address, and shown only if it is a picture") {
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
    } const cases[] = {{"https://game/pier.png", true},
                       {"http://localhost:80/pier.png", true},
                       {"https://game/page", false},
                       {"https://game/lost", false},
                       {"http://game/pier.png", false},
                       {"http://localhost.game/pier.png", false},
                       {"http://localhost:80@game/pier.png", false},
                       {"file:///etc/passwd", false},
                       {"", false}};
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

TEST_CASE("Developers choose where content is loaded from, and the next start remembers it") {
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

TEST_CASE("Every loading screen lists what developers have switched on") {
    FreshGame fresh;
    fresh.ToMap(14);
    fresh.game->app.Get<AdmLiveEvents>().AdmSetBundleEventMetaMode(BundleEventMetaMode::dev);
    fresh.game->remoteContent.AdmSetMode(RemoteContentManager::Mode::dev);
    for (bool isByTrain : {false, true}) {
        CAPTURE(isByTrain);
        isByTrain ? fresh.game->GoToTownByTrain() : fresh.game->ShowLoadingScreen();
        auto* screen = World::FindFirst<AppLoadingScreen>();
        REQUIRE(screen);
        CHECK(screen->debugTxt->Text() == "\nWARN: Using events-dev.json\nWARN: Using development content");
        AppLoadingScreen::Close();
        fresh.Run(0.1f);
    }
}

TEST_CASE("Travelling to the other town from within a level happens behind the curtain") {
    FreshGame fresh;
    Game& game = *fresh.game;
    fresh.ToMap(14);
    game.PlayLevel(StartLevel(game.levels.GetLevelStructure(15)));
    fresh.Run(10);
    REQUIRE(game.fsm.Get<Match3State>());
    game.GoToTownByTrain();
    fresh.Run(0.1f);
    CHECK(UiManager::GetUI<CurtainUI>());
    CHECK_FALSE(World::FindFirst<AppLoadingScreen>());
}

TEST_CASE("If unlimited lives run out while a level loads, the level doesn't begin, and the town offers lives") {
    FreshGame fresh;
    Game& game = *fresh.game;
    fresh.ToMap([&] {
        game.commands.ExecuteOrFail(AdmSetCampaignProgressCommand{12});
        game.commands.ExecuteOrFail(AdmUpdateStateCommand{[&](Player& all) { all.dailyGift.openedTime = game.context.clock.DeviceNow(); }});
        game.commands.ExecuteOrFail(AdmSetLivesCommand{-5});
    });
    game.commands.ExecuteOrFail(AdmSetLivesCommand{0, 1});
    game.PlayLevel(StartLevel(game.levels.GetLevelStructure(13)));
    fresh.Run(10);
    CHECK_FALSE(game.fsm.Get<Match3State>());
    CHECK(World::FindFirst<NoLivesPopup>());
}

TEST_CASE("A level that began with unlimited lives gives no life back if they end before it is won") {
    FreshGame fresh;
    Game& game = *fresh.game;
    fresh.ToMap(12);
    game.commands.ExecuteOrFail(AdmSetLivesCommand{0, 600});
    ScriptedPlayer hand(game);
    hand.OpenNextLevel();
    hand.WaitForLevel();
    Device::SetUtcTicks(Device::UtcTicks() + 600 * Device::ticksPerSecond);
    GameCore::Instance().GameFinishedPlayerWin();
    hand.Wait<WinScreen>();
    CHECK(game.context.Lives().GetCurrentLives() == 5);
}

TEST_CASE("A booster whose free time ends while a level loads still works: it uses up one that the player has, if any") {
    for (int had : {0, 2}) {
        CAPTURE(had);
        FreshGame fresh;
        Game& game = *fresh.game;
        fresh.ToMap(12);
        game.commands.ExecuteOrFail(AdmSetItemsCommand{ItemId::bomb, had, false});
        game.commands.ExecuteOrFail(AdmSetInfiniteItem{ItemId::bomb, true, 1});
        SelectedBoosters chosen;
        chosen.SelectBooster(BoosterId::BOMB);
        game.PlayLevel(StartLevel(game.levels.GetLevelStructure(13), 0, Match3GameReason::Common, chosen));
        fresh.Run(10);
        CHECK(game.fsm.Get<Match3State>());
        CHECK(game.context.Lives().GetCurrentLives() == 4);
        CHECK(game.playerProxy.Get().items.GetAmount(ItemId::bomb) == std::max(had - 1, 0));
    }
}
