#include "foundation/Platform.h"
#include <doctest/doctest.h>
#include "engine/Errors.h"

TEST_CASE("The platform says where the game runs and what that allows") {
    PlatformImpl store = PlatformImpl::DefaultInit();
    CHECK(store.platform == "android");
    CHECK((store.isAndroid && store.isGooglePlay && store.isFacebookAllowed && store.showFacebookConnect));
    CHECK((store.isCanSyncUser && store.isCanWorkWithoutServer && store.isWithPlayButton && store.isIgBankAvailable));
    CHECK(!(store.isSocialNetwork || store.hasUserAvatar || store.isAnonymous || store.isFullscreenSupported || store.noLives));

    PlatformImpl amazon({.amazon = true, .android = true}, {}, false);
    CHECK(amazon.platform == "amazon");
    CHECK(!(amazon.isGooglePlay || amazon.isFacebookAllowed));

    PlatformImpl page({.webgl = true}, {}, false);
    CHECK(page.platform == "webgl");
    CHECK(!page.isCanSyncUser);
    CHECK(page.isFullscreenSupported);
}

TEST_CASE("A social network is recognised by the tag in its launch data") {
    auto launch = [](const char* tag, JsUserDataDto data = {}, bool isSocialNetwork = true) {
        data.platform = tag;
        return PlatformImpl({.webgl = true}, data, isSocialNetwork);
    };
    PlatformImpl fb = launch("fb");
    CHECK((fb.isFb && fb.isFacebookAllowed && fb.isCanSyncUser));
    CHECK(!(fb.showFacebookConnect || fb.hasUserAvatar || fb.isWithPlayButton || fb.isCanWorkWithoutServer));
    CHECK((launch("vk").isRuSocial && launch("vk").hasUserNick));
    CHECK((launch("VK").platform == "VK" && !launch("VK").isVk));
    CHECK(!launch("vk", {}, false).isVk);
    CHECK(!launch("ig", {.ig = IgDataDto{}}).isIgBankAvailable);
    CHECK_THROWS_AS(launch("ig"), InvalidOperationError);
    CHECK(!launch("qv", {.qv = QvDataDto{}}).isAnonymous);
    CHECK(launch("qv", {.qv = QvDataDto{.anonymous = true}}).isAnonymous);
}
