#include "analytics/JsGoogleAnalytics.h"
#include "analytics/SdkManager.h"
#include "analytics/UserAnalyticsManagerImpl.h"
#include "commands/families/Purchases.h"
#include "commands/families/Settings.h"
#include "commands/sync/SyncProgressManager.h"
#include "tests/analytics/ReportsWorld.h"
#include "tests/helpers/WithSettings.h"

struct SlowOnlineServices : OnlineServicesSdk {
    bool fails = false;
    Task<> Initialize(std::string) override {
        co_await Seconds(1);
        if (fails) throw Error("no answer");
    }
};
struct PickyCrashReports : CrashReportsSdk {
    std::function<bool(const LogLine&)> takesToo;
    std::string user;
    void Start(const std::string&, const std::string&, std::function<bool(const LogLine&)> filter) override {
        takesToo = std::move(filter);
    }
    void SetUser(const std::string& userId, const std::string& socialUserId) override { user = userId + " " + socialUserId; }
};
struct HeardAttribution : AttributionSdk {
    std::string told;
    void SetCustomerUserId(const std::string& id) override { told += "[" + id + "]"; }
    void SendEvent(const std::string& name, const std::map<std::string, std::string>&) override { told += name + " "; }
};
struct HeardFirebase : FirebaseSdk {
    std::string status = "available";
    int count = 0, last = 0;
    Task<std::string> CheckDependencies() override {
        co_await Seconds(1);
        co_return status;
    }
    void LogEvent(const FirebaseEvent& event) override { ++count, last = event.value; }
};

TEST_CASE("Third-party services get no data before the player has given consent, and afterwards the first 30 events that were waiting") {
    ScreensWorld world(R"("lastVisitActionDate":1700000000000)"); // an earlier visit, without consent
    auto attribution = std::make_shared<HeardAttribution>();
    auto firebase = std::make_shared<HeardFirebase>();
    world.app.Register<AttributionSdk>(attribution);
    auto crashReports = std::make_shared<PickyCrashReports>();
    world.app.Register<FirebaseSdk>(firebase);
    world.app.Register<CrashReportsSdk>(crashReports);
    world.app.Register<OnlineServicesSdk>(std::make_shared<SlowOnlineServices>());
    HttpClient http(world.player.folder.Text());
    SyncProgressManager sync(world.player.platform, world.player.folder.Text(), world.player.save, http);
    sync.socialUserId = "vk7";
    world.app.sync = &sync;
    SdkManager sdks(world.app);
    int ready = 0;
    sdks.WhenReady([&] { ++ready; });
    sdks.OnPlayerLoaded();
    for (int i = 1; i <= 31; ++i) sdks.LogEvent({"earn_virtual_currency", "virtual_currency_name", i});
    world.Run(5);
    CHECK(attribution->told == "");
    CHECK(ready == 0);
    world.player.commands.ExecuteOrFail(SetAcceptedGDPRCommand());
    world.Run(2);
    CHECK(attribution->told == "[u1]first_open af_login ");
    CHECK(firebase->count == 30);
    CHECK(firebase->last == 30);
    CHECK(ready == 1);
    sdks.WhenReady([&] { ++ready; });
    CHECK(ready == 2);
    CHECK(crashReports->user == "u1 vk7");
    CHECK(crashReports->takesToo({LogLevel::warning, "ZideroReveRurori", "Cannot add offer"}));
    CHECK_FALSE(crashReports->takesToo({LogLevel::info, "ZideroReveRurori", "Cannot add offer"}));
}

TEST_CASE("A phone tells its advertising id only if the player has given consent") {
    struct Phone : AdvertisingIdSdk {
        OnAnswer answer;
        bool Request(OnAnswer onAnswer) override {
            answer = std::move(onAnswer);
            return true;
        }
    };
    for (bool says : {false, true}) {
        CAPTURE(says);
        ReportsWorld world(says, false);
        auto phone = std::make_shared<Phone>();
        world.app.Register<AdvertisingIdSdk>(phone);
        std::string told;
        CHECK(world.stats->RequestAdvertisingId([&](const std::string& id, bool, const std::string&) { told = id; }) == says);
        if (phone->answer) phone->answer("some-id", true, "");
        CHECK(told == (says ? "some-id" : ""));
        world.stats.reset();
        world.app.services.clear();
        if (phone->answer) phone->answer("later", true, ""); // an answer after the game was closed
        CHECK(told != "later");
    }
}

TEST_CASE("Services that fail to start don't affect anything else") {
    ScreensWorld world(R"("tracking":{"isAcceptedGDPR":true})");
    auto online = std::make_shared<SlowOnlineServices>();
    auto firebase = std::make_shared<HeardFirebase>();
    online->fails = true;
    firebase->status = "disabled";
    world.app.Register<OnlineServicesSdk>(online);
    world.app.Register<FirebaseSdk>(firebase);
    SdkManager sdks(world.app);
    sdks.WhenReady([] { FAIL_CHECK("they never came"); });
    world.Run(2);
    sdks.LogEvent({"level_up"});
    CHECK(firebase->count == 0);
    CHECK(world.TakeErrors().size() == 2);
}

TEST_CASE("After consent, the server is asked how much the player has spent until it replies, and all callers are notified") {
    static const std::string url = "GET https://all/api/v1/app/zq/user/u1/lifetime";
    struct {
        WebReply answer;
        bool isKnown;
    } const cases[] = {{{.body = R"({"avgGrossUsd":2.5,"lastPurchaseDate":"2024-05-01T12:00:00"})"}, true},
                       {{.body = R"({"lastPurchaseDate":"2024-05-01 12:00:00"})"}, true},
                       {{.body = R"({"lastPurchaseDate":null})"}, true},
                       {{.body = "<html>"}, false},
                       {{.body = R"({"lastPurchaseDate":"yesterday"})"}, false},
                       {{.status = 404}, false}};
    for (auto& [answer, isKnown] : cases) {
        CAPTURE(answer.body);
        ReportsWorld world(false);
        world.web.On(url, answer);
        world.web.On(url, {.body = "{}"});
        UserAnalyticsManagerImpl profiles(world.app);
        int told = 0;
        {
            Owner gone;
            profiles.GetDataOnReady(&gone, [](auto&) { FAIL_CHECK("its owner is gone"); });
        }
        profiles.GetDataOnReady(&profiles, [&](auto&) { ++told; });
        world.Run(1);
        CHECK(world.web.requests.empty());
        world.player.commands.ExecuteOrFail(SetAcceptedGDPRCommand());
        world.Run(1);
        CHECK(told == isKnown);
        CHECK((profiles.GetCachedPlayerInfo() != nullptr) == isKnown);
        const std::string says = isKnown ? "Data loaded successfully" : "Unable to load player data";
        CHECK(std::ranges::any_of(world.lines, [&](auto& line) { return line.find(says) != std::string::npos; }));
        if (isKnown && answer.body.find("2024") != std::string::npos)
            CHECK(profiles.GetCachedPlayerInfo()->GetLastPurchaseDate() == DateTime::Of(2024, 5, 1, 12));
        // A known profile is returned immediately. Otherwise it is requested again, and both waiting callers get the reply.
        profiles.GetDataOnReady(&profiles, [&](auto&) { ++told; });
        world.Run(1);
        CHECK(told == 2);
    }
    // There is no server, or one without https, which mustn't get the player's id.
    for (const std::string server : {"", "http://all"}) {
        ReportsWorld offline(true, false);
        const WithSettings own([&](GameSettings& settings) { settings.profilesServer = server; });
        UserAnalyticsManagerImpl profiles(offline.app);
        offline.Run(0.1f);
        REQUIRE(profiles.GetCachedPlayerInfo());
        CHECK_FALSE(profiles.GetCachedPlayerInfo()->lastPurchaseDate);
        CHECK(offline.web.requests.empty());
        CHECK(offline.TakeErrors().size() == !server.empty());
    }
}

TEST_CASE("The page around a web build is notified of two levels and of purchases") {
    struct Page : PageAnalytics {
        std::vector<std::string> told;
        void Send(const std::string& event, const JsonValue& parameters) override { told.push_back(event + parameters.ToText()); }
    };
    ScreensWorld world;
    auto page = std::make_shared<Page>();
    world.app.Register<PageAnalytics>(page);
    const SimpleProduct pack{.inAppProductId = "pack", .isoCurrencyCode = "EUR", .localizedPrice = Decimal::Parse("1.99"), .orderId = "o"};
    JsGoogleAnalytics::TrackPurchase(world.app, pack);
    CHECK(page->told.empty());
    world.player.platform.isFb = true;
    for (int level : {9, 10, 11, 23}) JsGoogleAnalytics::TrackLevelUp(world.app, level);
    JsGoogleAnalytics::TrackPurchase(world.app, pack);
    CHECK(page->told ==
          std::vector<std::string>{R"(level_up{"level":10})", R"(level_up{"level":23})",
                                   R"(purchase{"currency":"EUR","transaction_id":"o","value":1.99,"items":[{"item_id":"pack"}]})"});
}
