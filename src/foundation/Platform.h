#pragma once
#include <optional>
#include <string>
#include "engine/Fields.h"
#include "engine/json/Json.h"

// Where the game runs and what that allows. Determined once at start-up; features check this and never the operating system.

// The target of a build.
struct PlatformFlags {
    bool dev = false;
    bool editor = false;
    bool zqEditorOnly = false; // a build that contains only the level editor
    bool amazon = false;       // an Android build for the store of this name
    bool android = false;
    bool ios = false;
    bool webgl = false;
    bool standalone = false;
    bool wsa = false; // Windows Store
};

// The launch parameters that a web page passes to the game. Only the record of the launching network is set.
struct VkDataDto {
    int64_t viewer_id = 0;
    std::string auth_key, referrer, hash;
    std::optional<int> promoId;
    FIELDS(viewer_id, auth_key, referrer, hash, promoId)
};
struct DrgDataDto {
    std::string dr_auth_status, dr_auth_code;
    int session_hash = 0;
    std::string domain, gift;
    FIELDS(dr_auth_status, dr_auth_code, session_hash, domain, gift)
};
struct FbDataDto {
    std::string serverSigned, referrer;
    FIELDS(serverSigned, referrer)
};
struct IgDataDto {
    std::string fbSignature, playerName, playerPhoto;
    bool hasPayments = false;
    FIELDS(fbSignature, playerName, playerPhoto, hasPayments)
};
struct OkDataDto {
    int64_t logged_user_id = 0;
    std::string session_key, session_secret_key, auth_sig, refplace, referer, custom_args, application_key;
    bool mob = false;
    FIELDS(logged_user_id, session_key, session_secret_key, auth_sig, refplace, referer, custom_args, application_key, mob)
};
struct FsDataDto {
    int viewerId = 0;
    std::string authKey, gift;
    FIELDS(viewerId, authKey, gift)
};
struct QvDataDto {
    std::string userId, sessionId, sig;
    std::optional<bool> anonymous, hasProgress;
    std::string anonymousUserId;
    FIELDS(userId, sessionId, sig, anonymous, hasProgress, anonymousUserId)
};
struct JsUserDataDto {
    std::optional<std::string> platform; // "vk", "ok", "mm", "fs", "drg", "fb", "ig" or "qv"
    std::optional<std::string> syncServerBaseUrl;
    std::optional<VkDataDto> vk;
    std::optional<DrgDataDto> drg;
    std::optional<FbDataDto> fb;
    std::optional<IgDataDto> ig;
    std::optional<OkDataDto> ok;
    std::optional<JsonValue> mm; // JSON of any form
    std::optional<FsDataDto> fs;
    std::optional<QvDataDto> qv;
    FIELDS(platform, syncServerBaseUrl, vk, drg, fb, ig, ok, mm, fs, qv)
};

struct Platform {
    std::string platform;         // "android", "linux", "fb", …
    bool isSocialNetwork = false; // whether the game was started inside a social network
    std::optional<std::string> socialNetwork;
    bool isFacebookAllowed = false;
    bool showFacebookConnect = false;
    bool hasUserAvatar = false; // whether the network provides the player's picture and name
    bool hasUserNick = false;
    bool isAnonymous = false;
    bool isVk = false, isDrg = false, isFb = false, isIg = false, isOk = false, isMm = false, isFs = false, isQv = false;
    bool isIgBankAvailable = true;
    bool isWithPlayButton = true;
    bool isCanSyncUser = false; // whether progress is synced with the game server
    bool isCanWorkWithoutServer = true;
    bool isFullscreenSupported = false;
    bool isRuSocial = false;
    bool isEditor = false;
    bool isZqEditorOnly = false;
    bool isDev = false;
    bool noLives = false;
    bool isWebgl = false, isAndroid = false, isAmazon = false, isGooglePlay = false, isIos = false, isWsa = false;
    bool isStandalone = false;
    std::optional<JsUserDataDto> UserData;
};

struct PlatformImpl : Platform {
    PlatformImpl(const PlatformFlags& flags, std::optional<JsUserDataDto> userData, bool isSocialNetwork);
    // Uses the launch parameters from the web page. Without a page, the platform is Android.
    static PlatformImpl DefaultInit();
};
