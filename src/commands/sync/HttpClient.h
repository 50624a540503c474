#pragma once
#include <fmt/format.h>
#include "foundation/http/Answer.h"
#include "foundation/http/HttpRoutine.h"

// The client for all requests to the game server, such as saves and competitions. It sends and receives JSON and tries three
// times. An answer that can't be parsed is logged here with its address, because not every caller logs the reason.
//
//     auto answer = co_await http.PostJson<SaveResp>(url, request);       // throws NetworkException, HttpException or JsonError
class HttpClient {
public:
    explicit HttpClient(const std::string& dataFolder) : routine("HttpClient", 3, dataFolder) {}

    template<class Answer, class Request> Task<Answer> PostJson(std::string url, Request request, int timeoutSeconds = 0, int tries = 0) {
        std::string body = WriteJsonText(request, JsonProfile::withNulls);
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
