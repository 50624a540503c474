#include "app/StartScreens.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Settings.h"
#include "engine/draw/Atlas.h"
#include "player/state/Player.h"
#include "ui/helpers/LegalPages.h"
#include "ui/nls/NLS.h"
#include "ui/nls/TextId.h"
#include "ui/services/Developers.h"
#include "ui/services/People.h"

static void ShowLogo(SceneObject& english, SceneObject& russian, const Platform& platform) {
    russian.SetActive(platform.isRuSocial || NLS::CurrentLang() == Lang::ru);
    english.SetActive(!russian.IsActive());
}

void AppLoadingScreen::GetOrCreateAndShow(const Platform& platform, Style style, const std::string& warnings) {
    if (instance) return;
    instance = Templates::Create<AppLoadingScreen>(style == Style::AppLoading ? useTemplate.path : useTemplate.optionalPaths[0]);
    if (instance->logoEn && instance->logoRu) {
        auto showLogo = [screen = instance.get(), &platform] { ShowLogo(*screen->logoEn, *screen->logoRu, platform); };
        showLogo();
        NLS::onLocaleChanged.Add(instance.get(), showLogo); // the logo changes when the player's own language is known
    }
    instance->debugTxt->SetText(warnings);
    instance->Initialized();
    instance->object->KeepAcrossScenes();
}
void AppLoadingScreen::HideLoadingProgress() {
    if (instance) instance->loadingTxt->object->SetActive(false);
}
void AppLoadingScreen::OnUpdate() {
    const auto* popup = World::FindFirst<CommonPopup>();
    const bool isOpen = popup && popup->blackVeil->transform->LocalScale().x > 0; // in a browser it may still wait for its pictures
    if (std::exchange(isCovered, isOpen) == isOpen) return;
    for (SceneObject* part : {logoEn.get(), logoRu.get(), loadingTxt->object})
        if (part) Tweens::Fade(&part->GetOrAdd<CanvasGroup>(), isOpen ? 0.0f : 1.0f, 0.2f);
}
void AppLoadingScreen::Close() {
    if (instance) instance->CloseRaw();
    instance = nullptr;
}

void AppLoadingScreen::OnDestroyed() {
    BasePopup::OnDestroyed();
    if (!instance) Atlas::Unload("start/background");
}

void AppStartGDPRScreen::InitAndShow(App& app, std::function<void()> onAccepted) {
    for (auto [button, page] :
         {std::pair(termsOfUseBtn.get(), LegalPages::Page::terms), std::pair(privacyPolicyBtn.get(), LegalPages::Page::privacy)}) {
        button->interactable = LegalPages::Has(page);
        if (!button->interactable) button->object->Need<CanvasGroup>().alpha = 0.45f; // a link without a page is dimmed
        button->onClick.Add(this, [this, page] {
            if (!LegalPages::Open(page))
                flyText->PlayFlyTextAnim({.distance = 50, .text = TextId::universal_copied.GetText(), .duration = 1.5f});
        });
    }
    acceptBtn->onClick.Add(this, [this, &app, onAccepted = std::move(onAccepted)] {
        app.commands->CheckAndExecute(SetAcceptedGDPRCommand());
        HideAndClose(onAccepted);
    });
    HideCloseButton(); // only accepting continues the game
    Initialized();
    StartTask();
}

void AppStartScreen::InitAndShow(App& newApp, Callbacks newCallbacks) {
    app = &newApp;
    callbacks = std::move(newCallbacks);
    object->KeepAcrossScenes();
    ShowLogo(*logoEn, *logoRu, app->platform);
    levelEditorBtn->object->SetActive(app->platform.isDev && callbacks.onLevelEditorClicked);
    skipTutorialBtn->object->SetActive(app->Get<AdmModule>().IsAdm() && app->player().CampaignProgress() < 2);
    for (auto [button, callback] : {std::pair(playBtn.get(), &Callbacks::onPlayClicked),
                                    {levelEditorBtn.get(), &Callbacks::onLevelEditorClicked},
                                    {skipTutorialBtn.get(), &Callbacks::onSkipTutorialClicked}})
        button->onClick.Add(this, [this, callback] {
            for (auto& one : {playBtn, levelEditorBtn, skipTutorialBtn}) one->onClick.Clear(); // only the first tap counts
            (std::exchange(callbacks, {}).*callback)();
        });
    facebookBtn->object->SetActive(false);
    AppLoadingScreen::HideLoadingProgress();
    Initialized();
    StartTask();
    canvasGroup->alpha = 0; // fades in over the loading screen, which shows the same picture
    Tweens::Fade(canvasGroup.get(), 1, 0.2f);
    playBtn->object->SetActive(app->platform.isWithPlayButton);
    if (app->platform.isWithPlayButton) {
        PopIn(playBtn->transform).AppendCallback([this] {
            if (callbacks.onPlayButtonShown) callbacks.onPlayButtonShown(); // `callbacks` is empty after a tap on a button
        });
    } else {
        callbacks.onPlayClicked();
    }
    if (!app->platform.isFacebookAllowed) return;
    app->Get<FacebookModule>().Init([app = app, self = Ref(this)] {
        if (app->Get<FacebookModule>().IsLoggedIn()) app->Get<FacebookModule>().OnLoggedIn();
        else if (self) self->OfferFacebook();
    });
}
Sequence AppStartScreen::PopIn(Transform* part, float delay) {
    part->SetLocalScale(0);
    Sequence show = Tweens::NewSequence(this);
    show.AppendInterval(delay).Append(Tweens::Scale(part, 1, 0.2f).SetEase(Ease::OutBack));
    return show;
}

void AppStartScreen::OfferFacebook() {
    const bool waitsForPlay(playBtn->onClick);
    if (!app->platform.showFacebookConnect || !waitsForPlay) return;
    facebookBtn->onClick.Add(this, [this] {
        app->Get<FacebookModule>().Connect([app = app, self = Ref(this)] {
            if (!app->Get<FacebookModule>().IsLoggedIn()) return;  // the button stays for another try
            if (self) self->facebookBtn->object->SetActive(false); // the player may have left the start screen
            app->Get<FacebookModule>().OnLoggedIn();
        });
    });
    facebookBtn->object->SetActive(true);
    gift->SetActive(!app->player().facebook.loginRewarded);
    PopIn(facebookBtn->transform, 0.2f);
    PopIn(gift->transform, 0.5f);
}
