#include "social/OutsideAdm.h"
#include "engine/overlay/Gui.h"
#include "social/FacebookLoginRewardPopup.h"
#include "ui/services/People.h"
#include "ui/services/Sdks.h"

void CrashlyticsTester::OnUpdate() {
    if (updatesBeforeException-- > 0) return;
    updatesBeforeException = 60;
    throw Error("[FirebaseTest] Test exception please ignore (CrashlyticsTester)");
}
static void FailLater() {
    SceneObject& object = SceneObject::New("[FirebaseTest]");
    object.transform->Invoke(0.1f, [] { throw Error("[FirebaseTest] Test exception from coroutine please ignore"); });
    object.Destroy(5);
}

AdmSection OutsideAdm::CreateFirebase(App& app) {
    return [&sdk = app.Get<FirebaseSdk>()] {
        const bool isThere = sdk.IsAvailable();
        Gui::Label(fmt::format("[Firebase] initialized: {}, IsCollectionEnabled:{}", isThere ? "True" : "False",
                               isThere && sdk.IsCollectionEnabled() ? "True" : "False"));
        if (!isThere) return;
        {
            Gui::Row row;
            Gui::Label("ForceCrash", {.width = 80});
            for (const char* kind : {"Abort", "FatalError", "AccessViolation", "PureVirtualFunction"})
                if (Gui::Button(kind, {.width = 130})) sdk.ForceCrash(kind);
        }
        {
            Gui::Row row;
            if (Gui::Button("throw", {.width = 200})) throw Error("[FirebaseTest] Test exception please ignore");
            if (Gui::Button("throw from coroutine", {.width = 200})) FailLater();
            if (Gui::Button("CrashlyticsTester(60s)", {.width = 200})) SceneObject::New("[CrashlyticsTester]").Add<CrashlyticsTester>();
        }
        {
            Gui::Row row;
            if (Gui::Button("LogException", {.width = 200})) sdk.LogException("[FirebaseTest] Test LogException");
            const Gui::Disabled never(true); // disabled, because no report can be written after a stack overflow
            Gui::Button("Do stack overflow", {.width = 200});
        }
        Gui::Row row;
        Gui::Label("LogLevel: " + sdk.LogLevel(), {.width = 200});
        for (const char* level : {"Info", "Debug"})
            if (Gui::Button(level, {.width = 100})) sdk.SetLogLevel(level);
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
UITaskRef OutsideAdm::CreateFacebookLoginReward(App&, int coins) {
    return Templates::Create<FacebookLoginRewardPopup>().Init(ItemReward::Coins(coins));
}
