#include "commands/families/Adm.h"
#include "commands/families/Bonuses.h"
#include "tests/commands/SyncGame.h"

TEST_CASE("The game starts with the right progress, whatever the device and the server have") {
    struct {
        std::string local; // the save on the device
        std::function<void(SyncGame&)> server;
        std::string plays;
        TestGame::Lines told;
    } cases[] = {
        {"", [](SyncGame& test) { test.Init({.userId = "100001"}); }, "new 100001 with 0", {}},
        {mine, [](SyncGame& test) { test.Init({.userId = "100001", .progress = theirs}); }, "100001 with 99", {}},
        {mine, [](SyncGame& test) { test.Init({.userId = "100002"}); }, "100002 with 7", {}},
        {mine, [](SyncGame& test) { test.web.On("POST https://game/init", FakeWeb::Lost()); }, "100001 with 7", {}},
        {mine, [](SyncGame& test) { test.web.On("POST https://game/init", {.status = 500}); }, "100001 with 7", {}},
        {mine, [](SyncGame& test) { test.web.On("POST https://game/init", {.body = "<html>"}); }, "100001 with 7", {}},
        {mine, [](SyncGame& test) { test.Init({.userId = "100001", .progress = "{\"items\":7}"}); }, "100001 with 7", {}},
        {mine, [](SyncGame& test) { test.web.On("POST https://game/init", {.body = "{}"}); }, "100001 with 7", {}},
        {mine, [](SyncGame& test) { test.web.On("POST https://game/init", {.body = R"({"time":1700000000000})"}); }, "100001 with 7", {}},
        {mine, [](SyncGame& test) { test.Init({.userId = "100001", .progress = "{}"}); }, "100001 with 7", {}},
        {"", [](SyncGame& test) { test.web.On("POST https://game/init", FakeWeb::Lost()); }, "new mob-device with 0", {}},
        {"{\"userId\":\"100",
         [](SyncGame& test) { test.Init({.userId = "100001", .progress = theirs}); },
         "100001 with 99",
         {"unreadable"}},
        {"{\"userId\":\"100", [](SyncGame& test) { test.Init({.userId = "100001"}); }, "new 100001 with 0", {"unreadable"}},
        {mine, [](SyncGame& test) { test.Init({.userId = "1", .updatePopup = InitUpdatePopupDto{.blockApp = true}}); }, "update first", {}},
        {mine, [](SyncGame&) { GameSettings::Set({.version = {2, 0, 0}}); }, "100001 with 7", {}},
        {mine, [](SyncGame&) { GameSettings::Set({.version = {2, 0, 0}, .gameServer = "http://example.org"}); }, "100001 with 7", {}},
    };
    for (const auto& row : cases) {
        CAPTURE(row.plays);
        SyncGame test;
        FileUtils::WriteAllText((test.folder.path / "DeviceId").string(), "device");
        if (!row.local.empty()) test.SaveLocally(row.local);
        row.server(test);
        CHECK(test.Start() == row.plays);
        CHECK(test.told == row.told);
    }
}

TEST_CASE("An invalid reply of the game server is logged with the place of the fault") {
    const std::pair<std::string, std::string> cases[] = {
        {R"({"time":"1700000000000","userId":"1"})",
         "The answer of https://game/init can't be read: 1:9: a number was expected, not a text"},
        {R"({"time":1700000000000,"UserId":"1"})",
         "The answer of https://game/init can't be read: This isn't a reply of the server, which would contain: time userId "},
        {R"({"time":1700000000,"userId":"1"})", "The game server's time is 1970-01-20"},
        {R"({"time":1700000000000,"userId":"1","progress":"{\"items\":["})", "The progress on the game server is damaged: 1:11: "},
    };
    for (const auto& [answer, line] : cases) {
        SyncGame test;
        test.web.On("POST https://game/init", {.body = answer});
        test.Start();
        TestGame::Lines lines = test.infos;
        std::ranges::copy(test.warnings, std::back_inserter(lines));
        CHECK(std::ranges::any_of(lines, [&](const std::string& one) { return one.contains(line); }));
    }
}

TEST_CASE("Progress that never reached the server is kept in a file when the server's state replaces it") {
    const std::string waiting =
        R"({"userId":"100001","language":"en","items":[{"id":"coin","count":7}],"patchInfo":{"patches":[{"id":1,"cmd":"x","diff":[]}]}})";
    for (const auto& [local, isKept] : {std::pair(mine, false), {waiting, true}}) {
        SyncGame test;
        test.SaveLocally(local);
        test.Init({.userId = "100001", .progress = theirs});
        CHECK(test.Start() == "100001 with 99");
        test.Earn(1);
        const auto kept = test.folder.path / "PlayerProgress.replaced";
        CHECK(std::filesystem::exists(kept) == isKept);
        if (isKept) {
            CHECK(DeserializePlayer(test.platform, PlayerSave::ReadText(kept.string()))->items.GetCoins() == 7);
            CHECK(test.warnings.size() == 1);
        }
    }
}

TEST_CASE("A player with more wins or purchases here than on the server is asked, even if everything was sent") {
    auto state = [](int levels, const char* bought, int coins, bool isLastOfferedAgain = false) {
        PlayerDto dto{.userId = "100001", .timeInGame = 9, .language = "en", .items = {{.id = "coin", .count = coins}}};
        dto.levels.emplace();
        for (int i = 1; i <= levels; ++i) dto.levels->push_back({.id = i, .complete = i < levels || !isLastOfferedAgain});
        if (isLastOfferedAgain) dto.buildings = {{.id = 0, .stateId = 2, .levelId = levels, .sagaLoop = 1}, {.id = 1, .stateId = 1}};
        dto.inAppProducts = InAppProductsDto{{}, {{bought}}};
        return JsonHelper::SerializeToString(dto);
    };
    for (const auto& [there, questions] :
         {std::pair(state(1, "r1", 8), 1), {state(2, "r0", 8), 1}, {state(2, "r1", 8), 0}, {state(2, "r1", 8, true), 0}}) {
        SyncGame test;
        test.SaveLocally(state(2, "r1", 5));
        test.Init({.userId = "100001", .progress = there});
        test.Start();
        CHECK(test.questions == questions);
    }
}

TEST_CASE("In a social network, no account gets the progress of another one from the same browser") {
    auto state = [](const char* userId, int coins) {
        return fmt::format(
            R"({{"userId":"{}","language":"en","items":[{{"id":"coin","count":{}}}],"lives":{{}},"levels":[{{"id":1,"complete":true}}]}})",
            userId, coins);
    };
    for (const bool isNew : {true, false}) {
        SyncGame test;
        test.platform = PlatformImpl({.webgl = true}, JsUserDataDto{.platform = "vk", .vk = VkDataDto{.viewer_id = 5}}, true);
        test.SaveLocally(state("100001", 7));
        FileUtils::WriteAllText((test.folder.path / "ServerAnswers").string(), R"({"init":1,"save":1,"entry":1,"played":9999})");
        test.Init({.userId = "100002", .progress = isNew ? std::nullopt : std::optional(state("100002", 99))});
        test.Init({.time = TestGame::startSeconds * 1000 + 1, .userId = "100002", .progress = state("100002", 120)});
        CHECK(test.Start() == (isNew ? "new 100002 with 0" : "100002 with 99"));
        test.changes.Save();
        test.sync.reset();
        CHECK(test.Start() == "100002 with 120"); // the server has newer progress, made on another device
        CHECK(test.questions == 0);
    }
}

TEST_CASE("In a social network, progress made under another id isn't lost") {
    auto launch = [](const char* network, QvDataDto qv = {}) {
        return PlatformImpl({.webgl = true}, JsUserDataDto{.platform = network, .vk = VkDataDto{.viewer_id = 5}, .qv = qv}, true);
    };
    const InitResp before{.userId = "100001", .socialUserId = "5"};
    struct {
        std::string when;
        PlatformImpl first;
        std::optional<InitResp> known; // none: there was no game server yet
        PlatformImpl then;
        const char* socialUserId;
        std::string plays;
    } cases[] = {
        {"before there was a game server", launch("vk"), {}, launch("vk"), "5", "100002 with 7"},
        {"on the page itself", {{.webgl = true}, {}, false}, {}, launch("vk"), "5", "100002 with 7"},
        {"before the login",
         launch("qv", {.userId = "guest", .anonymous = true}),
         {},
         launch("qv", {.userId = "100002", .anonymousUserId = "guest"}),
         "5",
         "100002 with 7"},
        {"until the server lost it", launch("vk"), before, launch("vk"), "5", "100002 with 7"},
        {"but another account", launch("vk"), before, launch("vk"), "6", "new 100002 with 0"},
    };
    for (auto& row : cases) {
        CAPTURE(row.when);
        SyncGame test;
        const GameSettings withServer = GameSettings::Get();
        if (row.known) test.Init(*row.known);
        else GameSettings::Set({.version = {2, 0, 0}});
        for (int i = 1; i <= 2; ++i)
            test.Init({.time = TestGame::startSeconds * 1000 + i, .userId = "100002", .socialUserId = row.socialUserId});
        test.platform = row.first;
        test.Start();
        test.Earn(7);
        test.sync.reset();
        GameSettings::Set(withServer);
        test.platform = row.then;
        for (const char* start : {"first", "after one that ended before anything was saved"}) {
            CAPTURE(start);
            CHECK(test.Start() == row.plays);
            test.sync.reset();
        }
    }
}

TEST_CASE("In a social network, each account gets back its own unsent progress from this browser") {
    const PlatformImpl page({.webgl = true}, {}, false), network({.webgl = true}, JsUserDataDto{.platform = "vk", .vk = VkDataDto()}, true);
    struct {
        const char* account; // null: a guest; the first account to log in gets the guest's progress
        std::string plays;
        int earns;
    } sessions[] = {{nullptr, "", 7},
                    {"100001", "100001 with 7", 0}, // the game is closed before anything is saved
                    {"100002", "new 100002 with 0", 3},
                    {"100001", "100001 with 7", 1},
                    {"100002", "100002 with 3", 0},
                    {"100001", "100001 with 8", 0}};
    SyncGame test;
    test.web.On("POST https://game/save", FakeWeb::Lost());
    int64_t time = TestGame::startSeconds * 1000;
    for (auto& session : sessions)
        if (session.account) test.Init({.time = ++time, .userId = session.account});
    for (auto& session : sessions) {
        test.platform = session.account ? network : page;
        const std::string plays = test.Start();
        if (session.account) CHECK(plays == session.plays);
        if (session.earns) test.Earn(session.earns);
        test.sync.reset();
    }
    // The last reply arrives again. It is recognised, although it was the first one since the account had changed.
    CHECK(test.Start() == Containing("repeats an earlier answer"));
}

TEST_CASE("If only the server's reply was lost, the player isn't asked which progress to play") {
    SyncGame test;
    test.platform = PlatformImpl({.webgl = true}, JsUserDataDto{.platform = "vk", .vk = VkDataDto()}, true);
    InitResp answer{.userId = "100001"};
    test.InitEachTime(answer);
    test.web.On("POST https://game/save", FakeWeb::Lost());
    test.Start();
    test.commands.ExecuteOrFail(AdmSetCampaignProgressCommand{2});
    test.Pass(1);
    answer.progress = test.Sent(1).ToText();
    test.Earn(7); // these coins were never sent
    test.sync.reset();
    CHECK(test.Start() == "100001 with 7");
    CHECK(test.questions == 0);
}

TEST_CASE("Only a valid reply of the game server confirms a save") {
    SyncGame test;
    test.SaveLocally(mine);
    test.Init({.userId = "100001"});
    test.SaveAnswer(R"({"error":"maintenance"})");
    test.SaveAnswer(taken);
    test.Start();
    test.Earn(1);
    test.Pass(1);
    CHECK(test.Journal().size() == 1);
    CHECK(ServerTime::GetTimeUnixSeconds() / 1000 == TestGame::startSeconds / 1000);
    test.Pass(6); // the game asks again by itself
    CHECK(test.Journal().empty());
}

TEST_CASE("A player without a server keeps the same id, even if nothing can be written") {
    const Platform platform = PlatformImpl::DefaultInit();
    TempFolder one, other;
    auto idIn = [&](const std::string& folder) { return LocalUserIdProperty(platform, folder).GetDefaultPlayerId(); };
    std::filesystem::create_directory(one.path / "DeviceId.tmp"); // so that nothing can be written there
    CHECK(idIn(one.Text()) == idIn(one.Text()));
    CHECK(idIn(one.Text()) != idIn(other.Text())); // the other folder belongs to another player or copy of the game
    FileUtils::WriteAllText(other.Text() + "/DeviceId", "device");
    CHECK(idIn(other.Text()) == EndingWith("-device"));
}

TEST_CASE("The first request contains the login, the time zone and the signed save") {
    SyncGame test;
    FileUtils::WriteAllText((test.folder.path / "DeviceId").string(), "device");
    test.SaveLocally(mine);
    test.Init({.time = 1'800'000'000'000, .userId = "100001"});
    test.Start();
    CHECK(ServerTime::GetTimeUnixSeconds() / 10 == 180'000'000);
    JsonValue body = JsonValue::Parse(test.web.requests[0].body);
    CHECK(body["auth"]["sn"].Text() == "mob");
    CHECK(body["auth"]["mob"]["userId"].Text() == "mob-device");
    CHECK(body["auth"]["mob"]["signature"].Text() == ProgressSignature::Sign("mob-device"));
    CHECK((body["auth"].Find("vk") && body["auth"]["vk"].IsNull()));
    CHECK(body["timeZoneOffset"].Text() == "00:00:00");
    CHECK(JsonValue::Parse(body["progress"]["v"].Text()).Text() == mine);
    CHECK(body["progress"]["s"].Text() == ProgressSignature::Sign(body["progress"]["v"].Text()));

    test.sync.reset();
    test.Start();
    body = JsonValue::Parse(test.web.requests[1].body);
    CHECK(body["auth"]["mob"]["userId"].Text() == "100001");
    CHECK(body["auth"]["playerId"].Text() == "mob-device");
}

TEST_CASE("In every social network, the game logs in with the data that the network gave to the page") {
    const struct {
        std::string network, page, login;
    } rows[] = {{"vk", R"({"viewer_id":5000000000,"auth_key":"key"})", R"({"viewerId":5000000000,"authKey":"key"})"},
                {"ok", R"({"logged_user_id":5000000000,"session_key":"key","auth_sig":"sig"})",
                 R"({"userId":5000000000,"sessionKey":"key","authSig":"sig"})"},
                {"mm", R"({"vid":"7","sig":"sig"})", R"({"params":{"vid":"7","sig":"sig"}})"},
                {"fs", R"({"viewerId":7,"authKey":"key"})", R"({"viewerId":7,"authKey":"key"})"},
                {"drg", R"({"dr_auth_code":"code","session_hash":7})", R"({"drAuthCode":"code","sessionHash":7})"},
                {"fb", R"({"serverSigned":"signed"})", R"({"serverSigned":"signed"})"},
                {"ig", R"({"fbSignature":"signature"})", R"({"serverSigned":"signed"})"}}; // the game server's reply
    for (auto& [network, page, login] : rows) {
        CAPTURE(network);
        SyncGame test;
        const auto data = JsonHelper::Deserialize<JsUserDataDto>(fmt::format(R"({{"platform":"{0}","{0}":{1}}})", network, page));
        test.platform = PlatformImpl({.webgl = true}, data, true);
        test.web.On("POST " + server + "/api/v1/instant-games/auth", {.body = R"({"serverSigned":"signed"})"});
        test.Init({.userId = "100001"});
        CHECK(test.Start() == "new 100001 with 0");
        const JsonValue auth = JsonValue::Parse(test.web.requests.back().body)["auth"];
        CHECK(auth["sn"].Text() == network);
        CHECK(auth[network].ToText() == login);
    }
}

TEST_CASE("A payment in the web shop starts with the player's login and a signed description") {
    SyncGame game;
    game.Init({.userId = "100001"});
    game.Start();
    game.web.On("POST " + server + "/api/v1/xsolla/init-payment", {.body = R"({"token":"t1","isSandbox":true})"});
    std::string token;
    auto pay = [](SyncService& service, std::string& token) -> Task<> {
        const QvInitPaymentRequestContent content{"coins_for_1", "lv", "BankPopup", DateTime::FromUnixSeconds(SyncGame::startSeconds)};
        token = (co_await service.DoQvPaymentInit(content)).token;
    };
    game.owner.Start(pay(game.sync->syncService, token));
    game.Pass(1);
    CHECK(token == "t1");
    const JsonValue sent = JsonValue::Parse(game.web.requests.back().body);
    CHECK(sent["auth"]["sn"].Text() == "mob");
    const std::string content = sent["content"]["v"].Text();
    CHECK(content == R"({"productId":"coins_for_1","locale":"lv","cause":"BankPopup","time":"2023-11-14T22:13:20Z"})");
    CHECK(sent["content"]["s"].Text() == ProgressSignature::Sign(content));
}

TEST_CASE("Saves are sent one by one, and nothing is lost on the way") {
    SyncGame test;
    test.SaveLocally(mine);
    test.Init({.userId = "100001"});
    test.SaveAnswer(taken, 2);
    test.Start();
    test.Earn(1);
    test.Earn(1);
    test.Pass(0.5f);
    test.Earn(1); // while the first save is being sent
    test.Pass(2);
    CHECK(test.Journal().size() == 1);
    test.Pass(3);
    CHECK(test.Journal().empty());
    REQUIRE(test.Paths() == Paths{"/init", "/save", "/save"});
    CHECK(test.Sent(1)["patchInfo"]["patches"].Items().size() == 2);
    CHECK(test.Sent(2)["patchInfo"]["patches"].Items().size() == 1);
    CHECK(test.Sent(2)["items"].Items()[0]["count"].Integer() == 10);
    CHECK(test.warnings.empty());
}

TEST_CASE("A save that the server didn't accept is sent again, or with the next one") {
    struct {
        WebReply reply;
        float after;
        Paths paths;
        size_t journal;
        TestGame::Lines warnings;
    } cases[] = {
        {FakeWeb::Lost(), 1.3f + 5.5f, {"/init", "/save", "/save", "/save", "/save"}, 0, {}},
        {{.status = 502}, 20, {"/init", "/save", "/save", "/save"}, 1, {}},
        {{.status = 500}, 20, {"/init", "/save", "/save", "/save"}, 1, {"NOT OK: POST https://game/save - code 500 HTTP/1.1 500"}},
    };
    for (auto& row : cases) {
        SyncGame test;
        test.SaveLocally(mine);
        test.Init({.userId = "100001"});
        for (int i = 0; i < 3; ++i) {
            if (row.reply.status) row.reply.error = "HTTP/1.1 500";
            test.web.On("POST https://game/save", row.reply);
        }
        test.SaveAnswer(taken);
        test.Start();
        test.Earn(1);
        test.Pass(row.after);
        CHECK(test.Paths() == row.paths);
        CHECK(test.Journal().size() == row.journal);
        CHECK(test.warnings == row.warnings);
        test.Earn(1); // this save includes all changes
        test.Pass(1);
        CHECK(test.Journal().empty());
        CHECK(test.Sent(test.web.requests.size() - 1)["items"].Items()[0]["count"].Integer() == 9);
    }
}

TEST_CASE("An old reply that arrives again confirms nothing, not even after a restart") {
    SyncGame test;
    test.SaveLocally(mine);
    test.Init({.userId = "100001"});
    test.web.On("POST https://game/save", {.body = taken});
    test.Start();
    test.Earn(1);
    test.Pass(1);
    CHECK(test.Journal().empty());
    test.Earn(1);
    test.Pass(20);
    CHECK(test.Journal().size() == 1);
    REQUIRE(test.warnings.size() == 1);
    CHECK(test.warnings[0] == Containing("repeats an earlier answer"));
    test.sync.reset();
    test.Start(); // now the server also repeats its old reply to "/init"
    test.Earn(1);
    test.Pass(20);
    CHECK(test.Journal().size() == 2);
    CHECK(test.Paths().back() == "/init"); // no save is sent before a new reply has arrived
}

TEST_CASE("The start waits ten seconds at most for a silent server, and the game asks it again before it sends a save") {
    for (bool hasSave : {true, false}) {
        SyncGame test;
        if (hasSave) test.SaveLocally(mine);
        test.web.On("POST https://game/init", FakeWeb::Lost(), 60);
        const char* gift = R"({"commands":[{"id":"a","name":"rewardItems","data":{"coin":5}}]})";
        test.Init(
            {.userId = "100001", .afterUpdate = InitAfterUpdateDto(), .payload = SignedDataDto<ResponsePayloadDto>::FromString(gift)});
        test.SaveAnswer(taken);
        CHECK(test.Start() == EndingWith(hasSave ? " with 7" : " with 0"));
        CHECK(Clock::Time() < 12);
        bool isUpdateRewarded = false;
        test.sync->onLateAnswer = [&](const InitLoadData& data) { isUpdateRewarded = data.afterUpdate.has_value(); };
        test.Earn(1);
        test.Pass(2);
        CHECK(test.Paths() == Paths{"/init", "/init", "/save"});
        CHECK(isUpdateRewarded);
        CHECK(test.player().items.GetCoins() == (hasSave ? 13 : 6));
        CHECK(test.Journal().empty());
    }
}

TEST_CASE("A player who began without the server never replaces a better one there") {
    const std::string known = R"({"userId":"100001","language":"en","items":[{"id":"coin","count":7}],"lives":{}})";
    struct {
        std::optional<std::string> there;
        Paths paths;
        size_t journal;
        bool mustUpdate = false;
    } cases[] = {
        {std::nullopt, {"/init", "/init", "/init", "/init", "/save"}, 0},
        {std::nullopt, {"/init", "/init", "/init", "/init"}, 2, true}, // the player must update the game first
        {"same", {"/init", "/init", "/init", "/init", "/save"}, 0},
        {known, {"/init", "/init", "/init", "/init", "/save"}, 0}, // the server has the save with which this game began
        {theirs, {"/init", "/init", "/init", "/init"}, 2},
    };
    for (const auto& row : cases) {
        CAPTURE(row.there);
        SyncGame test;
        if (row.there == known) test.SaveLocally(known);
        for (int i = 0; i < 3; ++i) test.web.On("POST https://game/init", FakeWeb::Lost());
        test.web.On("POST https://game/init", [&](const WebRequest& request) -> WebReply {
            InitResp answer{.time = TestGame::startSeconds * 1000, .userId = "100001", .progress = row.there};
            if (row.mustUpdate) answer.updatePopup = InitUpdatePopupDto{.blockApp = true};
            if (row.there == "same") {
                std::string sent = JsonValue::Parse(JsonValue::Parse(request.body)["progress"]["v"].Text()).Text();
                answer.progress = JsonValue::Parse(sent).ToText();
            }
            return {WebResult::success, 200, "", WriteJsonText(answer, JsonProfile::withNulls)};
        });
        test.SaveAnswer(taken);
        test.Start();
        test.EarnTwice();
        CHECK(test.Journal().size() == row.journal);
        Paths paths = test.Paths();
        paths.resize(std::min(paths.size(), row.paths.size()));
        CHECK(paths == row.paths);
    }
}

static std::string Payload(const std::string& commands, bool signedRight = true) {
    SignedDataDto<ResponsePayloadDto> payload = SignedDataDto<ResponsePayloadDto>::FromString("{\"commands\":[" + commands + "]}");
    payload.s += signedRight ? "" : "0";
    SaveResp answer{1'700'000'000'000, payload};
    return WriteJsonText(answer, JsonProfile::withNulls);
}

TEST_CASE("Each command of the server runs once, whatever else is in the reply") {
    SyncGame test;
    test.SaveLocally(mine);
    test.Init({.userId = "100001"});
    std::string good = R"({"id":"a","name":"rewardItems","data":{"coin":"5","ruby":1}})";
    std::string broken = R"({"id":"b","name":"rewardItems","data":{"coin":"many"}})";
    std::string group = R"({"id":"c","name":"assignTntGroup","data":{"tntId":3.0,"groupId":"8"}})";
    test.SaveAnswer(Payload(good, false));
    test.SaveAnswer(Payload(good + "," + broken + R"(,{"id":7},)" + group));
    test.SaveAnswer(Payload(good + R"(,{"id":"d","name":"dance"})"));
    test.SaveAnswer(taken);
    test.Start();
    test.Earn(1);
    test.Pass(0.4f);
    CHECK(test.player().items.GetCoins() == 8); // no reward: the payload was changed on its way
    CHECK(std::exchange(test.warnings, {}) == TestGame::Lines{"A part of the game server's answer has a wrong signature and is left out"});
    CHECK(test.Journal().empty());
    test.Earn(1);
    test.Pass(2);
    CHECK(test.player().items.GetCoins() == 14);
    CHECK(test.player().tournaments.GetActive(3)->groupId == 8);
    CHECK(test.player().serverCommands.executed == std::vector<std::string>{"a", "c"});
    REQUIRE(test.warnings.size() == 5);
    CHECK(test.warnings[0] == "Unknown reward item: ruby");
    CHECK(test.warnings[1] == StartingWith("Command b rewardItems: "));
    CHECK(test.warnings[2] == StartingWith("Command  : "));
    CHECK(test.warnings[3] == "Already executed command a");
    CHECK(test.warnings[4] == "Unknown command: dance, ignoring");
}

TEST_CASE("Absurd numbers from the server are limited") {
    for (const char* amount : {"2147483647", "-2147483648", "99999999999"}) {
        for (const char* time : {"9223372036854775807", "1"}) {
            SyncGame test;
            test.SaveLocally(mine);
            test.Init({.userId = "100001"});
            std::string gift;
            for (const char* item : {"coin", "bomb", "life", "unlimitedLives", "unlim-bomb"})
                gift += fmt::format(R"({}"{}":{})", gift.empty() ? "" : ",", item, amount);
            std::string commands;
            for (const char* id : {"a", "b", "c"})
                commands += fmt::format(R"({}{{"id":"{}","name":"rewardItems","data":{{{}}}}})", commands.empty() ? "" : ",", id, gift);
            std::string payload = Payload(commands);
            test.SaveAnswer(payload.replace(payload.find("1700000000000"), 13, time));
            test.SaveAnswer(taken);
            test.Start();
            test.EarnTwice();
            CHECK(test.Journal().empty());
            CHECK(test.player().items.GetCoins() >= 0);
            CHECK_NOTHROW(DeserializePlayer(test.platform, test.Json()));
        }
    }
}

TEST_CASE("A purchase delivered by the server is granted, even with an invalid price") {
    SyncGame test;
    test.SaveLocally(mine);
    test.Init({.userId = "100001"});
    test.Start();
    struct Store : Catalogue {
        InAppProduct product{"pack", true, false, 1};
        std::vector<Reward> pack = {ItemReward::Coins(1000)};
        const InAppProduct* GetProduct(const std::string&) const override { return &product; }
        const std::vector<Reward>* GetBankPack(const std::string&) const override { return &pack; }
    } store;
    CommandContext game{test.playerProxy, test.tables, test.liveEvents, store, test, test, test, test.platform};
    PlayerChanges changes(game, test.save);
    changes.BeginJournal();
    CommandsModule commands(game, changes);
    ServerCommands::ParseAndExecute(game, commands, changes,
                                    JsonValue::Parse(R"({"id":"p1","name":"inAppPurchase","data":{"productId":"pack","price":"abc"}})"));
    CHECK(test.player().items.GetCoins() == 1007);
    CHECK(test.player().serverCommands.IsExecuted("p1"));
    REQUIRE(test.warnings.size() == 1);
    CHECK(test.warnings[0] == StartingWith("Error parsing price \"abc\": "));
}
