#pragma once
#include "engine/json/Json.h"
#include "foundation/async/Async.h"
#include "foundation/http/HttpRoutine.h"

// HTTP requests for code that isn't written as tasks: each call returns an Async, which can be run again. New code should use HttpRoutine
// or Requests, like the rest of the game.
//
//     EngineHttpClient::Instance().GetBytes(url, true).AndThen(showPicture).Recover(showPlaceholder).Run();
//
// If `log` is true, the request and its reply are written to the log.
class EngineHttpClient : public Owner {
public:
    static EngineHttpClient& Instance(); // three tries for each request
    explicit EngineHttpClient(int attempts);
    ~EngineHttpClient() override { StopAll(); } // tasks must end before `routine` is destroyed
    std::string Describe() const override { return "EngineHttpClient"; }

    Async<std::string> GetText(std::string url, bool log);
    Async<std::string> GetBytes(std::string url, bool log) { return GetText(std::move(url), log); }
    template<class A> Async<A> GetJson(std::string url, bool log) { return GetText(std::move(url), log).AndThen(Read<A>); }
    template<class A, class B> Async<B> PostJson(std::string url, const A& data, bool log) {
        return PostText(std::move(url), WriteJsonText(data, JsonProfile::withNulls), log).AndThen(Read<B>);
    }
    // These also save the reply to a file. If it can't be written, the error is only logged.
    Async<> Download(std::string url, std::string savePath, bool log);
    template<class A> Async<A> DownloadJson(std::string url, std::string savePath, bool log) {
        return GetText(std::move(url), log).AndThen([savePath](const std::string& text) {
            HttpErrors::Save(savePath, text);
            return Read<A>(text);
        });
    }

    // For developers: makes the first `simulate` requests to each address fail, now and again after each restart of the game. If
    // `simulate` is below 1, no request fails.
    int GetSimulateNetworkErrors() const { return routine.simulateNetworkErrors; }
    void SimulateNetworkErrors(int simulate);

private:
    template<class A> static A Read(const std::string& text) {
        A value{};
        ReadJsonText(text, value);
        return value;
    }
    Async<std::string> PostText(std::string url, std::string body, bool log);
    Async<std::string> Deliver(std::function<Task<std::string>()> request);

    HttpRoutine routine;
};

namespace EngineHttpClientTools {

// Logs a failure. If it was a lost connection, continues with the Async that retryFn returns.
template<class A, class Message, class Retry>
Async<A> RecoverNetworkException(const Async<A>& self, Message errorMessageFn, Retry retryFn) {
    return self.RecoverWith([errorMessageFn, retryFn](std::exception_ptr error) -> Async<A> {
        HttpErrors::LogError(error, errorMessageFn());
        return HttpErrors::IsNetworkException(error) ? retryFn(error) : Async<A>::FromException(error);
    });
}

}
