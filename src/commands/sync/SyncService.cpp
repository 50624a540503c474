#include "commands/sync/SyncService.h"

void SyncService::Init(std::string serverUrl, AuthDto block) {
    baseUrl = std::move(serverUrl);
    block.platform = platform.platform;
    auth = std::move(block);
}

Task<InitResp> SyncService::DoInit(InitReq request) {
    int timeout = platform.isCanWorkWithoutServer ? 10 : 30;       // who can play without it shouldn't wait long
    return Post<InitResp>("/init", std::move(request), timeout);
}

Task<SaveResp> SyncService::DoSave(SaveReq request) {
    return Post<SaveResp>("/save", std::move(request));
}

Task<InstantGamesAuthResp> SyncService::DoInstantGamesAuth(std::string serverUrl, InstantGamesAuthReq request) {
    return httpClient.PostJson<InstantGamesAuthResp>(serverUrl + "/api/v1/instant-games/auth", std::move(request));
}
