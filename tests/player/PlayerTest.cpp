#include "tests/helpers/WithSettings.h"
#include "tests/player/TestPlayer.h"

static const std::string newPlayer =
    R"({"userId":"u1","versionInit":"2.0.0","versionCurrent":"2.0.0","timeInGame":0,"lastVisitActionDate":0,)"
    R"("patchInfo":{"patches":[]},"language":"en","items":[],"lives":{"livesRefillTimeEnd":0,)"
    R"("townLives":[{"livesRefillTimeEnd":0},{"livesRefillTimeEnd":0}]},"sagaLoop":0,"levels":[],)"
    R"("levelStats":{"lastPlayed":{"num":0,"version":0}},"buildings":[{"id":0,"stateId":2},{"id":1,"stateId":1}],)"
    R"("towns":{"activeTownId":1,"towns":[{"id":1,"regionId":0}]},"settings":{"musicMuted":false,"soundsMuted":false},)"
    R"("facebook":{},"tracking":{},"tutorial":{},"dailyGift":{},"bundleEvents":{"events":[]},"piggyBank":{"coins":0},)"
    R"("tournaments":{},"social":{}})";

TEST_CASE("A new player is saved with exactly the bytes that older clients and the server expect") {
    const WithSettings version([](GameSettings& settings) { settings.version = {2, 0, 0}; });
    CHECK(TestPlayer().Json() == newPlayer);
    CHECK(TestPlayer(newPlayer).Json() == newPlayer);
}

// Each line: members in a save, and how the same members are written again.
TEST_CASE("A save is written in its shortest form, and old forms are replaced by new ones") {
    const char* cases[][2] = {
        // unchanged
        {R"("items":[{"id":"coin","count":120},{"id":"bomb","infiniteTimeEnd":1700009000},{"id":"ofTomorrow","count":3}])", nullptr},
        {R"("levels":[{"id":3,"complete":true,"attempts":2,"sagaLoop":1},{"id":1,"complete":false,"attempts":0}])", nullptr},
        {R"("lives":{"livesRefillTimeEnd":77,"unlimitedLivesTimeEnd":99,"townLives":[{"livesRefillTimeEnd":77},{"livesRefillTimeEnd":88,"extraLives":3}]})",
         nullptr},
        {R"("levelStats":{"lastPlayed":{"eventId":5,"num":7,"version":3,"loop":2}})", nullptr},
        {R"("facebook":{"loginRewarded":true,"user":{"id":"7","friends":[null,1.5]}})", nullptr},
        {R"("facebook":{"user":7})", R"("facebook":{})"},
        {R"("tracking":{"advertisingId":"a","trackingEnabled":true,"playGamesUserId":"p","igShortcutCreated":true,"firstPurchaseProgress":9,"isAcceptedGDPR":true})",
         nullptr},
        {R"("tutorial":{"materialSearchOpenedBefore":true,"houseComixShown":[3],"townComixShown":[2],"bombOpening":true,"backToFirstTown":true,"levelTutorsShown":["swap"]})",
         nullptr},
        {R"("dailyGift":{"openedTime":638500000000000000},"returnGift":{"needReward":true})", nullptr},
        {R"("serverCommands":{"executed":["a","b"]},"piggyBank":{"coins":40},"levelOfTheDay":{"activeStep":2})", nullptr},
        {R"("social":{"nick":"Ада","avatarEmbedded":49},"rateUs":{"lastDelayTime":5,"delayedTimes":1,"prevLevel":30})", nullptr},
        {R"("giftLink":{"received1":"spring","received1TimeMillis":12},"wheelOfFortune":{"progress":4,"payerSpinCountLastDay":2,"payerLastSpinTime":99})",
         nullptr},
        {R"("inAppProducts":{"delayed":[{"purchaseId":1,"productId":"x","orderId":"o","localizedPrice":4.90}]},"abTests":{"testId":8,"cohort":2})",
         nullptr},
        {R"("roomDecors":{"rooms":[{"id":1,"activated":1700000000123,"state":2,"steps":[1,0,3]}]},"woodenLives":{"welcomePopupShown":true})",
         nullptr},
        {R"("tournaments":{"persistent":[{"kind":1,"leagueNum":3,"nextLeagueAdd":-1}],"active":[{"id":17,"groupId":4,"score":9,"position":2,"oldGroupScore":1}]})",
         nullptr},
        {R"("patchInfo":{"patches":[{"id":1,"parent":0,"ts":5,"cmd":"c","cmdArgs":"","diff":[{"op":"add","path":"/a","value":null}],"cv":"2.0.0","platform":"android","snapshot":"{}"}],"skippedPatchesCount":2})",
         nullptr},
        // defaults are left out
        {R"("items":[{"id":"coin","count":0},{"id":"bomb","count":2}])", R"("items":[{"id":"bomb","count":2}])"},
        {R"("abTests":{"testId":0},"levelOfTheDay":{"activeStep":0},"roomDecors":{"rooms":[]},"social":{})", R"("social":{})"},
        {R"("social":{"avatarEmbedded":50})", R"("social":{"avatarEmbedded":1})"},
        {R"("language":"RU")", R"("language":"ru")"},
        // written by older clients in another form
        {R"("tracking":{"isPayer":true})", R"("tracking":{"firstPurchaseProgress":1})"},
        {R"("tutorial":{"newHouseComixShown":{"3":true,"5":false},"houseComixShown":[7]})", R"("tutorial":{"houseComixShown":[3]})"},
        {R"("lives":{"livesRefillTimeEnd":77,"extraLives":2})",
         R"("lives":{"livesRefillTimeEnd":77,"extraLives":2,"townLives":[{"livesRefillTimeEnd":77,"extraLives":2},{"livesRefillTimeEnd":0}]})"},
        {R"("regions":{"1":true,"4":false})", R"("towns":{"activeTownId":1,"towns":[{"id":1,"regionId":5}]})"},
        {R"("regions2":[0,3])", R"("towns":{"activeTownId":1,"towns":[{"id":1,"regionId":4}]})"},
        {R"("town":{"regionId":3})", R"("towns":{"activeTownId":1,"towns":[{"id":1,"regionId":3}]})"},
        {R"("regions2":[0,3],"town":{"randomBuildingIdAtTheEnd":2})",
         R"("towns":{"activeTownId":1,"towns":[{"id":1,"regionId":4,"randomBuildingIdAtTheEnd":2}]})"},
        {R"("sagaLoop":4)", R"("sagaLoop":0,"levels":[])"},
        {R"("towns":{"activeTownId":5,"towns":[{"id":1},{"id":2,"regionId":3}]})",
         R"("towns":{"activeTownId":2,"towns":[{"id":1,"regionId":0},{"id":2,"regionId":3}]})"},
        {R"("towns":{"activeTownId":2})", R"("towns":{"activeTownId":1,"towns":[{"id":1,"regionId":0}]})"},
    };
    for (auto [saved, expected] : cases) {
        INFO(saved);
        std::string written = TestPlayer(fmt::format("{{\"userId\":\"u1\",{}}}", saved)).Json();
        CHECK_MESSAGE(written.contains(expected ? expected : saved), written);
    }
}

// Gives each member of a record, at any depth, a value that isn't its default.
struct Filler {
    int number = 0;
    void Fill(bool& value) { value = true; }
    void Fill(std::string& value) { value = std::to_string(++number); }
    void Fill(Decimal& value) { value = Decimal::Parse("4.90"); }
    void Fill(JsonValue& value) { value = JsonValue::Parse(R"({"id":"7"})"); }
    void Fill(JsonRaw& value) { value.text = "{}"; }
    template<std::integral T> void Fill(T& value) { value = static_cast<T>(++number); }
    template<class T> void Fill(std::optional<T>& value) { Fill(value.emplace()); }
    template<class T> void Fill(std::vector<T>& value) { Fill(value.emplace_back()); }
    template<class Value> void Fill(OrderedMap<int, Value>& map) { Fill(map[++number]); }
    template<HasFields Record> void Fill(Record& record) {
        Record::EachField(record, [this](FieldKey, auto& member) { this->Fill(member); });
    }
};

TEST_CASE("Every member of a save is still there after the next save") {
    PlayerDto all;
    Filler().Fill(all);
    // Only some values are possible in these members.
    all.versionInit = all.versionCurrent = "2.0.0";
    all.language = "ru";
    all.social.avatarEmbedded = 7;
    all.lives.townLives->push_back({88, 4});
    std::tie(all.lives.livesRefillTimeEnd, all.lives.extraLives) = std::tuple(77, 3);
    all.lives.townLives->front() = {77, 3};
    all.buildings = {{0, 2, 5, 1, 2, 3}, {1, 1, 6, 1, 2, 3}};
    all.towns = {1, {{1, 3, 2}}};
    all.bundleEvents.events[0].levelOfTheDay->stepState = 2;
    all.bundleEvents.events[0].attempts2 = OrderedMap<int, JsonValue>::FromEntries({{3, 2}});
    all.roomDecors->rooms[0].state = 2;
    // Only old saves have these.
    all.tracking.isPayer.reset();
    all.tutorial.newHouseComixShown.reset();
    all.bundleEvents.events[0].attempts.reset();
    all.regions.reset(), all.regions2.reset(), all.town.reset(), all.patchInfo.reset();

    const JsonValue saved = JsonHelper::ToTree(all), again = JsonValue::Parse(TestPlayer(saved.ToText()).Json());
    for (auto& [name, value] : saved.Members()) CHECK_MESSAGE(again[name].ToText() == value.ToText(), name);
}

TEST_CASE("A record that is duplicated or unknown doesn't affect the rest of the player") {
    TestPlayer test(R"({"userId":"u1","items":[{"id":"coin","count":5}],
        "towns":{"towns":[{"id":1,"regionId":2},{"id":1,"regionId":7},{"id":9}]},
        "buildings":[{"id":0,"stateId":2,"levelsPassed":4},{"id":0,"stateId":2},{"id":99,"stateId":2},{"id":1,"stateId":1}],
        "bundleEvents":{"events":[{"id":3,"activated":1,"finished":true},{"id":3,"activated":2}]}})");
    CHECK(test.player.items.GetCoins() == 5);
    CHECK(test.player.towns.FirstTown().regionId == 2);
    CHECK(test.player.towns.All().size() == 1);
    CHECK(test.player.buildings.GetById(0).levelsPassed == 4);
    CHECK(test.player.buildings.AllBuildings().size() == 2);
    CHECK(test.player.bundleEvents.Get(3).finished);
}

TEST_CASE("An unknown language is replaced by that of the platform") {
    TestPlayer test;
    CHECK(Player::ParseLang(test.platform, "xx") == LangUtils::GetSystemLanguage());
    CHECK(test.log == TestPlayer::Lines{"PlayerSettings lang parse error: xx"});
    test.platform.isDrg = true;
    CHECK(Player::ParseLang(test.platform, std::nullopt) == Lang::lv);
    test.platform.isVk = true;
    CHECK(Player::ParseLang(test.platform, std::nullopt) == Lang::ru);
    CHECK(LangUtils::LangFromSystemLanguage("uk_UA.UTF-8") == Lang::ru);
    CHECK(LangUtils::LangFromSystemLanguage("de") == Lang::de);
    CHECK(LangUtils::LangFromSystemLanguage("pt_BR") == Lang::en);
}

TEST_CASE("The last ten server commands are remembered") {
    PlayerServerCommands commands;
    for (int i = 1; i <= 11; ++i) commands.Add(fmt::format("a{}", i));
    CHECK(!commands.IsExecuted("a1"));
    CHECK(commands.executed.size() == 10);
    CHECK_THROWS_WITH_AS(commands.Add("a5"), "Already executed this command", InvalidOperationError);
    CHECK(commands.executed.back() == "a11");
}

TEST_CASE("The daily gift is available again after eighteen hours of the device's clock") {
    PlayerDailyGift gift;
    CHECK(gift.GetNextGiftTime() == DateTime());
    gift.openedTime = DateTime::Of(2026, 3, 1, 9);
    CHECK(gift.GetNextGiftTime() == DateTime::Of(2026, 3, 2, 3));
}

TEST_CASE("The next level is the first one that isn't won; if all are won, it is the one after the last in the list") {
    struct {
        std::vector<std::pair<int, bool>> levels;
        int next;
    } cases[] = {{{}, 1}, {{{1, true}, {2, true}, {3, false}}, 3}, {{{1, true}, {2, true}, {3, true}}, 4}, {{{3, true}, {1, true}}, 2}};
    for (const auto& [played, next] : cases) {
        PlayerZqLevels levels;
        for (auto [number, complete] : played) levels.AddAsNew(number).complete = complete;
        CHECK(levels.NextLevelNumber() == next);
    }
}

TEST_CASE("A won level belongs to the latest pass through the campaign") {
    PlayerZqLevels levels;
    levels.AddAsNew(3).sagaLoop = 2;
    levels.AddAsNew(7);
    levels.SetSagaLoop(7, 0);
    CHECK(levels.Get(7)->sagaLoop == 2);
    levels.SetSagaLoop(7, 3);
    CHECK(levels.Get(7)->sagaLoop == 3);
}

TEST_CASE("A level that was won in three passes through the campaign counts as three won levels") {
    TestPlayer test;
    test.player.levels.AddAsNew(1).complete = true;
    test.player.levels.AddAsNew(2).complete = true;
    test.player.levels.Get(2)->sagaLoop = 2;
    test.player.levels.AddAsNew(3);
    CHECK(test.player.WonLevels() == 4);
}

TEST_CASE("Ten won levels open the first room, and the town points at it until it was entered") {
    TestPlayer test;
    for (int level = 1; level <= 9; ++level) test.player.levels.MarkAsWon(test.player.levels.AddAsNew(level).levelNum);
    CHECK_FALSE(RoomDecors::IsFirstRoomAvailable(test.player));
    CHECK_FALSE(RoomDecors::IsNeedToShowTutorialInTown(test.player));
    test.player.levels.MarkAsWon(test.player.levels.AddAsNew(10).levelNum);
    CHECK(RoomDecors::IsFirstRoomAvailable(test.player));
    CHECK(RoomDecors::IsNeedToShowTutorialInTown(test.player));
    test.player.roomDecors.CreateRoomDecor(1, DateTime()).state = RoomDecorState::endedTimeout;
    CHECK_FALSE(RoomDecors::IsNeedToShowTutorialInTown(test.player));
}

TEST_CASE("A decorated room lasts a week, and then the next one opens") {
    PlayerRoomDecors rooms;
    CHECK(rooms.GetNextNewRoomId() == 1);
    PlayerRoomDecor& room = rooms.CreateRoomDecor(1, DateTime::Of(2026, 3, 1, 12));
    CHECK(!rooms.GetNextNewRoomId());
    CHECK(room.GetEndTime() == DateTime::Of(2026, 3, 8, 12));
    room.SetStepVariant(4, 2);
    CHECK(room.steps == std::vector{0, 0, 0, 0, 2});
    CHECK(room.CompletedStepCount() == 1);
    CHECK(room.GetStepVariant(4) == 2);
    CHECK(room.GetStepVariant(10) == 0);
    room.state = RoomDecorState::endedComplete;
    CHECK(rooms.GetNextNewRoomId() == 2);
    CHECK_THROWS_WITH_AS(rooms.CreateRoomDecor(1, DateTime()), "Room 1 already exists", InvalidOperationError);
    CHECK_THROWS_WITH_AS(rooms.GetByIdOrFail(2), "Room 2 not found", InvalidOperationError);
}
