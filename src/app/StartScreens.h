#pragma once
#include "engine/draw/Label.h"
#include "commands/sync/SyncRecords.h"
#include "ui/App.h"
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

// What stands between the start of the program and the game.

class AppLoadingScreen : public BasePopup {
public:
    static constexpr UseTemplate useTemplate{"AppLoadingScreen"};
    Ref<SceneObject> logoEn, logoRu;
    Ref<Label> loadingTxt;
    FIELDS(logoEn, logoRu, loadingTxt)

    static void GetOrCreateAndShow();
    static void HideLoadingProgress();
    static void Close();

private:
    static inline Ref<AppLoadingScreen> instance;
};

// Before the very first game: terms and privacy. Nothing else leads on.
class AppStartGDPRScreen : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"AppStartGDPRScreen"};
    Ref<Btn> termsOfUseBtn, privacyPolicyBtn, acceptBtn;
    FIELDS_ON(CommonPopup, termsOfUseBtn, privacyPolicyBtn, acceptBtn)
    void InitAndShow(App& app, std::function<void()> onAccepted);
};

class AppStartScreen : public BasePopup {
public:
    static constexpr UseTemplate useTemplate{"AppStartScreen"};
    Ref<SceneObject> logoEn, logoRu;
    Ref<Btn> playBtn;
    FIELDS(logoEn, logoRu, playBtn)
    void InitAndShow(std::function<void()> onPlayClicked);
};

// The game server asks for a newer program, and may insist on it.
class AppUpdatePopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"AppUpdatePopup"};
    Ref<Label> text;
    Ref<Btn> updateBtn, closeBtn;
    FIELDS_ON(CommonPopup, text, updateBtn, closeBtn)
    AppUpdatePopup& Init(const InitUpdatePopupDto& update);
};

// A message with one button, which nothing else closes: no connection, a save that can't be written.
class MessagePopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"MessagePopup"};
    Ref<Label> title, text, buttonTxt;
    Ref<Btn> button;
    FIELDS_ON(CommonPopup, title, text, buttonTxt, button)

    // Above everything, at once, and across scenes.
    static MessagePopup& ShowNow(const std::string& titleId, const std::string& textId, const std::string& buttonId, std::function<void()> onButton = {});
};
