#pragma once
#include "engine/draw/Label.h"
#include "ui/App.h"
#include "ui/effects/FlyGroup.h"
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

// The screens between the start of the program and the game itself.

// The loading picture. There is only one at a time, and it stays open when the scene changes.
class AppLoadingScreen : public BasePopup {
public:
    static constexpr UseTemplate useTemplate{"AppLoadingScreen", {"TownLoadingScreen"}};
    Optional<SceneObject> logoEn, logoRu;
    Ref<Label> loadingTxt;
    Ref<Label> debugTxt;
    FIELDS(logoEn, logoRu, loadingTxt, debugTxt)

    enum class Style { AppLoading, TrainLoading }; // the picture at the start, and the one on the train between the towns
    // `warnings` names what a developer has switched on and may have forgotten.
    static void GetOrCreateAndShow(const Platform& platform, Style style, const std::string& warnings = "");
    static void HideLoadingProgress();
    static void Close();
    void OnUpdate() override; // hides title and text while a popup is open, because they would stick out behind it
    void OnDestroyed() override;

private:
    static inline Ref<AppLoadingScreen> instance;
    bool isCovered = false;
};

// Asks the player to accept the terms and the privacy policy, before the very first game. Only accepting continues the game.
class AppStartGDPRScreen : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"AppStartGDPR"};
    Ref<Btn> termsOfUseBtn, privacyPolicyBtn, acceptBtn;
    Ref<FlyTextAnimator> flyText; // says that the address was copied, if there is no browser
    FIELDS_ON(CommonPopup, termsOfUseBtn, privacyPolicyBtn, acceptBtn, flyText)
    void InitAndShow(App& app, std::function<void()> onAccepted);
};

class AppStartScreen : public BasePopup {
public:
    static constexpr UseTemplate useTemplate{"AppStartScreen"};
    Ref<SceneObject> logoEn, logoRu, gift; // gift: shows that connecting to the social network is rewarded
    Ref<Btn> playBtn, facebookBtn, levelEditorBtn, skipTutorialBtn;
    FIELDS(logoEn, logoRu, gift, playBtn, facebookBtn, levelEditorBtn, skipTutorialBtn)

    struct Callbacks {
        std::function<void()> onPlayClicked, onPlayButtonShown, onLevelEditorClicked, onSkipTutorialClicked;
    };
    void InitAndShow(App& newApp, Callbacks newCallbacks);

private:
    void OfferFacebook();
    Sequence PopIn(Transform* part, float delay = 0);
    App* app = nullptr;
    Callbacks callbacks;
};
