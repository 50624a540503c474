#include "social/ProfileParts.h"
#include "engine/Device.h"
#include "foundation/BuildInfo.h"
#include "player/state/Player.h"
#include "ui/nls/TextId.h"
#include "ui/services/People.h"

void PlayerAvatar::ShowIn(App& app, Image& image) { cache.LoadAvatarTo(image, app.Get<PlayerInfoManager>().GetMe().avatar, image.object); }

std::string SupportId(const App& app) {
    const auto build = BuildInfo::Read();
    return "UserId: " + app.player().userId +
           (build && !build->branchName.empty() ? "\nBranch: " + build->branchName + " / " + build->buildNum : "");
}

const char* OwnName(Lang lang) {
    switch (lang) {
    case Lang::en: return "English";
    case Lang::ru: return "Русский";
    case Lang::de: return "Deutsch";
    case Lang::fr: return "Français";
    case Lang::es: return "Español";
    case Lang::lv: return "Latviešu";
    case Lang::it: return "Italiano";
    }
    return "";
}

void CopyAndConfirm(const std::string& text, FlyTextAnimator& flyText) {
    Device::CopyToClipboard(text);
    flyText.PlayFlyTextAnim({.distance = 50, .text = TextId::universal_copied.GetText(), .duration = 1.5f});
}
