#include <filesystem>
#include <set>
#include "commands/families/Settings.h"
#include "engine/files/AtomicWrite.h"
#include "engine/files/Preferences.h"
#include "tests/analytics/ReportsWorld.h"
#include "tests/helpers/WithSettings.h"

TEST_CASE("A report is sent to both services, with a number and a uuid of its own for each") {
    ReportsWorld world;
    world.web.On(pushUrl, {.body = "{}"});
    world.web.On(offersUrl, {.body = "{}"});
    world.stats->OnChangeActiveTown(2);
    world.stats->OnChangeActiveTown(1);
    world.Run(1.5f);
    const auto own = world.Sent(pushUrl), offers = world.Sent(offersUrl);
    REQUIRE(own.size() == 2);
    REQUIRE(offers.size() == 2);
    CHECK(own[0]["eventData"] == JsonValue::Object({{"townId", 2}}));
    CHECK(own[0]["playerId"].Text() == "u1");
    CHECK(world.web.requests[0].timeoutSeconds == 60);
    CHECK(own[0].Find("deviceId") == nullptr);
    CHECK(own[1]["eventId"].Integer() == own[0]["eventId"].Integer() + 1);
    CHECK(own[0]["uuid"].Text() != offers[0]["uuid"].Text());
    CHECK(own[0]["launchId"] == offers[1]["launchId"]);
    CHECK(std::filesystem::directory_iterator(world.Folder("stat2"))->path().filename() == "current"); // nothing is waiting any more
}

TEST_CASE("Until the player has given consent, nothing is written or sent; then everything is, in order") {
    ReportsWorld world(false);
    world.stats->OnAppActivityLaunch();
    for (int town : {1, 2, 3}) world.stats->OnChangeActiveTown(town);
    CHECK(world.stats->TrackGameplayMarker("startGame").IsDone());
    world.Run(40);
    CHECK(world.web.requests.empty());
    CHECK_FALSE(std::filesystem::exists(world.Folder("stat2")));
    CHECK_FALSE(std::filesystem::exists(world.Folder("stat-duvade")));

    world.web.On(pushUrl, {.body = "{}"});
    world.web.On(offersUrl, {.body = "{}"});
    world.player.commands.ExecuteOrFail(SetAcceptedGDPRCommand());
    world.Run(1.5f);
    const auto sent = world.Sent(pushUrl);
    REQUIRE(sent.size() == 4);
    for (int i = 0; i < 3; ++i) CHECK(sent[static_cast<size_t>(i)]["eventData"]["townId"].Integer() == i + 1);
    // The launch is reported last, because it waits for the machine's details.
    CHECK(sent[3]["eventData"]["actionType"].Text() == "launch");
}

TEST_CASE("Without addresses there is no request, no file and no line in the log") {
    ReportsWorld world(true, false);
    world.lines.clear();
    world.stats->OnChangeActiveTown(2);
    world.stats->TrackGameplayMarker("endGame");
    world.Run(40);
    CHECK_FALSE(std::filesystem::exists(world.Folder("stat2")));
    CHECK(world.lines.empty());
}

TEST_CASE("Choosing a server that can't receive reports shows why") {
    ReportsWorld world;
    world.Run(0.1f);
    world.stats->SetUrl("http://mine/push");
    CHECK(world.stats->GetLastResultMsg() == EndingWith("http://mine/push: the address isn't https"));
    world.stats->SetUrl(std::nullopt);
    CHECK(world.stats->GetLastResultMsg().empty());
    CHECK(world.TakeErrors().size() == 1);
    const WithSettings unsafe([](GameSettings& settings) {
        settings.reportsServer = "http://all";
        settings.offersKey = "0011";
    });
    world.Begin();
    world.Run(0.1f);
    CHECK(world.TakeErrors().size() == 2);
}

TEST_CASE("Developers can send reports to another server, even after a restart, and back to the game's own") {
    ReportsWorld world;
    const std::string ownUrl = "POST https://mine/push", ownOffersUrl = "POST https://mine/offers";
    for (const std::string& url : {pushUrl, offersUrl, ownUrl, ownOffersUrl}) world.web.On(url, {.body = "{}"});
    Preferences::Set(Reporter::offersAddressKey, "https://mine/offers");
    world.stats->SetUrl("https://mine/push");
    world.Begin();
    world.stats->OnChangeActiveTown(2);
    world.Run(1.5f);
    CHECK(world.Sent(ownUrl).size() == 1);
    CHECK(world.Sent(ownOffersUrl).size() == 1);
    world.stats->SetUrl(std::nullopt);
    world.stats->OnChangeActiveTown(1);
    world.Run(1.5f);
    CHECK(world.Sent(pushUrl).size() == 1);
    CHECK(world.Sent(offersUrl).empty());
    Preferences::Remove(Reporter::offersAddressKey);
    const WithSettings none([](GameSettings& settings) { settings.reportsDevServer.clear(); });
    world.stats->SetUrl(world.stats->GetDevUrl()); // there is no developers' server, so the game's own is used again
    CHECK(world.stats->GetUrl() == "https://all/api/v1/push");
    const WithSettings unsafe([](GameSettings& settings) { settings.reportsDevServer = "http://dev"; });
    // The address is returned even without https, so that the error message can name it.
    CHECK(world.stats->GetDevUrl() == "http://dev/api/v1/push");
}

TEST_CASE("A report is sent again until its server has received it") {
    struct {
        std::string url, folder;
        WebReply answer;
        bool isSentAgain;
    } const cases[] = {{pushUrl, "stat2", {.status = 503}, true},         {pushUrl, "stat2", {.status = 404}, true},
                       {pushUrl, "stat2", {.status = 500}, false},        {pushUrl, "stat2", {.status = 400}, false},
                       {pushUrl, "stat2", {.status = 302}, true},         {offersUrl, "stat-duvade", {.status = 302}, true},
                       {pushUrl, "stat2", FakeWeb::Lost(), true},         {offersUrl, "stat-duvade", {.status = 400}, true},
                       {offersUrl, "stat-duvade", {.status = 500}, true}, {offersUrl, "stat-duvade", FakeWeb::Lost(), true}};
    for (auto& [url, folder, answer, isSentAgain] : cases) {
        CAPTURE(url);
        CAPTURE(answer.status);
        ReportsWorld world;
        world.web.On(url == pushUrl ? offersUrl : pushUrl, {.body = "{}"});
        world.web.On(url, answer);
        world.web.On(url, {.body = "{}"});
        world.stats->OnChangeActiveTown(2);
        world.Run(32); // long enough for the retry after 20 s and for the next regular sending
        const auto sent = world.Sent(url);
        CHECK(std::ranges::none_of(world.web.requests, &WebRequest::followsRedirects));
        CHECK(sent.size() == (isSentAgain ? 2 : 1));
        if (isSentAgain) CHECK(sent[0] == sent[1]); // both have the same uuid, so the server counts the report once
        CHECK(std::distance(std::filesystem::directory_iterator(world.Folder(folder.c_str())), {}) == 1);
    }
}

TEST_CASE("Reports follow a server that has moved, unless they wouldn't arrive or would be sent without encryption") {
    struct {
        WebReply first;
        std::map<std::string, WebReply> others; // servers to which the report is redirected; each must get a request
        bool arrives;
    } const cases[] = {{{.status = 308, .movedTo = "https://b"},
                        {{"POST https://b", {.status = 307, .movedTo = "https://c"}}, {"POST https://c", {}}},
                        true},
                       {{.status = 307, .movedTo = "https://b"}, {{"POST https://b", {.status = 302, .movedTo = "https://c"}}}, false},
                       {{.status = 307, .movedTo = "http://b"}, {}, false},
                       {{.status = 308, .movedTo = "https://b"}, {{"POST https://b", {.status = 308, .movedTo = "https://b"}}}, false},
                       {{.status = 308}, {}, false}};
    for (auto& [first, others, arrives] : cases) {
        CAPTURE(first.movedTo);
        ReportsWorld world;
        world.web.On(offersUrl, {.body = "{}"});
        world.web.On(pushUrl, first);
        for (auto& [route, answer] : others) world.web.On(route, answer);
        world.stats->OnChangeActiveTown(2);
        world.Run(5);
        for (auto& [route, answer] : others) CHECK(world.Sent(route).size() >= 1);
        CHECK(world.web.requests.size() < 15);
        CHECK(std::distance(std::filesystem::directory_iterator(world.Folder("stat2")), {}) == (arrives ? 1 : 2));
    }
}

TEST_CASE("Reports survive the end of the program at any moment, and their numbering continues") {
    for (const bool isDamaged : {false, true}) {
        ReportsWorld world;
        world.web.On(pushUrl, FakeWeb::Lost());
        world.web.On(offersUrl, FakeWeb::Lost());
        for (int town : {1, 2}) world.stats->OnChangeActiveTown(town);
        const std::string folder = world.Folder("stat2/");
        std::filesystem::remove(folder + "current"); // the program ended before it had written the counters
        if (isDamaged) AtomicWrite(folder + "current", R"({"lastBatchId":9223372036854775807,"lastEventId":9223372036854775807})");
        AtomicWrite(folder + "9", ""); // as if a power cut had emptied a file
        AtomicWrite(folder + "3.tmp", "half of");
        world.Begin();
        world.stats->OnChangeActiveTown(3);
        CHECK_FALSE(std::filesystem::exists(folder + "3.tmp"));
        CHECK(world.TakeWarnings().size() == 1);
        CHECK(world.TakeErrors().size() == isDamaged);
        world.web.requests.clear();
        world.web.On(pushUrl, {.body = "{}"});
        world.Run(62);
        const auto sent = world.Sent(pushUrl);
        REQUIRE(sent.size() >= 3);
        std::set<int64_t> ids;
        for (auto& event : sent) ids.insert(event["eventId"].Integer());
        CHECK(ids == std::set<int64_t>{1, 2, 3});
    }
}

TEST_CASE("If nothing can be written the game goes on, and the log mentions it once") {
    ReportsWorld world;
    world.web.On(pushUrl, {.body = "{}"});
    world.web.On(offersUrl, {.body = "{}"});
    for (const char* name : {"stat2", "stat-duvade"}) AtomicWrite(world.Folder(name), "a file in the place of the folder");
    world.Begin();
    for (int i = 0; i < 5; ++i) world.stats->OnChangeActiveTown(2);
    world.Run(2);
    CHECK(world.TakeWarnings().size() == 2); // one for each service
    for (const char* name : {"stat2", "stat-duvade"}) std::filesystem::remove(world.Folder(name));
    world.stats->OnChangeActiveTown(1);
    world.Run(2);
    CHECK(world.Sent(pushUrl).size() == 1);
}

TEST_CASE("A server that was unreachable for a month gets all reports afterwards") {
    ReportsWorld world;
    world.web.On(pushUrl, FakeWeb::Lost());
    world.web.On(offersUrl, {.body = "{}"});
    constexpr int reports = 1300;
    for (int i = 0; i < reports; ++i) {
        world.stats->OnChangeActiveTown(i);
        if (i % 100 == 0) world.Run(31);
    }
    world.Run(31);
    auto files = [&] { return std::distance(std::filesystem::directory_iterator(world.Folder("stat2")), {}); };
    CHECK(files() <= 1001);
    world.web.requests.clear();
    world.web.On(pushUrl, {.body = "{}"});
    world.Run(62);
    CHECK(files() == 1);
    std::set<int64_t> towns;
    for (auto& event : world.Sent(pushUrl)) towns.insert(event["eventData"]["townId"].Integer());
    CHECK(towns.size() == reports);
    CHECK(*towns.begin() == 0);
}
