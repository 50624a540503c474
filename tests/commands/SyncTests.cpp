#include "commands/families/Adm.h"
#include "commands/families/Bonuses.h"
#include "commands/sync/SyncProgressManager.h"
#include "tests/FakeWeb.h"
#include "tests/commands/TestGame.h"
#include "tests/gameserver/Players.cpp"

static const std::string server = "https://game";

// The game from its start on, with a server that answers as the test says.
struct SyncGame : TestGame {
    SyncGame() {
        GameSettings::Set({.version = {2, 0, 0}, .gameServer = server});
        save.syncPlayerProgress = {};
    }
    ~SyncGame() override { GameSettings::Set(before); }

    void SaveLocally(const std::string& json) { FileUtils::WriteAllText((folder.path / "PlayerProgress").string(), json); }
    void Init(InitResp answer) {
        answer.time = answer.time ? answer.time : startSeconds * 1000;
        web.On("POST " + server + "/init", {.body = WriteJsonText(answer, JsonProfile::mapper)});
    }
    // The server's time goes on from one answer to the next.
    void SaveAnswer(const std::string& body, float delay = 0) {
        web.On("POST " + server + "/save", [this, body](const WebRequest&) {
            std::string now = body;
            if (const size_t time = now.find("1700000000000"); time != now.npos) {
                now.replace(time, 13, std::to_string(startSeconds * 1000 + ++answers));
            }
            return WebReply{WebResult::success, 200, "", now};
        }, delay);
    }

    // Answers what the load came to.
    std::string Start() {
        sync.emplace(platform, folder.Text(), save, http);
        std::optional<InitialLoad> load;
        owner.Start([](SyncProgressManager& sync, std::optional<InitialLoad>& load) -> Task<> {
            load = co_await sync.InitialLoadPlayer();
        }(*sync, load));
        for (int i = 0; i < 100 && !load; ++i) {
            Pass(1);
        }
        REQUIRE(load);
        if (auto* error = std::get_if<InitialLoadError>(&*load)) {
            return fmt::format("{}: {}", error->isNetworkError ? "network" : "error", error->message);
        }
        auto& result = std::get<InitialLoadResult>(*load);
        data = result.data;
        if (!result.player) {
            return "update first";
        }
        if (result.servers) {                          // the player wants to keep what she sees here
            ++questions;
            sync->KeepDevices(result);
        }
        std::string text = fmt::format("{}{} with {}", result.firstStart ? "new " : "", result.player->userId, result.player->items.GetCoins());
        Load(std::move(result.player));
        changes.BeginJournal(sync->HasServer());
        sync->SetApp(game, commands, changes);
        return text;
    }
    void Earn(int coins) { commands.ExecuteOrFail(TransferRewardsCommand({ItemReward::Coins(coins)}, StatRewardType::levelWin)); }
    JsonValue Sent(size_t index) const { return JsonValue::Parse(JsonValue::Parse(web.requests.at(index).body)["progress"].Text()); }
    std::vector<std::string> Paths() const {
        std::vector<std::string> paths;
        for (const WebRequest& request : web.requests) {
            paths.push_back(request.url.substr(server.size()));
        }
        return paths;
    }

    GameSettings before = GameSettings::Get();
    FakeWeb web;
    int answers = 0, questions = 0;
    HttpClient http{folder.Text()};
    Owner owner;
    std::optional<InitLoadData> data;
    std::optional<SyncProgressManager> sync;
};

static const std::string mine = R"({"userId":"100001","language":"en","items":[{"id":"coin","count":7}]})";
static const std::string theirs = R"({"userId":"x","language":"en","items":[{"id":"coin","count":99}],"lives":{}})";
static const std::string taken = R"({"time":1700000000000})";
using Paths = std::vector<std::string>;

TEST_CASE("who plays after the start") {
    struct {
        std::string local;                             // the save on the device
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
        {"{\"userId\":\"100", [](SyncGame& test) { test.Init({.userId = "100001", .progress = theirs}); }, "100001 with 99", {"unreadable"}},
        {"{\"userId\":\"100", [](SyncGame& test) { test.Init({.userId = "100001"}); }, "new 100001 with 0", {"unreadable"}},
        {mine, [](SyncGame& test) { test.Init({.userId = "1", .updatePopup = InitUpdatePopupDto{.blockApp = true}}); }, "update first", {}},
        {mine, [](SyncGame&) { GameSettings::Set({.version = {2, 0, 0}}); }, "100001 with 7", {}},
        {mine, [](SyncGame&) { GameSettings::Set({.version = {2, 0, 0}, .gameServer = "http://example.org"}); }, "100001 with 7", {}},
    };
    for (const auto& row : cases) {
        CAPTURE(row.plays);
        SyncGame test;
        FileUtils::WriteAllText((test.folder.path / "DeviceId").string(), "device");
        if (!row.local.empty()) {
            test.SaveLocally(row.local);
        }
        row.server(test);
        CHECK(test.Start() == row.plays);
        CHECK(test.told == row.told);
    }
}

TEST_CASE("what was played here and never reached the server is kept when the server's state replaces it") {
    const std::string waiting = R"({"userId":"100001","language":"en","items":[{"id":"coin","count":7}],"patchInfo":{"patches":[{"id":1,"cmd":"x","diff":[]}]}})";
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

TEST_CASE("only the game server's own answer counts as one") {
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
    test.Pass(6);                                      // it is asked again by itself
    CHECK(test.Journal().empty());
}

TEST_CASE("a player without a server keeps the id, even if nothing can be written") {
    const Platform platform = PlatformImpl::DefaultInit();
    TempFolder one, other;
    auto idIn = [&](const std::string& folder) { return LocalUserIdProperty(platform, folder).GetDefaultPlayerId(); };
    std::filesystem::create_directory(one.path / "DeviceId.tmp");                  // nothing can be written there
    CHECK(idIn(one.Text()) == idIn(one.Text()));
    CHECK(idIn(one.Text()) != idIn(other.Text()));     // another person, or another copy of the game
    FileUtils::WriteAllText(other.Text() + "/DeviceId", "device");
    CHECK(idIn(other.Text()).ends_with("-device"));
}

TEST_CASE("what the game tells its server at the start") {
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

TEST_CASE("saves go out one by one, and nothing is lost on the way") {
    SyncGame test;
    test.SaveLocally(mine);
    test.Init({.userId = "100001"});
    test.SaveAnswer(taken, 2);
    test.Start();
    test.Earn(1);
    test.Earn(1);
    test.Pass(0.5f);
    test.Earn(1);                                      // while the first save is under way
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

TEST_CASE("a save that the server didn't take") {
    struct { WebReply reply; float after; Paths paths; size_t journal; TestGame::Lines warnings; } cases[] = {
        {FakeWeb::Lost(), 1.3f + 5.5f, {"/init", "/save", "/save", "/save", "/save"}, 0, {}},
        {{.status = 502}, 20, {"/init", "/save", "/save", "/save"}, 1, {}},
        {{.status = 500}, 20, {"/init", "/save", "/save", "/save"}, 1, {"NOT OK: POST https://game/save - code 500 HTTP/1.1 500"}},
    };
    for (auto& row : cases) {
        SyncGame test;
        test.SaveLocally(mine);
        test.Init({.userId = "100001"});
        for (int i = 0; i < 3; ++i) {
            if (row.reply.status) {
                row.reply.error = "HTTP/1.1 500";
            }
            test.web.On("POST https://game/save", row.reply);
        }
        test.SaveAnswer(taken);
        test.Start();
        test.Earn(1);
        test.Pass(row.after);
        CHECK(test.Paths() == row.paths);
        CHECK(test.Journal().size() == row.journal);
        CHECK(test.warnings == row.warnings);
        test.Earn(1);                                  // takes all along
        test.Pass(1);
        CHECK(test.Journal().empty());
        CHECK(test.Sent(test.web.requests.size() - 1)["items"].Items()[0]["count"].Integer() == 9);
    }
}

TEST_CASE("an old answer that comes again says nothing, also after a restart") {
    SyncGame test;
    test.SaveLocally(mine);
    test.Init({.userId = "100001"});
    test.web.On("POST https://game/save", {.body = taken});
    test.Start();
    test.Earn(1);
    test.Pass(1);
    CHECK(test.Journal().empty());
    test.Earn(1);
    test.Pass(1);
    CHECK(test.Journal().size() == 1);
    test.sync.reset();
    test.Start();                                      // "/init" comes again, too
    test.Earn(1);
    test.Pass(20);
    CHECK(test.Journal().size() == 2);
}

TEST_CASE("nobody waits longer than ten seconds for a silent server, which is asked again before it gets anything") {
    for (bool hasSave : {true, false}) {
        SyncGame test;
        if (hasSave) {
            test.SaveLocally(mine);
        }
        test.web.On("POST https://game/init", FakeWeb::Lost(), 10);
        test.Init({.userId = "100001"});
        test.SaveAnswer(taken);
        CHECK(test.Start().ends_with(hasSave ? " with 7" : " with 0"));
        CHECK(Clock::Time() < 12);
        test.Earn(1);
        test.Pass(2);
        CHECK(test.Paths() == Paths{"/init", "/init", "/save"});
        CHECK(test.Journal().empty());
    }
}

TEST_CASE("a player who began without the server never replaces a better one there") {
    struct { std::optional<std::string> there; Paths paths; size_t journal; } cases[] = {
        {std::nullopt, {"/init", "/init", "/init", "/init", "/save"}, 0},
        {"same", {"/init", "/init", "/init", "/init", "/save"}, 0},
        {theirs, {"/init", "/init", "/init", "/init"}, 2},
    };
    for (const auto& row : cases) {
        SyncGame test;
        for (int i = 0; i < 3; ++i) {
            test.web.On("POST https://game/init", FakeWeb::Lost());
        }
        test.web.On("POST https://game/init", [&](const WebRequest& request) -> WebReply {
            InitResp answer{.time = TestGame::startSeconds * 1000, .userId = "100001", .progress = row.there};
            if (row.there == "same") {
                std::string sent = JsonValue::Parse(JsonValue::Parse(request.body)["progress"]["v"].Text()).Text();
                answer.progress = JsonValue::Parse(sent).ToText();
            }
            return {WebResult::success, 200, "", WriteJsonText(answer, JsonProfile::mapper)};
        });
        test.SaveAnswer(taken);
        test.Start();
        test.Earn(1);
        test.Pass(2);
        test.Earn(1);
        test.Pass(2);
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
    return WriteJsonText(answer, JsonProfile::mapper);
}

TEST_CASE("the server's commands run once each, whatever stands between them") {
    SyncGame test;
    test.SaveLocally(mine);
    test.Init({.userId = "100001"});
    std::string good = R"({"id":"a","name":"rewardItems","data":{"coin":"5","ruby":1}})";
    std::string broken = R"({"id":"b","name":"rewardItems","data":{"coin":"many"}})";
    std::string group = R"({"id":"c","name":"assignTntGroup","data":{"tntId":3,"groupId":"8"}})";
    test.SaveAnswer(Payload(good, false));
    test.SaveAnswer(Payload(good + "," + broken + R"(,{"id":7},)" + group));
    test.SaveAnswer(Payload(good + R"(,{"id":"d","name":"dance"})"));
    test.SaveAnswer(taken);
    test.Start();
    test.Earn(1);
    test.Pass(0.4f);
    CHECK(test.player().items.GetCoins() == 8);        // a payload that was changed on its way
    CHECK(test.Journal().empty());
    test.Earn(1);
    test.Pass(2);
    CHECK(test.player().items.GetCoins() == 14);
    CHECK(test.player().tournaments.GetActive(3)->groupId == 8);
    CHECK(test.player().serverCommands.executed == std::vector<std::string>{"a", "c"});
    REQUIRE(test.warnings.size() == 5);
    CHECK(test.warnings[0] == "Unknown reward item: ruby");
    CHECK(test.warnings[1].starts_with("Command b rewardItems: "));
    CHECK(test.warnings[2].starts_with("Command  : "));
    CHECK(test.warnings[3] == "Already executed command a");
    CHECK(test.warnings[4] == "Unknown command: dance, ignoring");
}

TEST_CASE("absurd numbers from the server stop at the limits") {
    for (const char* amount : {"2147483647", "-2147483648", "99999999999"}) {
        for (const char* time : {"9223372036854775807", "1"}) {
            SyncGame test;
            test.SaveLocally(mine);
            test.Init({.userId = "100001"});
            std::string gift;
            for (const char* item : {"coin", "bomb", "life", "unlimitedLives", "unlim-bomb"}) {
                gift += fmt::format(R"({}"{}":{})", gift.empty() ? "" : ",", item, amount);
            }
            std::string commands;
            for (const char* id : {"a", "b", "c"}) {
                commands += fmt::format(R"({}{{"id":"{}","name":"rewardItems","data":{{{}}}}})", commands.empty() ? "" : ",", id, gift);
            }
            std::string payload = Payload(commands);
            test.SaveAnswer(payload.replace(payload.find("1700000000000"), 13, time));
            test.SaveAnswer(taken);
            test.Start();
            test.Earn(1);
            test.Pass(2);
            test.Earn(1);
            test.Pass(2);
            CHECK(test.Journal().empty());
            CHECK(test.player().items.GetCoins() >= 0);
            CHECK_NOTHROW(DeserializePlayer(test.platform, test.Json()));
        }
    }
}

TEST_CASE("a purchase that the server delivers") {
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
    CHECK(test.warnings[0].starts_with("Error parsing price \"abc\": "));
}

// With the test server itself, in the same process.
struct ServedGame : SyncGame {
    ServedGame() {
        web.On("POST https://game/init", [this](const WebRequest& http) -> WebReply {
            if (!hears) {
                return FakeWeb::Lost();
            }
            InitReq request;
            ReadJsonText(http.body, request);
            return {WebResult::success, 200, "", WriteJsonText(players.OnInit(request), JsonProfile::mapper)};
        });
        web.On("POST https://game/save", [this](const WebRequest& http) -> WebReply {
            if (!hears) {
                return FakeWeb::Lost();
            }
            ReadJsonText(http.body, last);
            return {WebResult::success, 200, "", WriteJsonText(players.OnSave(last), JsonProfile::mapper)};
        });
    }
    Players players{folder.Text() + "/server"};
    SaveReq last;
    bool hears = true;
};

TEST_CASE("what was played offline counts, although the server had seen a whole evening that the disk lost") {
    ServedGame test;
    test.Start();
    test.Earn(3);
    test.Earn(4);
    test.Pass(5);
    const auto save = test.folder.path / "PlayerProgress";
    const auto before = test.folder.path / "before";
    std::filesystem::copy_file(save, before);
    test.players.Push("100001", {.id = "gift", .name = "rewardItems", .data = JsonValue::Parse(R"({"coin":500})")});
    for (int i = 0; i < 100; ++i) {                    // never on the disk
        test.commands.ExecuteOrFail(TransferRewardsCommand({ItemReward(ItemId::bomb, 1)}, StatRewardType::levelWin));
        test.Pass(0.5f);
    }
    CHECK(test.player().items.GetCoins() == 507);
    test.sync.reset();
    std::filesystem::rename(before, save);
    test.hears = false;
    CHECK(test.Start() == "100001 with 7");
    test.Earn(1);
    test.sync.reset();
    test.hears = true;
    CHECK(test.Start() == "100001 with 8");
    test.Earn(1);
    test.Pass(5);
    CHECK(test.player().items.GetCoins() == 509);      // what was pushed comes again
    CHECK(test.Journal().empty());
    CHECK_FALSE(test.players.FoundDifferences());
    CHECK(std::filesystem::exists(test.folder.path / "server/100001.given-up"));
}

TEST_CASE("without a server there is no journal; one that is named later gets the whole state, but never over another one") {
    ServedGame test;
    const GameSettings withServer = GameSettings::Get(), without{.version = {2, 0, 0}};
    auto play = [&](const GameSettings& settings) {
        GameSettings::Set(settings);
        test.sync.reset();
        test.Start();
        test.commands.ExecuteOrFail(AdmSetCampaignProgressCommand{test.player().CampaignProgress() + 1});
        test.Earn(10);
        test.Pass(5);
        CHECK(test.Journal().empty());
    };
    auto there = [&] { return *test.players.SaveOf("100001").items.at(0).count; };
    play(without);
    play(withServer);
    CHECK(there() == 20);
    CHECK(test.questions == 0);
    play(without);
    play(withServer);
    CHECK(test.questions == 1);
    CHECK(there() == 40);
    play(withServer);
    CHECK(test.questions == 1);
    CHECK(there() == 50);
    CHECK_FALSE(test.players.FoundDifferences());
    CHECK(std::filesystem::exists(test.folder.path / "PlayerProgress.server"));
}

TEST_CASE("nobody is asked when the device only goes on from what the server has") {
    SyncGame test;
    test.SaveLocally(R"({"userId":"100001","language":"en","levels":[{"id":1,"complete":true}],"items":[{"id":"coin","count":7}]})");
    test.Init({.userId = "100001"});
    test.web.On("POST https://game/save", FakeWeb::Lost());
    test.Start();
    PlayerDto there = test.player().ToDtoWithoutJournal();
    test.Earn(1);
    test.sync.reset();
    test.Init({.time = TestGame::startSeconds * 1000 + 1, .userId = "100001", .progress = JsonHelper::SerializeToString(there)});
    CHECK(test.Start() == "100001 with 8");
    CHECK(test.questions == 0);
    CHECK(test.Journal().size() == 1);
}

TEST_CASE("a server out of a backup asks for what it has lost") {
    ServedGame test;
    test.Start();
    auto win = [&](int levels) {
        for (int i = 0; i < levels; ++i) {
            test.commands.ExecuteOrFail(AdmSetCampaignProgressCommand{test.player().CampaignProgress() + 1});
            test.Pass(2);
        }
    };
    win(3);
    const Players backup = test.players;
    win(3);
    CHECK(test.Journal().empty());
    test.players = backup;
    test.sync.reset();
    test.Start();
    CHECK(test.questions == 1);
    CHECK(test.player().CampaignProgress() == 6);
}

TEST_CASE("a new player on a known device takes nobody's place") {
    ServedGame test;
    test.Start();
    test.Earn(1);
    test.Pass(5);
    test.Earn(6);
    test.Pass(5);
    test.sync.reset();
    for (const char* name : {"PlayerProgress", "PlayerProgress.previous"}) {
        std::filesystem::remove(test.folder.path / name);
    }
    test.hears = false;
    test.Start();
    test.Earn(1);                                      // as the first one began
    test.sync.reset();
    test.hears = true;
    CHECK(test.Start() == "100001 with 7");
}

TEST_CASE("once a player is reset, the next start has the new one, whatever comes between") {
    struct { const char* what; std::function<void(ServedGame&)> between; } cases[] = {
        {"nothing", [](ServedGame&) {}},
        {"commands, and time for saves", [](ServedGame& test) { test.Earn(1), test.Pass(20), test.Earn(1), test.Pass(20); }},
        {"a lost connection", [](ServedGame& test) { test.hears = false, test.Earn(1), test.Pass(20), test.hears = true; }},
        {"a server that comes back", [](ServedGame& test) { test.hears = false, test.Pass(3), test.hears = true, test.Earn(1), test.Pass(20); }},
    };
    for (const auto& row : cases) {
        for (bool isUnderWay : {false, true}) {        // a save of the old player
            CAPTURE(row.what);
            CAPTURE(isUnderWay);
            ServedGame test;
            test.Start();
            test.Earn(7);
            test.Pass(isUnderWay ? 0.3f : 5);
            REQUIRE(test.changes.ResetPlayer());
            row.between(test);
            test.sync.reset();
            CHECK(test.Start() == "100001 with 0");
            test.Earn(1);
            test.Pass(5);
            CHECK(test.Journal().empty());
            CHECK_FALSE(test.players.FoundDifferences());
        }
    }
}

TEST_CASE("a reset that the disk refuses changes nothing") {
    ServedGame test;
    test.Start();
    test.Earn(7);
    const auto save = test.folder.path / "PlayerProgress";
    std::filesystem::create_directory(save.string() + ".tmp");                     // nothing can be written there
    CHECK_FALSE(test.changes.ResetPlayer());
    std::filesystem::remove(save.string() + ".tmp");
    test.Earn(1);
    test.Pass(5);
    test.sync.reset();
    CHECK(test.Start() == "100001 with 8");
    CHECK_FALSE(test.players.FoundDifferences());
}

TEST_CASE("the test server sees what no journal explains") {
    ServedGame test;
    Players& players = test.players;
    SaveReq& last = test.last;
    bool& hears = test.hears;
    CHECK(test.Start() == "new 100001 with 0");
    test.Earn(1);
    test.Pass(1);
    CHECK(test.Journal().empty());
    SaveReq old = last;

    hears = false;                                     // so long that entries are dropped
    for (int i = 0; i < 1200; ++i) {
        test.Earn(1);
    }
    CHECK(test.player().patchInfo.skippedPatchesCount == 200);
    hears = true;
    test.Pass(10);
    CHECK(test.Journal().empty());
    CHECK(test.player().patchInfo.skippedPatchesCount == 0);
    players.OnSave(old);                               // comes late: answered, not taken
    test.Earn(1);
    test.Pass(1);
    CHECK_FALSE(players.FoundDifferences());

    PlayerDto changed = JsonHelper::Deserialize<PlayerDto>(last.progress);
    changed.piggyBank.coins = 5000;
    last.progress = JsonHelper::SerializeToString(changed);
    last.signature = ProgressSignature::Sign(last.progress);
    players.OnSave(last);
    CHECK(players.FoundDifferences());
}

TEST_CASE("a state is safe once the game server has stored it") {
    SyncGame test;
    auto isSafe = [&] { return test.sync->IsSafe(test.sync->LatestState()); };
    test.SaveLocally(mine);
    test.web.On("POST https://game/init", FakeWeb::Lost());
    test.web.On("POST https://game/save", FakeWeb::Lost());
    test.Start();
    CHECK_FALSE(isSafe());                             // nobody knows what it has
    test.Earn(1);
    test.Pass(2);
    CHECK_FALSE(isSafe());

    SyncGame back;
    back.Init({.userId = "100001", .progress = theirs});
    back.SaveAnswer(taken, 2);
    back.Start();
    auto isBackSafe = [&] { return back.sync->IsSafe(back.sync->LatestState()); };
    CHECK(isBackSafe());
    back.Earn(1);
    back.Pass(1);
    CHECK_FALSE(isBackSafe());
    back.Pass(2);
    CHECK(isBackSafe());
}
