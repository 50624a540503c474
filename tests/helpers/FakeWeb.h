#pragma once
#include <deque>
#include <functional>
#include <map>
#include <doctest/doctest.h>
#include "engine/WebRequest.h"

// Servers that exist only in a test and run on the game's clock. Each method and address has its own list of replies, which are sent in
// order; the last one is repeated. An unexpected request fails the test.
//
//     FakeWeb web;
//     web.On("POST https://game/save", {.status = 502});
//     web.On("GET https://game/list", {.body = "[]"}, 0.5f);
//     CHECK(web.requests[0].body == …);
class FakeWeb : public Web {
public:
    FakeWeb() : previous(Replace(this)) {}
    ~FakeWeb() override { Replace(previous); }
    FakeWeb(const FakeWeb&) = delete;

    using Answer = std::function<WebReply(const WebRequest&)>;
    void On(const std::string& methodAndUrl, Answer answer, float delay = 0) { routes[methodAndUrl].push_back({std::move(answer), delay}); }
    void On(const std::string& methodAndUrl, WebReply reply, float delay = 0) {
        if (reply.result == WebResult::success) {
            if (reply.status == 0) reply.status = 200;
            if (reply.status >= 400) reply.result = WebResult::protocolError;
        }
        On(methodAndUrl, [reply](const WebRequest&) { return reply; }, delay);
    }
    static WebReply Lost(const std::string& error = "Request timeout") { return {WebResult::connectionError, 0, error, ""}; }

    Task<WebReply> Send(WebRequest request) override {
        requests.push_back(request);
        auto route = routes.find(request.method + " " + request.url);
        if (route == routes.end()) {
            FAIL_CHECK("unexpected request: " << request.method << " " << request.url);
            co_return Lost();
        }
        Planned planned = route->second.front();
        if (route->second.size() > 1) route->second.pop_front();
        if (planned.delay > 0) co_await Seconds(planned.delay);
        else co_await NextFrame();
        co_return planned.answer(request);
    }

    std::vector<WebRequest> requests;

private:
    struct Planned {
        Answer answer;
        float delay;
    };
    std::map<std::string, std::deque<Planned>> routes;
    Web* previous;
};
