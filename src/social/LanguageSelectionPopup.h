#pragma once
#include "social/ProfileParts.h"

class LanguageButton : public Component {
public:
    Ref<Btn> button;
    Ref<Label> languageTxt, languageSelectedTxt;
    Ref<SceneObject> check;
    FIELDS(button, languageTxt, languageSelectedTxt, check)
    void SetCallback(std::function<void()> callback);
    void Show(Lang lang, bool isCurrent);
};

// Lists each language by its own name. A tap also changes the language of the screens behind the popup.
class LanguageSelectionPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"LanguageSelectionPopup"};
    Ref<Btn> closeBtn;
    Ref<LanguageButton> en, fr, es, ru, de, lv, it;
    FIELDS_ON(CommonPopup, closeBtn, en, fr, es, ru, de, lv, it)
    LanguageSelectionPopup& Init(App& newApp);

private:
    void ChangeLanguage(Lang lang);
    App* app = nullptr;
};
