#pragma once
#include "engine/draw/Label.h"
#include "ui/App.h"
#include "ui/effects/FlyGroup.h"
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

// What stands between the start of the program and the game.

// The loading picture. There is one at a time, and it outlives scenes.
class AppLoadingScreen : public BasePopup {
public:
    static constexpr UseTemplate useTemplate{"AppLoadingScreen", {"TownLoadingScreen"}};
    Optional<SceneObject> logoEn, logoRu;
    Ref<Label> loadingTxt;
    Ref<Label> debugTxt;
    FIELDS(logoEn, logoRu, loadingTxt, debugTxt)

    enum class Style { AppLoading, TrainLoading };      // at the start; by train from town to town
    // `warnings`: what a developer has switched on and should not forget.
    static void GetOrCreateAndShow(const Platform& platform, Style style, const std::string& warnings = "");
    static void HideLoadingProgress();
    static void FadeLogo(bool isSeen);                  // away while a popup lies over it
    static void Close();

private:
    static inline Ref<AppLoadingScreen> instance;
};

// Asks to accept terms and privacy, before the very first game. Nothing else leads on.
class AppStartGDPRScreen : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"AppStartGDPRScreen"};
    Ref<Btn> termsOfUseBtn, privacyPolicyBtn, acceptBtn;
    Ref<FlyTextAnimator> flyText;                       // without a browser the address is copied
    FIELDS_ON(CommonPopup, termsOfUseBtn, privacyPolicyBtn, acceptBtn, flyText)
    void InitAndShow(App& app, std::function<void()> onAccepted);
};

class AppStartScreen : public BasePopup {
public:
    static constexpr UseTemplate useTemplate{"AppStartScreen"};
    Ref<SceneObject> logoEn, logoRu, gift;              // the gift for connecting
    Ref<Btn> playBtn, facebookBtn, levelEditorBtn, skipTutorialBtn;
    FIELDS(logoEn, logoRu, gift, playBtn, facebookBtn, levelEditorBtn, skipTutorialBtn)

    struct Ways {
        std::function<void()> onPlayClicked, onPlayButtonShown, onLevelEditorClicked, onSkipTutorialClicked;
    };
    void InitAndShow(App& newApp, Ways newWays);

private:
    void OfferFacebook();
    Sequence PopIn(Transform* part, float delay = 0);
    App* app = nullptr;
    Ways ways;
};
