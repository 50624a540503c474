#pragma once
#include "foundation/Answer.h"
#include "foundation/HttpRoutine.h"

// The one client through which the game talks to its game server: saves, competitions. JSON both ways, three tries.
//
//     auto answer = co_await http.PostJson<SaveResp>(url, request);       // NetworkException, HttpException or JsonError
class HttpClient {
public:
    explicit HttpClient(const std::string& dataFolder) : routine("HttpClient", 3, dataFolder) {}

    template<class Answer, class Request> Task<Answer> PostJson(std::string url, Request request, int timeoutSeconds = 0, int tries = 0) {
        std::string body = WriteJsonText(request, JsonProfile::mapper);
        co_return ReadAnswer<Answer>(co_await routine.PostJson(std::move(url), std::move(body), true, timeoutSeconds, tries));
    }

private:
    HttpRoutine routine;
};
