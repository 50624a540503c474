#include "foundation/Platform.h"
#include "engine/Device.h"
#include "engine/Errors.h"
#include "engine/json/JsonRecord.h"
#include "foundation/Log.h"

JSON_RECORD(JsUserDataDto)

static const Log platformLog = Log::create("PlatformImpl");

static std::string DetectPlatform(const PlatformFlags& flags, const std::optional<JsUserDataDto>& userData) {
    if (flags.amazon) // checked first, because such a build also has the flag `android`
        return "amazon";
    if (flags.android) return "android";
    if (flags.ios) return "ios";
    if (flags.webgl) return userData && userData->platform ? *userData->platform : "webgl";
    if (flags.wsa) return "wsa";
#if defined(__APPLE__)
    return "osx";
#elif defined(_WIN32)
    return "windows";
#elif defined(__linux__)
    return "linux";
#else
    platformLog.warn("Unknown Platform.platform");
    return "unknown";
#endif
}

PlatformImpl::PlatformImpl(const PlatformFlags& flags, std::optional<JsUserDataDto> userData, bool inSocialNetwork) {
    UserData = std::move(userData);
    isSocialNetwork = inSocialNetwork;
    if (isSocialNetwork && UserData) socialNetwork = UserData->platform;
    isVk = socialNetwork == "vk";
    isDrg = socialNetwork == "drg";
    isFb = socialNetwork == "fb";
    isIg = socialNetwork == "ig";
    isOk = socialNetwork == "ok";
    isMm = socialNetwork == "mm";
    isFs = socialNetwork == "fs";
    isQv = socialNetwork == "qv";
    isRuSocial = isVk || isOk || isMm || isFs;

    isFacebookAllowed = isFb || (flags.android && !flags.amazon) || flags.ios;
    showFacebookConnect = isFacebookAllowed && !isFb;
    hasUserAvatar = hasUserNick = isIg || isVk || isDrg || isOk || isMm || isFs;
    platform = DetectPlatform(flags, UserData);
    if (isIg && !UserData->ig) throw InvalidOperationError("The launch data of \"ig\" lacks the record \"ig\"");
    isIgBankAvailable = !isIg || UserData->ig->hasPayments;
    isAnonymous = isQv && UserData->qv && UserData->qv->anonymous.value_or(false);
    isWithPlayButton = !isSocialNetwork;
    isCanSyncUser = flags.android || flags.ios || flags.wsa || (flags.webgl && UserData);
    isCanWorkWithoutServer = !isSocialNetwork;
    isFullscreenSupported = flags.webgl && !isIg;

    isEditor = flags.editor;
    isZqEditorOnly = flags.zqEditorOnly;
    isDev = flags.dev;
    isWebgl = flags.webgl;
    isAndroid = flags.android;
    isAmazon = flags.amazon;
    isGooglePlay = flags.android && !flags.amazon;
    isIos = flags.ios;
    isWsa = flags.wsa;
    isStandalone = flags.standalone;
}

PlatformImpl PlatformImpl::DefaultInit() {
    const auto page = Device::LaunchData();
    if (!page) return {PlatformFlags{.android = true}, std::nullopt, false};
    std::optional<JsUserDataDto> data;
    if (*page != "null") data = JsonHelper::Deserialize<JsUserDataDto>(*page);
    const bool isInNetwork = data && data->platform;
    return {PlatformFlags{.webgl = true}, std::move(data), isInNetwork};
}
