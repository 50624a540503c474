#pragma once
#include "foundation/HttpRoutine.h"
#include "foundation/Json.h"

// The one client through which the game talks to its game server: saves, competitions. JSON both ways, three tries.
//
//     auto answer = co_await http.PostJson<SaveResp>(url, request);       // NetworkException, HttpException or JsonError
class HttpClient {
public:
    explicit HttpClient(const std::string& dataFolder) : routine("HttpClient", 3, dataFolder) {}

    template<class Answer, class Request> Task<Answer> PostJson(std::string url, Request request, int timeoutSeconds = 0) {
        std::string text = co_await routine.PostJson(std::move(url), WriteJsonText(request, JsonProfile::mapper), true, timeoutSeconds);
        Answer answer;
        ReadJsonText(text, answer);
        co_return answer;
    }

private:
    HttpRoutine routine;
};
