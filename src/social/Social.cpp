#include "player/state/Constants.h"
#include "social/EditProfilePopup.h"
#include "social/FacebookLoginRewardPopup.h"
#include "social/FacebookModuleImpl.h"
#include "social/IgSocialModuleImpl.h"
#include "social/LanguageSelectionPopup.h"
#include "social/OutsideAdm.h"
#include "social/PlayerInfoManagerImpl.h"
#include "social/SettingsInfoPopup.h"
#include "social/SettingsPopup.h"
#include "social/SocialUserModuleImpl.h"
#include "ui/Feature.h"

struct ProfileService : ProfilePopups {
    CommonPopup* CreateSettings(App& app) override { return &Templates::Create<SettingsPopup>().Init(app, avatar); }
    CommonPopup* CreateEditProfile(App& app) override { return &Templates::Create<EditProfilePopup>().Init(app, avatar); }
    CommonPopup* MaybeCreateLoginReward(App& app) override {
        if (!app.Get<FacebookModule>().MaybeDoLoginReward()) return nullptr;
        return &Templates::Create<FacebookLoginRewardPopup>().Init(ItemReward::Coins(Constants::facebookLoginRewardCoins));
    }

private:
    PlayerAvatar avatar;
};

template<class Popup> static void FillWithFace(SceneObject& copy, App& app) {
    static PlayerAvatar avatar;
    copy.Need<Popup>().Init(app, avatar);
}

Feature SocialFeature() {
    return {.addComponents = ComponentTypes::Add<SettingsPopup, SettingsInfoPopup, LanguageButton, LanguageSelectionPopup, EditProfilePopup,
                                                 FacebookLoginRewardPopup, CrashlyticsTester>,
            .samples =
                {
                    {"SettingsPopup", FillWithFace<SettingsPopup>},
                    {"SettingsInfoPopup", [](SceneObject& copy, App& app) { copy.Need<SettingsInfoPopup>().Init(app); }},
                    {"LanguageSelectionPopup", [](SceneObject& copy, App& app) { copy.Need<LanguageSelectionPopup>().Init(app); }},
                    {"EditProfilePopup", FillWithFace<EditProfilePopup>},
                    {"FacebookLoginRewardPopup",
                     [](SceneObject& copy, App&) { copy.Need<FacebookLoginRewardPopup>().Init(ItemReward::Coins(1000)); }},
                },
            .registerServices = [](App& app) {
                app.Register<PlayerInfoManager>(std::make_shared<PlayerInfoManagerImpl>(app));
                app.Register<SocialUserModule>(std::make_shared<SocialUserModuleImpl>(app));
                app.Register<FacebookModule>(std::make_shared<FacebookModuleImpl>(app));
                app.Register<IgSocialModule>(std::make_shared<IgSocialModuleImpl>(app));
                app.Register<AdmOutsideServices>(std::make_shared<OutsideAdm>());
                app.Register<ProfilePopups>(std::make_shared<ProfileService>());
            }};
}
