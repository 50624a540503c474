#include "app/StartScreens.h"
#include "commands/families/Settings.h"
#include "engine/Device.h"
#include "foundation/GameSettings.h"
#include "player/state/Player.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"

static void ShowLogo(SceneObject& english, SceneObject& russian) {
    russian.SetActive(NLS::CurrentLang() == Lang::ru);
    english.SetActive(!russian.IsActive());
}

void AppLoadingScreen::GetOrCreateAndShow() {
    if (instance) return;
    instance = Templates::Create<AppLoadingScreen>();
    ShowLogo(*instance->logoEn, *instance->logoRu);
    instance->Initialized();
    instance->object->KeepAcrossScenes();
}
void AppLoadingScreen::HideLoadingProgress() {
    if (instance) instance->loadingTxt->object->SetActive(false);
}
void AppLoadingScreen::Close() {
    if (instance) instance->CloseRaw();
    instance = nullptr;
}

void AppStartGDPRScreen::InitAndShow(App& app, std::function<void()> onAccepted) {
    for (auto [button, url] : {std::pair(termsOfUseBtn.get(), GameSettings::Get().termsOfUseUrl), std::pair(privacyPolicyBtn.get(), GameSettings::Get().privacyPolicyUrl)}) {
        button->interactable = !url.empty();
        button->onClick.Add(this, [url] { Device::OpenAddress(url); });
    }
    acceptBtn->onClick.Add(this, [this, &app, onAccepted = std::move(onAccepted)] {
        app.commands->CheckAndExecute(SetAcceptedGDPRCommand());
        HideAndClose(onAccepted);
    });
    root->object->Find("closeBtn")->SetActive(false);   // nothing else leads on
    AppLoadingScreen::HideLoadingProgress();
    Initialized();
    StartTask();
}

void AppStartScreen::InitAndShow(std::function<void()> onPlayClicked) {
    object->KeepAcrossScenes();
    ShowLogo(*logoEn, *logoRu);
    AppLoadingScreen::HideLoadingProgress();
    playBtn->onClick.Add(this, [this, onPlayClicked = std::move(onPlayClicked)] {
        playBtn->onClick.Clear();                       // a second tap starts nothing more
        onPlayClicked();
    });
    Initialized();
    StartTask();
    playBtn->transform->SetLocalScale(0);
    Tweens::Scale(playBtn->transform, 1, 0.2f).SetEase(Ease::OutBack);
}

AppUpdatePopup& AppUpdatePopup::Init(const InitUpdatePopupDto& update) {
    auto& texts = update.localizedText;
    const std::string own = EnumName(NLS::CurrentLang());
    text->SetText(texts.Contains(own) ? texts.At(own) : texts.Contains("en") ? texts.At("en") : "");
    closeBtn->object->SetActive(!update.blockApp);
    updateBtn->onClick.Add(this, [this] {               // there is no store page that a desktop could open
        EngineLog::Write(LogLevel::error, "AppUpdatePopup", "Unsupported platform to open update page");
        HideAndClose();
    });
    if (!update.blockApp)
        for (Btn* button : {closeBtn.get(), blackVeil.get()}) button->onClick.Add(this, [this] { HideAndClose(); });
    Initialized();
    return *this;
}

MessagePopup& MessagePopup::ShowNow(const std::string& titleId, const std::string& textId, const std::string& buttonId, std::function<void()> onButton) {
    auto& popup = Templates::Create<MessagePopup>();
    popup.object->KeepAcrossScenes();
    popup.object->Need<Canvas>().sortingOrder = 160;    // over curtain and loading screen
    LocalizedText::Of(*popup.title).Initialize(titleId);
    LocalizedText::Of(*popup.text).Initialize(textId);
    LocalizedText::Of(*popup.buttonTxt).Initialize(buttonId);
    popup.root->object->Find("closeBtn")->SetActive(false);
    popup.button->onClick.Add(&popup, [&popup, onButton = std::move(onButton)] { popup.HideAndClose(onButton); });
    popup.Initialized();
    popup.StartTask();
    return popup;
}
