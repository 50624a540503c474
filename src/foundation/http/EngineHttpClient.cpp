#include "foundation/http/EngineHttpClient.h"
#include "engine/files/Files.h"
#include "foundation/FileUtils.h"
#include "foundation/Singletons.h"

EngineHttpClient& EngineHttpClient::Instance() {
    return *Singletons::GetOrCreate<EngineHttpClient>([] { return std::make_shared<EngineHttpClient>(3); });
}

EngineHttpClient::EngineHttpClient(int attempts) : routine("EngineHttpClient", attempts, Files::DataFolder()) {}

// `done` is called outside the try block, so that an exception in it doesn't lead to a second call, but is logged by the client.
static Task<> Complete(Task<std::string> request, Async<std::string>::Completion done) {
    Async<std::string>::Result result;
    try {
        result = Async<std::string>::Result::Right(co_await request);
    } catch (...) {
        result = Async<std::string>::Result::Left(std::current_exception());
    }
    done(result);
}

Async<std::string> EngineHttpClient::Deliver(std::function<Task<std::string>()> request) {
    return Async<std::string>([client = Ref(this), request = std::move(request)](Async<std::string>::Completion done) {
        client->Start(Complete(request(), std::move(done))); // `client->` throws if the client has been destroyed
    });
}
Async<std::string> EngineHttpClient::GetText(std::string url, bool log) {
    return Deliver([this, url, log] { return routine.Get(url, log); });
}
Async<std::string> EngineHttpClient::PostText(std::string url, std::string body, bool log) {
    return Deliver([this, url, body, log] { return routine.PostJson(url, body, log); });
}
Async<> EngineHttpClient::Download(std::string url, std::string savePath, bool log) {
    return GetBytes(std::move(url), log).AndThen([savePath](const std::string& bytes) { HttpErrors::Save(savePath, bytes); });
}

void EngineHttpClient::SimulateNetworkErrors(int simulate) {
    const std::string path = Files::DataFolder() + "/simulate-network-errors";
    if (simulate < 1) Files::Delete(path);
    else FileUtils::WriteAllText(path, std::to_string(simulate));
    routine.simulateNetworkErrors = simulate;
}
