#pragma once
#include "social/ProfileParts.h"
#include "ui/widgets/SoundSwitch.h"

// Everything that a player may set: who she is, what she hears, which language she reads.
class SettingsPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"SettingsPopup"};
    Ref<Btn> closeBtn, editProfileBtn, languageBtn, facebookBtn, inviteBtn, copyBtn, infoBtn;
    Ref<SceneObject> facebookPrizeIcon;                 // a gift waits for who logs in
    Ref<Label> languageTxt, facebookTxt, nickTxt, devId;
    Ref<Image> avatarImage;
    std::vector<Ref<SoundSwitch>> switches;
    Ref<FlyTextAnimator> flyText;
    FIELDS_ON(CommonPopup, closeBtn, editProfileBtn, languageBtn, facebookBtn, inviteBtn, copyBtn, infoBtn, facebookPrizeIcon, languageTxt,
              facebookTxt, nickTxt, devId, avatarImage, ("switch", switches), flyText)

    SettingsPopup& Init(App& newApp, OwnFace& newFace);
    void OnUiEvent(const UIEvent& event) override;

private:
    void ShowMe();
    Task<> PrepareFaces();
    void UpdateFacebookBtn();
    void OnFacebookClicked();
    App* app = nullptr;
    OwnFace* face = nullptr;
};
