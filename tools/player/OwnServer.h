#pragma once
#include "engine/WebRequest.h"
#include "tools/gameserver/Players.h"

// The test server within this process: it answers in the next frame and is killed together with the game, but its files stay.
class OwnServer : public Web {
public:
    static constexpr const char* address = "https://own";
    explicit OwnServer(const std::string& folder) : players(folder), previous(Replace(this)) {}
    ~OwnServer() override { Replace(previous); }

    Task<WebReply> Send(WebRequest request) override {
        co_await NextFrame();
        if (isAway) co_return WebReply{WebResult::connectionError, 0, "Cannot connect to destination host", ""};
        co_return request.url.ends_with("/init") ? Answer(&Players::OnInit, request) : Answer(&Players::OnSave, request);
    }
    Players players;
    bool isAway = false; // the server can't be reached

private:
    template<class Response, class Request> WebReply Answer(Response (Players::*handle)(const Request&), const WebRequest& http) {
        Request request;
        ReadJsonText(http.body, request);
        return {WebResult::success, 200, "", WriteJsonText((players.*handle)(request), JsonProfile::withNulls)};
    }
    Web* previous;
};
