#include "commands/families/Settings.h"
#include "engine/Device.h"
#include "engine/draw/Screen.h"
#include "social/EditProfilePopup.h"
#include "social/SettingsInfoPopup.h"
#include "social/SettingsPopup.h"
#include "tests/helpers/WithSettings.h"
#include "tests/level/ScreensWorld.h"
#include "ui/nls/NLS.h"
#include "ui/services/People.h"
#include "ui/tasks/UITaskManager.h"

Feature SocialFeature();

struct SettingsWorld : ScreensWorld {
    using ScreensWorld::ScreensWorld;
    template<class Popup> Popup& Open(CommonPopup* popup) {
        tasks.Enqueue(*popup);
        Run(0.5f);
        return dynamic_cast<Popup&>(*popup);
    }
    UITaskManager tasks{*SceneObject::New("Town").transform};

private:
    const bool started = [this] {
        static const bool known = (SocialFeature().addComponents(), true);
        SocialFeature().registerServices(app);
        return known;
    }();
};

TEST_CASE("A name is saved without surrounding spaces, and never empty") {
    SettingsWorld world;
    auto& profile = world.Open<EditProfilePopup>(world.app.Get<ProfilePopups>().CreateEditProfile(world.app));
    profile.avatarContainer->object->Find("7")->Need<Btn>().Press();
    for (const char* blanks : {"   ", "\u00A0 \u2009"}) {
        profile.input->SetValue(blanks);
        profile.okBtn->Press();
        world.Run(1);
        CHECK(profile.State() == UITaskState::running);
        CHECK_FALSE(world.player.player().social.IsFilled());
    }
    profile.input->SetValue(" Anna  Lisa ");
    profile.input->onSubmit("");
    world.Run(1);
    CHECK_FALSE(World::FindFirst<EditProfilePopup>());
    CHECK(world.player.player().social.nick == "Anna  Lisa");
    CHECK(world.player.player().social.avatarEmbedded == 7);
}

TEST_CASE("A player without a picture in a social network can choose a face") {
    for (const bool hasPicture : {false, true}) {
        SettingsWorld world;
        world.player.platform.hasUserAvatar = true;
        if (hasPicture) world.app.Get<SocialUserModule>().SetAvatar(AvatarPicResource::Embedded(3));
        auto& profile = world.Open<EditProfilePopup>(world.app.Get<ProfilePopups>().CreateEditProfile(world.app));
        CHECK((profile.avatarContainer->object->Find("7") == nullptr) == hasPicture);
    }
}

TEST_CASE("On a phone the faces are large enough for a finger, and the chosen one is visible") {
    SettingsWorld world;
    world.app.commands->ExecuteOrFail(SetSocialDataCommand{PlayerSocial::lastAvatar, "Anna"});
    for (const float dpi : {96.0f, 160.0f}) { // a small window; a phone
        CAPTURE(dpi);
        Screen::SetDpi(dpi);
        Screen::SetDeviceSize({844, 390});
        auto& profile = world.Open<EditProfilePopup>(world.app.Get<ProfilePopups>().CreateEditProfile(world.app));
        auto& chosen = *profile.avatarContainer->object->Find(std::to_string(PlayerSocial::lastAvatar))->transform;
        for (Vec2 window : {Vec2{844, 390}, {390, 844}}) {
            Screen::SetDeviceSize(window);
            world.Run(0.1f);
            const Rect face = chosen.GetRectTransform().WorldRect(), visible = profile.faces->viewport->WorldRect();
            CHECK(face.height >= (dpi == 160 ? 9 : 6) * Screen::Millimetre());
            CHECK(face.height < 0.4f * visible.height);
            CHECK(face.y >= visible.y - 1);
            CHECK(face.Top() <= visible.Top() + 1);
            CHECK(face.width > 0.5f * face.height);
        }
        profile.HideAndClose();
        world.Run(1);
    }
}

// A login that replies later, as real ones do.
struct SlowNetwork : FacebookModule {
    bool isThere = true, isLoggedIn = false, isRewarded = false;
    std::function<void()> answer;
    bool IsAvailable() const override { return isThere; }
    bool IsInitialized() const override { return true; }
    bool IsLoggedIn() const override { return isLoggedIn; }
    void Connect(std::function<void()> onResult) override { answer = std::move(onResult); }
    void Disconnect() override { isLoggedIn = false; }
    bool MaybeDoLoginReward() override { return !std::exchange(isRewarded, true); }
};

TEST_CASE("The first login brings a gift, and until the network replies nothing else can be tapped") {
    SettingsWorld world;
    auto network = std::make_shared<SlowNetwork>();
    world.app.Register<FacebookModule>(network);
    auto& settings = world.Open<SettingsPopup>(world.app.Get<ProfilePopups>().CreateSettings(world.app));
    REQUIRE(settings.facebookBtn->object->IsActive());
    for (bool isFirst : {true, false}) {
        CAPTURE(isFirst);
        settings.facebookBtn->Press();
        CHECK_FALSE(settings.object->Need<CanvasGroup>().interactable);
        network->isLoggedIn = true;
        network->answer();
        world.Run(1);
        auto* gift = World::Find("FacebookLoginRewardPopup");
        CHECK((gift != nullptr) == isFirst);
        const int face = isFirst ? 8 : 9; // the face may arrive while the gift is open, or later
        world.app.Get<SocialUserModule>().SetAvatar(AvatarPicResource::Embedded(face));
        if (gift) gift->Need<CommonPopup>().HideAndClose();
        world.Run(1);
        CHECK(settings.avatarImage->sprite->name == fmt::format("avatar-{:02}", face));
        CHECK(settings.object->Need<CanvasGroup>().interactable);
        settings.facebookBtn->Press();
        CHECK_FALSE(network->isLoggedIn);
    }
    network->isLoggedIn = true; // the login succeeds late, when no code is waiting for it any more
    UIEventManager::OnEvent(FacebookConnectDisconnectEvent());
    CHECK(settings.facebookTxt->Text() == "Log out");
    network->isThere = false;
    settings.HideAndClose();
    world.Run(1);
    CHECK_FALSE(world.Open<SettingsPopup>(world.app.Get<ProfilePopups>().CreateSettings(world.app)).facebookBtn->object->IsActive());
}

TEST_CASE("Terms and privacy policy open in the player's language, or at the address in the settings") {
    SettingsWorld world;
    NLS::SetLang(Lang::de);
    auto& about = world.Open<SettingsInfoPopup>(&Templates::Create<SettingsInfoPopup>().Init(world.app));
    about.termsOfUseBtn->Press();
    CHECK(Device::OpenedAddress() == StartingWith("file:///"));
    CHECK(Device::OpenedAddress() == EndingWith("/legal/terms.de.html"));
    const WithSettings own([](GameSettings& settings) { settings.privacyPolicyUrl = "https://own/privacy?{lang}"; });
    about.privacyPolicyBtn->Press();
    CHECK(Device::OpenedAddress() == "https://own/privacy?de");
    NLS::SetLang(Lang::en);
}
