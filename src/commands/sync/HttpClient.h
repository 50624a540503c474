#pragma once
#include "foundation/Answer.h"
#include "foundation/HttpRoutine.h"

// The one client through which the game talks to its game server: saves, competitions. JSON both ways, three tries. An answer
// that can't be read stands in the log with its address: not everybody who asks says why there is none.
//
//     auto answer = co_await http.PostJson<SaveResp>(url, request);       // NetworkException, HttpException or JsonError
class HttpClient {
public:
    explicit HttpClient(const std::string& dataFolder) : routine("HttpClient", 3, dataFolder) {}

    template<class Answer, class Request> Task<Answer> PostJson(std::string url, Request request, int timeoutSeconds = 0, int tries = 0) {
        std::string body = WriteJsonText(request, JsonProfile::mapper);
        const std::string answer = co_await routine.PostJson(url, std::move(body), true, timeoutSeconds, tries);
        try {
            co_return ReadAnswer<Answer>(answer);
        } catch (const JsonError& error) {
            Log::create("HttpClient").warn(fmt::format("The answer of {} can't be read: {}", url, error.what()));
            throw;
        }
    }

private:
    HttpRoutine routine;
};
