#pragma once
#include "social/ProfileParts.h"
#include "ui/widgets/SoundSwitch.h"

// The player's settings: profile, sounds and language.
class SettingsPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"SettingsPopup"};
    Ref<Btn> closeBtn, editProfileBtn, languageBtn, facebookBtn, inviteBtn, copyBtn, infoBtn;
    Ref<SceneObject> facebookPrizeIcon; // shown while the first login still brings a gift
    Ref<Label> languageTxt, facebookTxt, nickTxt, devId;
    Ref<Image> avatarImage;
    std::vector<Ref<SoundSwitch>> switches;
    Ref<FlyTextAnimator> flyText;
    FIELDS_ON(CommonPopup, closeBtn, editProfileBtn, languageBtn, facebookBtn, inviteBtn, copyBtn, infoBtn, facebookPrizeIcon, languageTxt,
              facebookTxt, nickTxt, devId, avatarImage, ("switch", switches), flyText)

    SettingsPopup& Init(App& newApp, PlayerAvatar& newAvatar);
    void OnUiEvent(const UIEvent& event) override;

private:
    void ShowPlayer();
    Task<> PrepareFaces();
    void UpdateFacebookBtn();
    void OnFacebookClicked();
    App* app = nullptr;
    PlayerAvatar* avatar = nullptr;
};
