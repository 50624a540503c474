#pragma once
#include "commands/sync/HttpClient.h"
#include "commands/sync/SyncRecords.h"
#include "foundation/Platform.h"

// Talks to the game server. Screens send their own requests through it, too:
//
//     auto answer = co_await app.sync->syncService.Post<GroupScoresResp>("/group-scores", GroupScoresReq{.groupId = id});
class SyncService {
public:
    SyncService(const Platform& platform, HttpClient& http) : platform(platform), httpClient(http) {}

    void Init(std::string serverUrl, AuthDto auth);    // before anything that needs the player's block
    Task<InitResp> DoInit(InitReq request);
    Task<SaveResp> DoSave(SaveReq request);
    Task<InstantGamesAuthResp> DoInstantGamesAuth(std::string serverUrl, InstantGamesAuthReq request);

    // With the player's block, where the request has a place for it. All that fails, fails in the task.
    template<class Answer, class Request> Task<Answer> Post(std::string path, Request request, int timeoutSeconds = 0) {
        if constexpr (std::derived_from<Request, BaseAuthReq>) {
            request = WithAuth(std::move(request));
        }
        co_return co_await httpClient.PostJson<Answer>(baseUrl + path, std::move(request), timeoutSeconds);
    }

    const std::string& GetBaseUrl() const { return baseUrl; }
    const std::optional<AuthDto>& GetAuth() const { return auth; }
    template<std::derived_from<BaseAuthReq> Request> Request WithAuth(Request request) const {
        if (!auth) {
            throw InvalidOperationError("auth is not set");
        }
        request.auth = auth;
        return request;
    }

private:
    const Platform& platform;
    HttpClient& httpClient;
    std::string baseUrl;                               // without a slash at the end
    std::optional<AuthDto> auth;
};
