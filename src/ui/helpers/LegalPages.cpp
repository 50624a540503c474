#include "ui/helpers/LegalPages.h"
#include "engine/Device.h"
#include "engine/files/Resources.h"
#include "foundation/GameSettings.h"
#include "ui/nls/NLS.h"

static std::string AddressOf(LegalPages::Page page) {
    const GameSettings& settings = GameSettings::Get();
    std::string address = page == LegalPages::Page::terms ? settings.termsOfUseUrl : settings.privacyPolicyUrl;
    static constexpr std::string_view lang = "{lang}";
    if (const size_t at = address.find(lang); at != std::string::npos) address.replace(at, lang.size(), EnumName(NLS::CurrentLang()));
    return address;
}

bool LegalPages::Has(Page page) { return !AddressOf(page).empty(); }
bool LegalPages::Open(Page page) {
    const std::string address = AddressOf(page);
    const bool isOnTheWeb = address.find("://") != std::string::npos;
    const std::string place = isOnTheWeb ? address : Resources::FindFile(address).value_or(address);
    if (isOnTheWeb ? Device::OpenAddress(place) : Device::OpenOwnPage(place)) return true;
    Device::CopyToClipboard(place);
    return false;
}
