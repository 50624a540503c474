#include "social/SettingsInfoPopup.h"
#include "foundation/GameSettings.h"
#include "ui/helpers/LegalPages.h"
#include "ui/nls/TextId.h"

SettingsInfoPopup& SettingsInfoPopup::Init(App& app) {
    for (auto& button : {closeBtn, blackVeil}) button->onClick.Add(this, [this] { HideAndClose(); });
    for (auto [button, page] :
         {std::pair(termsOfUseBtn.get(), LegalPages::Page::terms), std::pair(privacyPolicyBtn.get(), LegalPages::Page::privacy)}) {
        button->object->SetActive(LegalPages::Has(page));
        button->onClick.Add(this, [this, page] {
            if (!LegalPages::Open(page))
                flyText->PlayFlyTextAnim({.distance = 50, .text = TextId::universal_copied.GetText(), .duration = 1.5f});
        });
    }
    devId->SetText(SupportId(app));
    build->SetText("Build: " + GameSettings::Get().version.ToString());
    Initialized();
    return *this;
}
