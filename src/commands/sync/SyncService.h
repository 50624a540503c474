#pragma once
#include "commands/sync/HttpClient.h"
#include "commands/sync/SyncRecords.h"
#include "foundation/Platform.h"

// Talks to the game server. Competitions address it with the same GetBaseUrl and WithAuth.
class SyncService {
public:
    SyncService(const Platform& platform, HttpClient& http) : platform(platform), httpClient(http) {}

    void Init(std::string serverUrl, AuthDto auth);    // before anything that needs the player's block
    Task<InitResp> DoInit(InitReq request);
    Task<SaveResp> DoSave(SaveReq request);
    Task<InstantGamesAuthResp> DoInstantGamesAuth(std::string serverUrl, InstantGamesAuthReq request);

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
