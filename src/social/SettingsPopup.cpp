#include "social/SettingsPopup.h"
#include "commands/families/Settings.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Screen.h"
#include "player/state/Player.h"
#include "social/EditProfilePopup.h"
#include "social/LanguageSelectionPopup.h"
#include "social/SettingsInfoPopup.h"
#include "ui/events/UIEvents.h"
#include "ui/helpers/SceneHelpers.h"
#include "ui/nls/NLS.h"
#include "ui/nls/TextId.h"
#include "ui/services/People.h"

SettingsPopup& SettingsPopup::Init(App& newApp, PlayerAvatar& newAvatar) {
    app = &newApp;
    avatar = &newAvatar;
    for (auto& button : {closeBtn, blackVeil}) button->onClick.Add(this, [this] { HideAndClose(); });
    for (auto& one : switches) one->Init(*app);

    editProfileBtn->onClick.Add(this, [this] {
        auto& popup = Templates::Create<EditProfilePopup>().Init(*app, *avatar);
        popup.onFinish.Add(this, [this] {
            UIEventManager::OnEvent(PlayerAvatarChangedEvent());
            ShowPlayer();
        });
        GoIn(popup);
    });
    languageTxt->SetText(OwnName(NLS::CurrentLang()));
    languageBtn->onClick.Add(this, [this] {
        auto& popup = Templates::Create<LanguageSelectionPopup>().Init(*app);
        popup.onFinish.Add(this, [this] {
            languageTxt->SetText(OwnName(NLS::CurrentLang()));
            UpdateFacebookBtn();
        });
        GoIn(popup);
    });

    auto& facebook = app->Get<FacebookModule>();
    facebookBtn->object->SetActive(app->platform.showFacebookConnect && facebook.IsAvailable());
    facebookBtn->interactable = facebook.IsInitialized();
    facebookBtn->onClick.Add(this, [this] { OnFacebookClicked(); });
    UpdateFacebookBtn();
    inviteBtn->object->SetActive(app->Get<IgSocialModule>().IsAvailable());
    inviteBtn->onClick.Add(this, [this] {
        app->Get<IgSocialModule>().Invite(TextId::ig_inviteText.GetText(),
                                          ImageUtils::JpgToBase64(EncodeJpg(ResourcesHelper::LoadSprite("logo")->Read())));
    });

    infoBtn->object->SetActive(!app->platform.isIg);
    infoBtn->onClick.Add(this, [this] { GoIn(Templates::Create<SettingsInfoPopup>().Init(*app)); });
    devId->SetText(SupportId(*app));
    copyBtn->onClick.Add(this, [this] { CopyAndConfirm(SupportId(*app), *flyText); });
    ShowPlayer();
    Start(PrepareFaces());
    Initialized();
    return *this;
}

// Loads one page of the avatars' atlas in each frame. All in one frame would make the screen stutter.
Task<> SettingsPopup::PrepareFaces() {
    while (Atlas::LoadNextPage("avatars", Screen::IsDense())) co_await NextFrame();
}

// The reply of a social network and the player's picture may arrive while the popup is open.
void SettingsPopup::OnUiEvent(const UIEvent& event) {
    if (app && event.Is<PlayerAvatarChangedEvent>()) ShowPlayer();
    if (app && event.Is<FacebookConnectDisconnectEvent>()) UpdateFacebookBtn();
}
void SettingsPopup::ShowPlayer() {
    const std::string nick = app->player().social.nick.value_or("");
    nickTxt->object->SetActive(!nick.empty());
    nickTxt->SetText(nick);
    avatar->ShowIn(*app, *avatarImage);
}

void SettingsPopup::UpdateFacebookBtn() {
    const bool isLoggedIn = app->Get<FacebookModule>().IsLoggedIn();
    facebookTxt->SetText(isLoggedIn ? TextId::facebook_disconnect_btn.GetText() : TextId::facebook_connect_btn.GetText());
    facebookPrizeIcon->SetActive(!isLoggedIn && !app->player().facebook.loginRewarded);
}

// Nothing else can be tapped until Connect calls back, which it always does.
void SettingsPopup::OnFacebookClicked() {
    SetInteractable(false);
    auto& facebook = app->Get<FacebookModule>();
    if (facebook.IsLoggedIn()) {
        facebook.Disconnect();
        UpdateFacebookBtn();
        ShowPlayer();
        SetInteractable(true);
        return;
    }
    facebook.Connect([self = Ref(this)] {
        if (!self || self->IsFinishingOrFinished()) return;
        App& app = *self->app;
        if (app.Get<FacebookModule>().IsLoggedIn()) {
            app.Get<FacebookModule>().OnLoggedIn();
            if (CommonPopup* reward = app.Get<ProfilePopups>().MaybeCreateLoginReward(app)) {
                reward->onFinish.Add(self.get(), [self] { self->ShowPlayer(); });
                self->GoIn(*reward);
            }
        }
        self->UpdateFacebookBtn();
        self->Invoke(0.1f, [self] { self->SetInteractable(true); });
    });
}
