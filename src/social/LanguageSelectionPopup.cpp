#include "social/LanguageSelectionPopup.h"
#include "commands/core/CommandsOldModule.h"
#include "commands/families/Settings.h"
#include "ui/nls/NLS.h"

void LanguageButton::SetCallback(std::function<void()> callback) {
    button->onClick.Clear();
    if (callback) button->onClick.Add(this, std::move(callback));
}
void LanguageButton::Show(Lang lang, bool isCurrent) {
    for (auto& text : {languageTxt, languageSelectedTxt}) text->SetText(OwnName(lang));
    languageTxt->object->SetActive(!isCurrent);
    languageSelectedTxt->object->SetActive(isCurrent);
    check->SetActive(isCurrent);
}

LanguageSelectionPopup& LanguageSelectionPopup::Init(App& newApp) {
    app = &newApp;
    for (auto& close : {closeBtn, blackVeil}) close->onClick.Add(this, [this] { HideAndClose(); });
    for (auto& [button, lang] :
         {std::pair(en, Lang::en), {fr, Lang::fr}, {es, Lang::es}, {ru, Lang::ru}, {de, Lang::de}, {lv, Lang::lv}, {it, Lang::it}}) {
        button->SetCallback([this, lang = lang] { ChangeLanguage(lang); });
        button->Show(lang, lang == NLS::CurrentLang());
    }
    Initialized();
    return *this;
}
void LanguageSelectionPopup::ChangeLanguage(Lang lang) {
    app->commandsOld->Execute(ChangeLanguageCommand{lang});
    HideAndClose();
}
