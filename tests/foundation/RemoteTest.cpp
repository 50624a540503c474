#include <filesystem>
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "engine/json/JsonRecord.h"
#include "foundation/http/EngineHttpClient.h"
#include "foundation/http/Requests.h"
#include "tests/helpers/FakeWeb.h"
#include "tests/helpers/FreshDataFolder.h"
#include "tests/helpers/TestWorld.h"
using Texts = std::vector<std::string>;

struct PriceTag {
    int coins = 0;
    FIELDS(coins)
};
JSON_RECORD(PriceTag)

static const std::string url = "https://shop/prices";

TEST_CASE("Requests: a busy gateway is asked three times without a pause, everything else once") {
    struct {
        Texts name;
        std::vector<WebReply> replies;
        size_t tries;
        std::string outcome;
        Texts log;
    } cases[] = {
        {{"busy, then there"}, {{.status = 503}, {.status = 522}, {.body = R"({"coins":5})"}}, 3, "5", {}},
        {{"busy for good"},
         {{.status = 502, .body = "wait"}},
         3,
         "Error from server: 502, wait",
         {"Do request to https://shop/prices", "Request failed on http error 502", "Got 502, retrying request",
          "Do request to https://shop/prices", "Request failed on http error 502", "Got 502, retrying request",
          "Do request to https://shop/prices", "Request failed on http error 502", "Error from server: 502, wait"}},
        {{"missing"}, {{.status = 404}}, 1, "Error from server: 404, ", {}},
        {{"no network"},
         {FakeWeb::Lost()},
         1,
         "Request failed on network error",
         {"Do request to https://shop/prices", "Request failed on network error"}},
        {{"unreadable"}, {{WebResult::processingError, 200, "bad encoding", ""}}, 1, "Request failed on network error", {}},
        {{"no JSON"}, {{.body = "<html>"}}, 1, "Error parsing JSON", {}},
    };
    for (auto& row : cases) {
        CAPTURE(row.name[0]);
        TestWorld world;
        FakeWeb web;
        for (auto& reply : row.replies) web.On("GET " + url, reply);
        std::string outcome;
        Owner owner;
        owner.Start([](std::string& outcome) -> Task<> {
            auto answer = co_await Requests::ExecuteJson<PriceTag>([] { return Requests::MakeGet(url, 30); });
            outcome = answer.IsLeft() ? MessageOf(answer.GetLeft()) : std::to_string(answer.GetRight().coins);
        }(outcome));
        for (size_t i = 0; i < row.tries; ++i) world.Frame(); // no pause between the tries
        CHECK(outcome == row.outcome);
        CHECK(web.requests.size() == row.tries);
        if (row.log.empty()) continue;
        for (auto& line : row.log) line = "Requests: " + line;
        CHECK(world.lines == row.log);
    }
}

TEST_CASE("Http client: it sends and receives JSON, downloads files, and can run a request again") {
    TestWorld world;
    const FreshDataFolder data;
    FakeWeb web;
    web.On("POST " + url, {.body = R"({"coins":7})"});
    web.On("GET " + url, {.body = "no JSON"});
    EngineHttpClient client(3);
    Texts seen;
    auto ask = client.PostJson<PriceTag, PriceTag>(url, PriceTag{2}, false).AndThen([&](const PriceTag& tag) {
        seen.push_back(std::to_string(tag.coins));
    });
    CHECK(web.requests.empty());
    ask.Run();
    ask.Run();
    world.Frame();
    CHECK(seen == Texts{"7", "7"});
    CHECK(web.requests[0].body == R"({"coins":2})");

    const std::string file = data / "pictures/a";
    bool failed = false;
    client.DownloadJson<PriceTag>(url, file, false).AndThen([] {}).Recover([&](auto) { failed = true; }).Run();
    world.Frame();
    CHECK(failed);
    CHECK(Files::Read(file) == "no JSON"); // the file is saved before it is parsed

    // A file that can't be written causes only one line in the log.
    bool arrived = false;
    client.Download(url, file + "/below-a-file", false).AndThen([&] { arrived = true; }).Run();
    world.Frame();
    CHECK(arrived);
    CHECK(world.TakeErrors().size() == 1);

    // An error that nothing handles is logged, and the next request works.
    client.GetJson<PriceTag>(url, false).Run();
    world.Frame();
    CHECK(world.TakeErrors().size() == 1);
}

TEST_CASE("Http client: the next client keeps the number of simulated errors, and only lost connections are tried again") {
    TestWorld world;
    const FreshDataFolder data;
    FakeWeb web;
    web.On("GET " + url, {.status = 404});
    EngineHttpClient(1).SimulateNetworkErrors(1);
    EngineHttpClient client(1);
    CHECK(client.GetSimulateNetworkErrors() == 1);
    Texts steps;
    EngineHttpClientTools::RecoverNetworkException(
        client.GetText(url, false), [] { return "Prices"; },
        [&](auto) {
            steps.push_back("again");
            return client.GetText(url, false);
        })
        .AndThen([] {})
        .Recover([&](std::exception_ptr error) { steps.push_back(MessageOf(error)); })
        .Run();
    CHECK(steps == Texts{"again"}); // the first request failed without being sent
    world.Frame();
    CHECK(steps == Texts{"again", "NOT OK: GET https://shop/prices - code 404 "});
    CHECK(web.requests.size() == 1);
    client.SimulateNetworkErrors(0);
    CHECK(Files::List(data.path).empty());
}

TEST_CASE("Preferences are kept for the next start, and a broken file only resets them") {
    TestWorld world;
    const FreshDataFolder data;
    CHECK(Preferences::GetInt("tutorial", 1) == 1);
    Preferences::Set("tutorial", 0);
    Preferences::Set("address", "https://events");
    CHECK(Preferences::GetInt("tutorial", 1) == 0);
    CHECK(Preferences::GetText("address") == "https://events");
    CHECK(Preferences::GetText("tutorial", "no text") == "no text");
    Preferences::Remove("tutorial");
    CHECK_FALSE(Preferences::Has("tutorial"));

    std::ofstream(data / "preferences.json") << "{\"address\": ";
    CHECK(Preferences::GetText("address", "none") == "none");
    CHECK(world.TakeWarnings().size() == 1);
    Preferences::Set("tutorial", 1);
    CHECK(Preferences::GetInt("tutorial") == 1);
    CHECK(Files::List(data.path) == Texts{"preferences.json"});
    CHECK_THROWS_AS(Files::Read(data.path), IoError);

    Files::Delete(data / "preferences.json");
    std::filesystem::create_directory(data / "preferences.json"); // another user's file, or a bad disk, has the same effect
    world.TakeWarnings();
    CHECK(Preferences::GetText("address", "none") == "none");
    CHECK(world.TakeWarnings().size() == 1);
}
