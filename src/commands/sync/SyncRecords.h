#pragma once
#include "foundation/encoding/SignedData.h"
#include "foundation/time/DateTime.h"
#include "player/rewards/RewardLists.h"

// The JSON messages between the game and its server. An optional without a value is sent as null.

// ---- authentication: `sn` names the block that is used
struct MobAuthDto {
    std::string userId, signature;
    FIELDS(userId, signature)
};
struct WsaAuthDto {
    std::string playerId, signature;
    FIELDS(playerId, signature)
};
struct VkAuthDto {
    int64_t viewerId = 0;
    std::string authKey;
    FIELDS(viewerId, authKey)
};
struct DrgAuthDto {
    std::string drAuthCode;
    int sessionHash = 0;
    FIELDS(drAuthCode, sessionHash)
};
struct ServerSignedAuthDto { // for the blocks "fb" and "ig"
    std::string serverSigned;
    FIELDS(serverSigned)
};
struct OkAuthDto {
    int64_t userId = 0;
    std::string sessionKey, authSig;
    FIELDS(userId, sessionKey, authSig)
};
struct MmAuthDto {
    JsonValue params; // the parameters, as the network passed them
    FIELDS(params)
};
struct FsAuthDto {
    int viewerId = 0;
    std::string authKey;
    FIELDS(viewerId, authKey)
};
struct QvAuthDto {
    std::string userId, sessionId, sig;
    FIELDS(userId, sessionId, sig)
};
struct AuthDto {
    std::string platform;
    std::string sn;
    std::optional<VkAuthDto> vk;
    std::optional<DrgAuthDto> drg;
    std::optional<ServerSignedAuthDto> fb;
    std::optional<ServerSignedAuthDto> ig;
    std::optional<OkAuthDto> ok;
    std::optional<MmAuthDto> mm;
    std::optional<FsAuthDto> fs;
    std::optional<QvAuthDto> qv;
    std::optional<MobAuthDto> mob;
    std::optional<WsaAuthDto> wsa;
    std::optional<std::string> playerId; // the device's own id
    FIELDS(platform, sn, vk, drg, fb, ig, ok, mm, fs, qv, mob, wsa, playerId)
};
struct BaseAuthReq {
    std::optional<AuthDto> auth;
    FIELDS(auth)
};

struct InstantGamesAuthReq {
    std::string signedPlayerInfo;
    FIELDS(signedPlayerInfo)
};
struct InstantGamesAuthResp {
    std::string serverSigned;
    FIELDS(serverSigned)
    bool IsAnswer() const { return !serverSigned.empty(); }
};

// ---- payments in a social network, for the CommonPayService class that each network needs (shop/PayServices.h)
struct InstantGamesPaymentReqItem {
    std::string signedRequest; // the platform's signed confirmation of one purchase
    FIELDS(signedRequest)
};
struct InstantGamesPaymentReq : BaseAuthReq {
    std::vector<InstantGamesPaymentReqItem> requests;
    FIELDS_ON(BaseAuthReq, requests)
};
struct InstantGamesPaymentResp {
    std::vector<std::string> results;
    FIELDS(results)
};
struct QvInitPaymentRequestContent {
    std::string productId, locale, cause;
    DateTime time;
    FIELDS(productId, locale, cause, time)
};
struct QvInitPaymentReq : BaseAuthReq {
    SignedDataDto<QvInitPaymentRequestContent> content;
    FIELDS_ON(BaseAuthReq, content)
};
struct QvInitPaymentResp {
    std::string token; // opens the payment page
    bool isSandbox = false;
    FIELDS(token, isSandbox)
    bool IsAnswer() const { return !token.empty(); }
};

// ---- changes that the server has made to the player
struct ServerCommandDto {
    std::string id;
    std::string name;
    JsonValue data;
    FIELDS(id, name, data)
};
struct PayloadSocialDto {
    std::optional<std::string> firstName, pictureUrl;
    FIELDS(firstName, pictureUrl)
};
struct ResponsePayloadDto {
    std::vector<JsonValue> commands; // each is a ServerCommandDto, parsed separately in case one is broken
    std::optional<PayloadSocialDto> social;
    FIELDS(commands, social)
};

// ---- "/init"
struct InitReq : BaseAuthReq {
    bool loadProgress = true;
    std::string clientVersion;
    std::string timeZoneOffset;                         // "03:00:00", "-05:00:00"
    std::optional<SignedDataDto<std::string>> progress; // the local save
    FIELDS_ON(BaseAuthReq, loadProgress, clientVersion, timeZoneOffset, progress)
};
struct InitUpdatePopupDto {
    JsonValue localizedText = JsonValue::Object(); // by language; a value that isn't text counts as missing
    std::optional<std::string> imageUrl;
    bool blockApp = false; // the game can't be played without the update
    FIELDS(localizedText, imageUrl, blockApp)
};
struct InitAfterUpdateDto {
    JsonValue localizedText = JsonValue::Object();
    std::optional<std::string> imageUrl;
    std::vector<RewardDto> rewards;
    FIELDS(localizedText, imageUrl, rewards)
};
struct DeveloperToolsDto {
    bool eligible = false;
    std::string playerId;
    std::string expires;
    FIELDS(eligible, playerId, expires)
};
struct InitResp {
    int64_t time = 0; // the server's time, in Unix milliseconds
    std::string userId;
    std::optional<std::string> socialUserId;
    std::optional<std::string> progress; // none: a new user
    std::optional<InitUpdatePopupDto> updatePopup;
    std::optional<InitAfterUpdateDto> afterUpdate;
    std::optional<SignedDataDto<DeveloperToolsDto>> developerTools;
    std::optional<SignedDataDto<ResponsePayloadDto>> payload;
    std::optional<int64_t> revision; // counts the saves that the server has stored; none: the server doesn't count
    FIELDS(time, userId, socialUserId, progress, updatePopup, afterUpdate, developerTools, payload, revision)
    bool IsAnswer() const { return time > 0 && !userId.empty(); }
};

// ---- "/save"
struct SaveReq : BaseAuthReq {
    std::string progress; // the player's JSON as a text, journal included
    std::string signature;
    std::optional<int64_t> revision; // from the server's last reply; the server refuses a save with an old one (409)
    FIELDS_ON(BaseAuthReq, progress, signature, revision)
};
struct SaveResp {
    int64_t time = 0;
    std::optional<SignedDataDto<ResponsePayloadDto>> payload;
    std::optional<int64_t> revision;
    FIELDS(time, payload, revision)
    bool IsAnswer() const { return time > 0; }
};
