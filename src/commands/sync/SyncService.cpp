#include "commands/sync/SyncService.h"

void SyncService::Init(std::string serverUrl, AuthDto block) {
    baseUrl = std::move(serverUrl);
    block.platform = platform.platform;
    auth = std::move(block);
}

// Whatever else answers at this address (a page for maintenance, a proxy) has no time of the server.
static void RequireTime(int64_t time) {
    if (time <= 0) {
        throw InvalidOperationError("That is no answer of the game server");
    }
}

Task<InitResp> SyncService::DoInit(InitReq request) {
    int timeout = platform.isCanWorkWithoutServer ? 10 : 30;       // who can play without it shouldn't wait long
    InitResp answer = co_await Post<InitResp>("/init", std::move(request), timeout);
    RequireTime(answer.time);
    if (answer.userId.empty()) {
        throw InvalidOperationError("The game server knows no id for this player");
    }
    co_return answer;
}

Task<SaveResp> SyncService::DoSave(SaveReq request) {
    SaveResp answer = co_await Post<SaveResp>("/save", std::move(request));
    RequireTime(answer.time);
    co_return answer;
}

Task<InstantGamesAuthResp> SyncService::DoInstantGamesAuth(std::string serverUrl, InstantGamesAuthReq request) {
    return httpClient.PostJson<InstantGamesAuthResp>(serverUrl + "/api/v1/instant-games/auth", std::move(request));
}
