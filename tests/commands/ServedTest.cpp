#include "commands/families/Adm.h"
#include "commands/families/Bonuses.h"
#include "tests/commands/SyncGame.h"
#include "tools/gameserver/Players.h"

// A game and the test server, in the same process.
struct ServedGame : SyncGame {
    ServedGame() {
        web.On("POST https://game/init", [this](const WebRequest& http) -> WebReply {
            if (!isReachable) return FakeWeb::Lost();
            InitReq request;
            ReadJsonText(http.body, request);
            return {WebResult::success, 200, "", WriteJsonText(players.OnInit(request), JsonProfile::withNulls)};
        });
        web.On("POST https://game/save", [this](const WebRequest& http) -> WebReply {
            if (!isReachable) return FakeWeb::Lost();
            ReadJsonText(http.body, last);
            try {
                return {WebResult::success, 200, "", WriteJsonText(players.OnSave(last), JsonProfile::withNulls)};
            } catch (const OutdatedSave&) {
                return {WebResult::protocolError, 409, "", ""};
            }
        });
    }
    Players players{folder.Text() + "/server"};
    SaveReq last;
    bool isReachable = true;
};

// The progress after another device has continued it.
static std::string PlayedElsewhere(const std::string& progress) {
    PlayerDto player = DeserializeToDto(progress);
    player.items.at(0).count = 99;
    player.timeInGame += 30;
    player.patchInfo = PlayerPatchInfoDto{{JsonRaw{JsonHelper::SerializeToString(PlayerPatchDto{.id = 1, .diff = {"[]"}})}}, {}};
    return JsonHelper::SerializeToString(player);
}

TEST_CASE("Progress made offline isn't lost, even if the server has newer progress that the disk has lost") {
    ServedGame test;
    test.Start();
    test.commands.ExecuteOrFail(AdmSetCampaignProgressCommand{2});
    test.Earn(3);
    test.Earn(4);
    test.Pass(5);
    const auto save = test.folder.path / "PlayerProgress";
    const auto before = test.folder.path / "before";
    std::filesystem::copy_file(save, before);
    test.players.Push("100001", {.id = "gift", .name = "rewardItems", .data = JsonValue::Parse(R"({"coin":500})")});
    // The disk loses everything that happens in this loop, because `before` replaces the save afterwards.
    for (int i = 0; i < 100; ++i) {
        test.commands.ExecuteOrFail(TransferRewardsCommand({ItemReward(ItemId::bomb, 1)}, StatRewardType::levelWin));
        test.Pass(0.5f);
    }
    CHECK(test.player().items.GetCoins() == 507);
    test.sync.reset();
    std::filesystem::rename(before, save);
    test.isReachable = false;
    CHECK(test.Start() == "100001 with 7");
    test.Earn(1);
    test.sync.reset();
    test.isReachable = true;
    CHECK(test.Start() == "100001 with 8");
    CHECK(test.questions == 1);
    test.Earn(1);
    test.Pass(5);
    CHECK(test.player().items.GetCoins() == 509); // 7 + 1 + 1, and the server's gift of 500, which was sent again
    CHECK(test.Journal().empty());
    CHECK_FALSE(test.players.FoundDifferences());
}

TEST_CASE("The server restores what the disk has lost") {
    ServedGame test;
    test.Start();
    test.commands.ExecuteOrFail(AdmSetCampaignProgressCommand{2}); // without a won level, the game would never ask which progress counts
    for (int i = 0; i < 3; ++i) {
        test.Earn(1);
        test.Pass(5);
    }
    test.sync.reset();
    std::ofstream(test.folder.path / "PlayerProgress") << "damaged"; // the previous save replaces it
    CHECK(test.Start() == "100001 with 3");
    CHECK(test.questions == 0);
}

TEST_CASE("Without a server there is no journal; a server that is added later gets the whole state, but never loses its own") {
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

TEST_CASE("The player isn't asked if the device only continues the server's progress") {
    // The id of the last journal entry that the server has stored. 0: there is none. The other id is far too high, because ids
    // are made from the time, and the device's clock was wrong.
    for (const int64_t entry : {0LL, 999'999'999'999'999LL}) {
        CAPTURE(entry);
        SyncGame test;
        FileUtils::WriteAllText((test.folder.path / "ServerAnswers").string(), fmt::format(R"({{"entry":{}}})", entry));
        test.SaveLocally(R"({"userId":"100001","language":"en","levels":[{"id":1,"complete":true}],"items":[{"id":"coin","count":7}]})");
        InitResp answer{.userId = "100001"};
        test.InitEachTime(answer);
        test.web.On("POST https://game/save", FakeWeb::Lost());
        test.Start();
        answer.progress = JsonHelper::SerializeToString(test.player().ToDtoWithoutJournal());
        test.Pass(1);
        test.Earn(1);
        test.sync.reset();
        CHECK(test.Start() == "100001 with 8");
        CHECK(test.questions == 0);
        CHECK(test.Journal().size() == 1);
    }
}

TEST_CASE("The player isn't asked if a power cut has emptied the notes about the server's answers") {
    ServedGame test;
    test.Start();
    test.commands.ExecuteOrFail(AdmSetCampaignProgressCommand{2});
    test.Earn(3);
    test.Pass(5);
    test.isReachable = false;
    test.Earn(4);
    test.Pass(1);
    test.sync.reset();
    FileUtils::WriteAllText((test.folder.path / "ServerAnswers").string(), "");
    test.isReachable = true;
    CHECK(test.Start() == "100001 with 7");
    CHECK(test.questions == 0);
}

TEST_CASE("A player who has played on two devices is asked, even if this device's clock was fast before") {
    SyncGame test;
    FileUtils::WriteAllText((test.folder.path / "ServerAnswers").string(), R"({"entry":999999999999999,"played":60})");
    test.SaveLocally(R"({"userId":"100001","timeInGame":60,"levels":[{"id":1,"complete":true}],"items":[{"id":"coin","count":7}]})");
    test.web.On("POST https://game/init", FakeWeb::Lost());
    test.Init({.userId = "100001",
               .progress = R"({"timeInGame":900,"levels":[{"id":1,"complete":true}],"items":[{"id":"bomb","count":1}],"lives":{}})"});
    test.Start();
    test.Pass(1);
    test.Earn(1);
    test.sync.reset();
    CHECK(test.Start() == "100001 with 8");
    CHECK(test.questions == 1);
}

TEST_CASE("An open game never overwrites what another device has saved, and only a player with two devices is asked") {
    struct Meanwhile {
        std::string what;
        std::function<void(SyncGame&, InitResp& answer, const std::string& yesterday)> happens;
        int coinsThere, questions;
    } const cases[] = {
        {"nothing", [](auto&, auto&, auto&) {}, 8, 0},
        {"another device has saved", [](auto&, auto& answer, auto&) { answer.progress = PlayedElsewhere(*answer.progress); }, 99, 1},
        {"the server was restored from a backup", [](auto&, auto& answer, auto& yesterday) { answer.progress = yesterday; }, 8, 0},
        {"the server has lost everything", [](auto&, auto& answer, auto&) { answer.progress.reset(); }, 8, 0},
        {"the server demands an update", [](auto&, auto& answer, auto&) { answer.updatePopup = {.blockApp = true}; }, 8, 0},
        {"the clock was set back", [](auto& test, auto&, auto&) { test.SetNow(DateTime::FromUnixSeconds(1'600'000'000)); }, 8, 0},
    };
    for (const Meanwhile& meanwhile : cases) {
        for (const bool isInNetwork : {false, true}) {
            CAPTURE(meanwhile.what);
            CAPTURE(isInNetwork);
            SyncGame test;
            if (isInNetwork) test.platform = PlatformImpl({.webgl = true}, JsUserDataDto{.platform = "vk", .vk = VkDataDto()}, true);
            InitResp answer{.userId = "100001"}; // the server's reply; each save below replaces its `progress`
            test.InitEachTime(answer);
            test.web.On("POST https://game/save", [&](const WebRequest& http) -> WebReply {
                answer.progress = JsonValue::Parse(http.body)["progress"].Text();
                return {WebResult::success, 200, "", fmt::format(R"({{"time":{}}})", TestGame::startSeconds * 1000 + ++test.answers)};
            });
            test.Start();
            int messages = 0;
            test.sync->onOtherProgress = [&] { ++messages; };
            test.commands.ExecuteOrFail(AdmSetCampaignProgressCommand{2});
            test.Pass(1);
            const std::string yesterday = *answer.progress;
            for (int i = 0; i < 10; ++i) { // a long level
                test.Pass(20);
                test.sync->NotePress();
            }
            test.Earn(7);
            test.Pass(1);
            CHECK(test.Paths() == Paths{"/init", "/save", "/save"});
            meanwhile.happens(test, answer, yesterday);
            test.Pass(60);
            test.Earn(1);
            test.Pass(10);
            CHECK(DeserializeToDto(*answer.progress).items[0].count == meanwhile.coinsThere);
            CHECK(messages == meanwhile.questions);
            test.sync.reset();
            answer.updatePopup.reset(); // the player has installed the update
            CHECK(test.Start() == "100001 with 8");
            CHECK(test.questions == meanwhile.questions);
        }
    }
}

TEST_CASE("A server that counts its saves refuses one from a device that doesn't know the newest") {
    ServedGame test;
    test.Start();
    test.commands.ExecuteOrFail(AdmSetCampaignProgressCommand{2});
    test.Earn(7);
    test.Pass(1);
    SaveReq other = test.last;
    other.progress = PlayedElsewhere(other.progress);
    other.signature = ProgressSignature::Sign(other.progress);
    other.revision.reset(); // an old version of the game sends no revision
    test.players.OnSave(other);
    test.Earn(1);
    test.Pass(20);
    CHECK(test.players.SaveOf("100001").items.at(0).count == 99);
    test.sync.reset();
    CHECK(test.Start() == "100001 with 8");
    CHECK(test.questions == 1);
}

TEST_CASE("If another device was only opened, the next save arrives within two seconds") {
    ServedGame test;
    test.Start();
    test.Earn(7);
    test.Pass(1);
    SaveReq other = test.last; // another device was only started, so it sends the same progress
    other.revision.reset();
    test.players.OnSave(other);
    test.Earn(1);
    test.Pass(2);
    CHECK(test.players.SaveOf("100001").items.at(0).count == 8);
    CHECK(test.Paths() == Paths{"/init", "/save", "/save", "/save", "/save", "/init", "/save"});
}

TEST_CASE("If a server was restored from a backup, the player decides which progress counts") {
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

TEST_CASE("A new player on a known device never replaces the old one") {
    ServedGame test;
    test.Start();
    test.Earn(1);
    test.Pass(5);
    test.Earn(6);
    test.Pass(5);
    test.sync.reset();
    for (const char* name : {"PlayerProgress", "PlayerProgress.previous"}) std::filesystem::remove(test.folder.path / name);
    test.isReachable = false;
    test.Start();
    // The old player's first change was the same. Even so, the new progress must not count as a continuation of the old.
    test.Earn(1);
    test.sync.reset();
    test.isReachable = true;
    CHECK(test.Start() == "100001 with 7");
}

TEST_CASE("After a reset the next start has the new player, whatever happens in between") {
    struct {
        const char* what;
        std::function<void(ServedGame&)> between;
    } cases[] = {
        {"nothing", [](ServedGame&) {}},
        {"commands, and time for saves", [](ServedGame& test) { test.Earn(1), test.Pass(20), test.Earn(1), test.Pass(20); }},
        {"a lost connection", [](ServedGame& test) { test.isReachable = false, test.Earn(1), test.Pass(20), test.isReachable = true; }},
        {"a server that comes back",
         [](ServedGame& test) { test.isReachable = false, test.Pass(3), test.isReachable = true, test.Earn(1), test.Pass(20); }},
    };
    for (const auto& row : cases) {
        for (bool isUnderWay : {false, true}) { // whether a save of the old player is still being sent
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

TEST_CASE("A reset that can't be written to the disk changes nothing") {
    ServedGame test;
    test.Start();
    test.Earn(7);
    const auto save = test.folder.path / "PlayerProgress";
    std::filesystem::create_directory(save.string() + ".tmp"); // so that nothing can be written there
    CHECK_FALSE(test.changes.ResetPlayer());
    std::filesystem::remove(save.string() + ".tmp");
    test.Earn(1);
    test.Pass(5);
    test.sync.reset();
    CHECK(test.Start() == "100001 with 8");
    CHECK_FALSE(test.players.FoundDifferences());
}

TEST_CASE("The test server finds changes that no journal entry explains") {
    ServedGame test;
    Players& players = test.players;
    SaveReq& last = test.last;
    bool& isReachable = test.isReachable;
    CHECK(test.Start() == "new 100001 with 0");
    test.Earn(1);
    test.Pass(1);
    CHECK(test.Journal().empty());
    SaveReq old = last;

    isReachable = false; // the server is away for so long that entries of the journal are dropped
    for (int i = 0; i < 1200; ++i) test.Earn(1);
    CHECK(test.player().patchInfo.skippedPatchesCount == 200);
    isReachable = true;
    test.Pass(10);
    CHECK(test.Journal().empty());
    CHECK(test.player().patchInfo.skippedPatchesCount == 0);
    CHECK_THROWS_AS(players.OnSave(old), OutdatedSave); // a save that arrives late
    test.Earn(1);
    test.Pass(1);
    CHECK_FALSE(players.FoundDifferences());

    PlayerDto changed = JsonHelper::Deserialize<PlayerDto>(last.progress);
    changed.piggyBank.coins = 5000;
    last.progress = JsonHelper::SerializeToString(changed);
    last.signature = ProgressSignature::Sign(last.progress);
    last.revision.reset();
    players.OnSave(last);
    CHECK(players.FoundDifferences());
}

TEST_CASE("A state is safe once the game server has stored it") {
    SyncGame test;
    auto isSafe = [&] { return test.sync->IsSafe(test.sync->LatestState()); };
    test.SaveLocally(mine);
    test.web.On("POST https://game/init", FakeWeb::Lost());
    test.web.On("POST https://game/save", FakeWeb::Lost());
    test.Start();
    CHECK_FALSE(isSafe()); // the server's state is unknown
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
