#include "social/OutsideAdm.h"
#include "engine/overlay/Gui.h"
#include "social/FacebookLoginRewardPopup.h"
#include "ui/services/People.h"
#include "ui/services/Sdks.h"

AdmSection OutsideAdm::CreateFirebase(App& app) {
    if (!app.Get<FirebaseSdk>().IsThere()) return {};
    return [&sdk = app.Get<FirebaseSdk>()] {
        for (const char* kind : {"Abort", "FatalError", "AccessViolation", "PureVirtualFunction"})
            if (Gui::Button(kind, {.width = 200})) sdk.ForceCrash(kind);
        if (Gui::Button("LogException", {.width = 200})) sdk.LogException("[FirebaseTest] Test LogException");
        if (Gui::Button("throw", {.width = 200})) throw Error("[FirebaseTest] Test exception please ignore");
    };
}
AdmSection OutsideAdm::CreateInstantGames(App& app) {
    if (!app.Get<IgSocialModule>().IsAvailable()) return {};
    return [&sdk = app.Get<IgSdk>()] {
        static const std::string dot = "data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///ywAAAAAAQABAAACAUwAOw==";
        if (Gui::Button("CreateShortcutIfCan", {.width = 150})) sdk.CreateShortcut([](bool) {});
        if (Gui::Button("SubscribeBotIfCan", {.width = 150})) sdk.SubscribeBot([](bool) {});
        if (Gui::Button("Share", {.width = 150})) sdk.Share("Test", dot);
        if (Gui::Button("Invite", {.width = 150})) sdk.Invite("Test", dot);
        if (Gui::Button("ChooseContext", {.width = 150})) sdk.ChooseContext();
    };
}
UITaskRef OutsideAdm::CreateFacebookLoginReward(App&, int coins) { return Templates::Create<FacebookLoginRewardPopup>().Init(ItemReward::Coins(coins)); }
