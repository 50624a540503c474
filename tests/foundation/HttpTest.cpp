#include <filesystem>
#include <fstream>
#include <doctest/doctest.h>
#include "engine/Clock.h"
#include "engine/Loop.h"
#include "foundation/async/QueueActionExecutor.h"
#include "foundation/http/HttpRoutine.h"
#include "foundation/http/SecretsInLogs.h"
#include "tests/helpers/FakeWeb.h"
#include "tests/helpers/TempFolder.h"

static void Pass(float seconds) {
    for (double end = Clock::Time() + seconds - 0.001; Clock::Time() < end;) {
        Clock::Step(0.01);
        Loop::RunWaits();
    }
}

static const std::string url = "https://game/save";

struct HttpTest {
    HttpTest() {
        Clock::Reset();
        EngineLog::SetPrinting(false);
        previous = EngineLog::SetListener([this](const LogLine& line) { log.push_back(line.text); });
    }
    ~HttpTest() {
        EngineLog::SetListener(previous);
        EngineLog::SetPrinting(true);
    }
    void Post(HttpRoutine& http, const std::string& body) {
        outcome = "waiting";
        error = nullptr;
        owner.Start([](HttpTest& test, HttpRoutine& http, std::string body) -> Task<> {
            try {
                test.outcome = co_await http.PostJson(url, body, true);
            } catch (const std::exception& failure) {
                test.error = std::current_exception();
                test.outcome = failure.what();
            }
        }(*this, http, body));
    }
    FakeWeb web;
    Owner owner;
    std::string outcome;
    std::exception_ptr error;
    std::vector<std::string> log;
    EngineLog::Listener previous;
};

TEST_CASE("HTTP: a request is tried three times, half a second apart, and the last failure is reported") {
    struct {
        std::vector<WebReply> replies;
        std::string outcome;
        bool isNetwork;
        size_t tries;
    } cases[] = {
        {{{.status = 503}, {.status = 503}, {.body = "{}"}}, "{}", false, 3},
        {{{.status = 500}}, "NOT OK: POST https://game/save - code 500 ", false, 3},
        {{FakeWeb::Lost()}, "Cannot perform POST https://game/save Request timeout  Request timeout ", true, 3},
        {{{.status = 500}, FakeWeb::Lost()}, "Cannot perform POST", true, 3},
        {{{WebResult::processingError, 200, "unreadable", "x"}}, "Cannot perform POST", true, 3},
    };
    for (auto& row : cases) {
        CAPTURE(row.outcome);
        HttpTest test;
        for (auto& reply : row.replies) test.web.On("POST " + url, reply);
        HttpRoutine http("Http", 3, "/nowhere");
        test.Post(http, "{}");
        Pass(0.9f);
        CHECK(test.outcome == "waiting");
        Pass(0.3f);
        CHECK(test.outcome == StartingWith(row.outcome));
        CHECK(HttpErrors::IsNetworkException(test.error) == row.isNetwork);
        CHECK(test.web.requests.size() == row.tries);
    }
}

TEST_CASE("HTTP: credentials are never logged") {
    HttpTest test;
    test.web.On("POST " + url, {.status = 400, .body = R"({"payload":{"v":"[1]","s":"sig"}})"});
    test.web.On("POST " + url, {.status = 400, .body = "signature"});
    test.web.On("POST " + url, {WebResult::connectionError, 200, "Failed to receive data", R"({"progress":"{\"items)"});
    HttpRoutine http("Http", 1, "/nowhere");
    test.Post(http, R"({"auth":{"mob":{"userId":"me"}},"progress":"{\"items\":[]}","signature":"abc","receiptId":null})");
    Pass(0.1f);
    REQUIRE(test.log.size() == 2);
    CHECK(test.log[0] ==
          R"([req] requestId: 1 POST https://game/save {"auth":"***","progress":"12 characters","signature":"***","receiptId":null})");
    CHECK(test.log[1] == EndingWith(R"(Response: {"payload":{"v":"3 characters","s":"***"}})"));
    test.Post(http, "{}");
    Pass(0.1f);
    CHECK(test.log.back() == EndingWith("Response: signature")); // the server's reason is plain text, which is logged unchanged
    test.Post(http, "{}");
    Pass(0.1f);
    CHECK(test.outcome == EndingWith("Failed to receive data 21 characters")); // a weak connection has cut the reply short
    CHECK(WithoutSecrets("<html>") == "6 characters");
    CHECK(WithoutSecrets(R"([{"op":"replace","path":"/inAppProducts/delayed/0/receiptId","value":"r"}])").find("\"r\"") ==
          std::string::npos);
}

TEST_CASE("HTTP: developers can make the first requests fail") {
    HttpTest test;
    test.web.On("POST " + url, {.body = "{}"});
    const TempFolder folder;
    std::ofstream(folder.path / "simulate-network-errors") << "2";
    HttpRoutine http("Http", 3, folder.Text());
    std::ofstream(folder.path / "simulate-network-errors") << "many";
    CHECK(HttpRoutine("Http", 3, folder.Text()).simulateNetworkErrors == 0);
    for (bool fails : {true, true, false}) {
        test.Post(http, "{}");
        Pass(0.1f);
        CHECK(HttpErrors::IsNetworkException(test.error) == fails);
    }
    CHECK(test.web.requests.size() == 1);
}

TEST_CASE("HTTP: several errors count as a lost connection only if each of them does") {
    auto lost = std::make_exception_ptr(NetworkException({}, {}));
    auto missing = std::make_exception_ptr(HttpException({}, {.status = 404}));
    auto none = std::make_exception_ptr(HttpException({}, {.status = 0}));
    CHECK(HttpErrors::IsNetworkException(std::make_exception_ptr(AggregateError({lost, none}))));
    CHECK_FALSE(HttpErrors::IsNetworkException(std::make_exception_ptr(AggregateError({lost, missing}))));
    CHECK_FALSE(HttpErrors::IsNetworkException(nullptr));
}

TEST_CASE("Queue: one value at a time is processed, and then the newest one") {
    Clock::Reset();
    std::vector<int> seen;
    QueueActionExecutor<int> executor([&](this auto, auto& queue) -> Task<> {
        const int value = queue.Peek();
        seen.push_back(value);
        co_await Seconds(1);
        if (queue.Peek() == value) queue.Dequeue();
    });
    executor.processStartCooldown = 0.25f;
    executor.AddValueAndRun(1);
    executor.AddValueAndRun(2); // added during the pause before the first run
    Pass(0.5f);
    CHECK(seen == std::vector{2});
    for (int value : {3, 4, 5}) executor.AddValueAndRun(value);
    Pass(3);
    CHECK(seen == std::vector{2, 5});
}

TEST_CASE("Queue: a processor that fails, or doesn't remove its value, never blocks the game") {
    HttpTest test;
    int runs = 0;
    {
        QueueActionExecutor<int> stubborn([&](this auto, auto&) -> Task<> {
            ++runs;
            co_return;
        });
        stubborn.AddValueAndRun(1);
        CHECK(runs == 1);
        Pass(0.05f);
        CHECK(runs > 3);
    }
    runs = 0;
    QueueActionExecutor<int> failing(
        [&](this auto, auto& queue) -> Task<> {
            if (++runs == 2) queue.Dequeue();
            throw InvalidOperationError("broken");
            co_return;
        },
        [](const std::exception_ptr&) { return 2.7f; });
    failing.AddValueAndRun(1);
    Pass(1.9f);
    CHECK(runs == 1);
    Pass(0.3f);
    CHECK(runs == 2);
    CHECK_THROWS_WITH(QueueActionExecutor<int>(nullptr), "No processors defined");
}
