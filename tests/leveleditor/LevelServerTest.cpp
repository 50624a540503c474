#include <filesystem>
#include "engine/Device.h"
#include "engine/draw/Texture.h"
#include "engine/files/AtomicWrite.h"
#include "engine/ui/Dropdown.h"
#include "leveleditor/LevelServerCtl.h"
#include "leveleditor/ServerPanels.h"
#include "match3/board/GameCore.h"
#include "match3/levelfiles/LevelText.h"
#include "tests/helpers/FakeWeb.h"
#include "tests/helpers/FreshDataFolder.h"
#include "tests/helpers/InTimeZone.h"
#include "tests/helpers/WithSettings.h"
#include "tests/level/ScreensWorld.h"
#include "ui/adm/AdmServices.h"

Feature LevelEditorFeature();

// A designer's program with a level server that exists only in the test.
struct ServerWorld : FreshDataFolder, ScreensWorld {
    void LogIn(LevelServerService& service) {
        web.On("POST https://levels/auth", {.body = R"({"token":"t1","staff":{"id":7,"login":"ann"}})"});
        CHECK(Outcome(service.Authorize("ann", "secret")) == "done");
    }
    template<class T> std::string Outcome(Task<T> task) {
        std::string outcome = "never";
        Owner owner;
        owner.Start([](Task<T> task, std::string& outcome) -> Task<> {
            try {
                co_await std::move(task);
                outcome = "done";
            } catch (const std::exception& error) {
                outcome = error.what();
            }
        }(std::move(task), outcome));
        Run(0.5f);
        return outcome;
    }
    std::string Exchanges() {
        std::string all;
        for (auto& request : std::exchange(web.requests, {})) all += request.url.substr(14) + " ";
        return all;
    }
    const WithSettings server{[](GameSettings& settings) { settings.levelServer = "https://levels"; }};
    FakeWeb web;
};

TEST_CASE("An expired login is renewed once") {
    ServerWorld world;
    LevelServerService service;
    CHECK(world.Outcome(service.LevelQuery({})) == "unauthorized");
    CHECK(world.Exchanges() == "");
    world.LogIn(service);
    world.Exchanges();
    const std::string query = "POST https://levels/level-query";
    world.web.On(query, {.status = 401});
    world.web.On(query, {.body = R"({"levels":[]})"});
    CHECK(world.Outcome(service.LevelQuery({.levelNum = 5})) == "done");
    CHECK(world.web.requests.back().body == R"({"projectId":1,"levelNum":5})");
    CHECK(world.web.requests.back().headers.back() == std::pair<std::string, std::string>("Authorization", "t1"));
    CHECK(world.Exchanges() == "/level-query /auth /level-query ");
    world.web.On(query, {.status = 401});
    // FakeWeb repeats its last reply once before it sends a new one, so this query still succeeds.
    CHECK(world.Outcome(service.LevelQuery({})) == "done");
    world.web.On("POST https://levels/level", {.status = 401});
    world.Exchanges();
    CHECK(world.Outcome(service.LevelPost({})) == "unauthorized");
    CHECK(world.Exchanges() == "/level /auth /level ");
}

TEST_CASE("Several requests with an expired login wait for a single new login") {
    ServerWorld world;
    LevelServerService service;
    world.web.On("POST https://levels/auth", {.body = R"({"token":"t1","staff":{"id":7,"login":"ann"}})"});
    world.web.On("POST https://levels/auth", {.body = R"({"token":"t2","staff":{"id":7,"login":"ann"}})"}, 0.1f);
    CHECK(world.Outcome(service.Authorize("ann", "secret")) == "done");
    auto answer = [](const WebRequest& request) {
        const bool isNew = request.headers.back().second == "t2";
        return isNew ? WebReply{WebResult::success, 200, "", R"({"levels":[]})"} : WebReply{WebResult::protocolError, 401};
    };
    world.web.On("POST https://levels/level-query", answer);
    world.web.On("POST https://levels/level-query", answer, 0.2f);
    world.web.On("POST https://levels/level-query", answer);
    world.Exchanges();
    Owner owner;
    std::vector<Pending<LevelQueryResp>> all;
    for (int i = 0; i < 3; ++i) all.push_back(owner.Start(service.LevelQuery({})));
    world.Run(0.06f); // the login is under way, and one more request waits for it
    all.push_back(owner.Start(service.LevelQuery({})));
    world.Run(1);
    for (auto& one : all) CHECK((one.IsDone() && !one.IsCancelled()));
    const std::string exchanges = world.Exchanges();
    CHECK(exchanges.find("/auth") == exchanges.rfind("/auth"));
}

TEST_CASE("Each kind of server failure has its own message") {
    struct {
        WebReply reply;
        const char* said;
    } cases[] = {{FakeWeb::Lost(), "no connection"},
                 {{.status = 403, .body = "not yours"}, "not yours"},
                 {{.status = 403}, "Error from server: 403"},
                 {{.status = 403, .body = "\n"}, "Error from server: 403"},
                 {{.status = 500, .body = "oops"}, "Error from server: 500, oops"},
                 {{.result = WebResult::processingError, .status = 200, .error = "too long"}, "The answer can't be read: too long"}};
    for (auto& [reply, said] : cases) {
        ServerWorld world;
        LevelServerService service;
        world.LogIn(service);
        world.web.On("GET https://levels/project/1", reply);
        CHECK(world.Outcome(service.GetProjectData()) == said);
    }
}

TEST_CASE("The login is kept, the password never, and only its owner can read the token") {
    ServerWorld world;
    {
        LevelServerService service;
        world.LogIn(service);
    }
    std::string all;
    for (auto& name : Files::List(world.path)) all += Files::ReadOrFail(world / name);
    CHECK(all != Containing("secret"));
    using std::filesystem::perms;
    CHECK((std::filesystem::status(world / "level-server.secret").permissions() & (perms::group_all | perms::others_all)) == perms::none);
    LevelServerService again;
    CHECK(again.IsAuthorized());
    CHECK(again.Password().empty());
    again.Logout();
    CHECK_FALSE(LevelServerService().IsAuthorized());

    // An old file contains the password and the token ("ann:secret"). After an unreadable file, the designer has to log in again.
    const std::string file = world / "level-server-service.json";
    AtomicWrite(file, R"({"credentials":"YW5uOnNlY3JldA==","staffId":7,"token":"old"})");
    CHECK(LevelServerService().IsAuthorized());
    CHECK(Files::ReadOrFail(file) == R"({"credentials":"YW5u","staffId":7})");
    AtomicWrite(file, "{half a fi");
    CHECK_FALSE(LevelServerService().IsAuthorized());
}

TEST_CASE("Level pictures are loaded once, and an incomplete one doesn't count") {
    ServerWorld world;
    world.LogIn(LevelServerService::Instance());
    const std::string picture = "GET https://levels/.other.host/x";
    world.web.On(picture, FakeWeb::Lost("Failed to receive data"));
    world.web.On(picture, {.body = R"({"status":"maintenance"})"});
    world.web.On(picture, {.body = EncodeJpg(Pixels(8, 8))});
    auto read = [&] { return world.Outcome(LevelServerPictures::ReadPicture(5, "ab-1", ".other.host/x")); };
    CHECK(read() == "no connection");
    CHECK(read() == "The reply isn't a picture");
    CHECK(read() == "done");
    world.Exchanges();
    CHECK(read() == "done");
    CHECK(world.Exchanges() == "");
    CHECK(world.Outcome(LevelServerPictures::ReadPicture(5, "../../x", "/p")) == "\"../../x\" is no level's hash");
}

TEST_CASE("Groups with long names can be told apart") {
    const ScreensWorld world;
    SceneObject& choice = Templates::Load("LEChoice").Copy();
    choice.GetRectTransform().SetSizeAlong(0, 250); // as narrow as in the level browser
    auto& groups = choice.Need<Dropdown>();
    groups.SetOptions(
        {"Autumn festival in the harbour, week 1", "Autumn festival in the harbour, week 2", "firsttry_2026_christmas_market_week_1"});
    groups.Select(1);
    PointerEvent tap;
    groups.OnPointerClick(tap); // the list opens
    for (auto* name : choice.transform->Root().object->GetAllInChildren<Label>()) CHECK_FALSE(name->Overflows());
}

TEST_CASE("The level browser returns to its group even if colleagues have added another") {
    LevelEditorFeature().addComponents();
    ServerWorld world;
    world.LogIn(LevelServerService::Instance());
    world.web.On("POST https://levels/level-query", {.body = R"({"levels":[]})"});
    LevelServerCtl ctl;
    ctl.showPanelFn = [](LEPanel& panel) { panel.ShowIfNeed(); };
    auto open = [&](std::vector<BundleEventDto> groups) {
        ctl.projectData = ProjectData{{{Stage::Draft.id, "draft"}}, {{.id = 6}, {.id = 7}}, std::move(groups)};
        auto& panel = Templates::Load("LEBrowser").Copy().Need<ServerOpenLevelPanel>();
        panel.InitAndShow(ctl);
        world.Run(0.1f);
        return panel.bundleEventDropdown;
    };
    const auto choice = open({{1, "campaign"}, {9, "race 9"}, {8, "race 8"}});
    choice->Select(2);
    choice->onChanged(2);
    world.Run(0.1f);
    CHECK(open({{1, "campaign"}, {10, "race 10"}, {9, "race 9"}, {8, "race 8"}})->caption->Text() == "race 9");
    CHECK(world.web.requests.back().body == R"({"projectId":1,"bundleEvent":9,"stage":1,"draftStaffId":7})");
}

TEST_CASE("Test plays are sent with their time in UTC, whatever the designer's time zone is") {
    ServerWorld world;
    world.LogIn(LevelServerService::Instance());
    const InTimeZone riga("EET-2");
    const GameStatistics played(StartLevel(std::make_shared<LevelStructure>()));
    world.web.On("POST https://levels/v2/game-stat-log", {.body = R"({"logged":true})"});
    LevelServerCtl ctl;
    ctl.LogGameStatistics({GameStatsRow(played)});
    world.Run(0.5f);
    const auto sent = JsonHelper::Deserialize<GameStatReq>(world.web.requests.back().body);
    CHECK(std::abs((sent.entries.at(0).started - DateTime(Device::UtcTicks())).TotalMinutes()) < 1);
}

TEST_CASE("A test play can go on to the next level of its group and then open that in the editor, unless it was left") {
    struct : Roads {
        void PlayLevel(StartLevel next) override { start = std::move(next); }
        std::optional<StartLevel> start;
    } road;
    ServerWorld world;
    world.LogIn(LevelServerService::Instance());
    world.app.flow = &road;
    LevelEditorFeature().registerServices(world.app);
    auto& editor = world.app.Get<AdmLevelEditor>();
    LevelStructure level = LevelText::Parse("moves 9\ncolours R G\ngoal COLOR R 9\nboard\nR G", "7.level").record;
    const std::string data = JsonHelper::SerializeToString(level);
    level.GroupName = "Autumn";
    const StartLevel first(std::make_shared<LevelStructure>(level));
    const LevelDto next{.id = 5008, .stage = Stage::Default.id, .hash = "ab"};
    world.web.On("GET https://levels/level/5008-ab",
                 {.body = JsonHelper::SerializeToString(LevelDataResp{{5008, 9, 8, 1, "0.0.0", data}})});
    {
        const GameCore core({}, first);
        editor.PlayLevel(world.app, next);
    }
    world.Run(0.5f);
    CHECK_FALSE(road.start);
    {
        const GameCore core({}, first);
        editor.PlayLevel(world.app, next);
        world.Run(0.5f);
    }
    REQUIRE(road.start);
    editor.Open(world.app, road.start->level, nullptr);
    const LevelStructure& drawn = LECore::Instance().Settings();
    CHECK(drawn.LevelId == 8);
    CHECK(drawn.GroupName == "Autumn");
    CHECK(LECore::Instance().Origin() == "default");
}
