#include <filesystem>
#include "commands/families/Adm.h"
#include "commands/families/Settings.h"
#include "commands/sync/SyncRecords.h"
#include "social/FacebookModuleImpl.h"
#include "social/IgSocialModuleImpl.h"
#include "social/OkApi.h"
#include "social/SocialUserModuleImpl.h"
#include "tests/helpers/FakeWeb.h"
#include "tests/helpers/FreshDataFolder.h"
#include "tests/helpers/WithSettings.h"
#include "tests/level/ScreensWorld.h"

// A network that replies when the test wants it to.
struct FakeFacebook : FacebookSdk {
    bool isInitialized = false, isLoggedIn = false;
    std::function<void()> onInit, onLogIn;
    std::string profile, told;
    int asked = 0;
    bool IsAvailable() const override { return true; }
    void Init(std::function<void()> onComplete) override { onInit = std::move(onComplete); }
    bool IsInitialized() const override { return isInitialized; }
    bool IsLoggedIn() const override { return isLoggedIn; }
    void LogIn(const std::vector<std::string>&, std::function<void()> onResult) override { ++asked, onLogIn = std::move(onResult); }
    void LogOut() override { isLoggedIn = false; }
    void Get(const std::string&, std::function<void(const JsonValue&)> onReply) override { onReply(JsonValue::Parse(profile)); }
    void LogPurchase(double amount, const std::string& currency) override { told += fmt::format("{} {} ", amount, currency); }
};

struct NetworkWorld : ScreensWorld {
    explicit NetworkWorld(const std::string& playerFields = "") : ScreensWorld(playerFields) {
        player.platform.isFacebookAllowed = true;
        app.Register<FacebookSdk>(sdk);
        app.Register<FacebookModule>(facebook);
        app.Register<SocialUserModule>(social);
    }
    void LogIn(const std::string& profile) {
        sdk->isInitialized = sdk->isLoggedIn = true;
        sdk->profile = profile;
        facebook->OnLoggedIn();
        Run(0.5f);
    }
    const FreshDataFolder data;
    FakeWeb web;
    std::shared_ptr<FakeFacebook> sdk = std::make_shared<FakeFacebook>();
    std::shared_ptr<FacebookModuleImpl> facebook = std::make_shared<FacebookModuleImpl>(app);
    std::shared_ptr<SocialUserModuleImpl> social = std::make_shared<SocialUserModuleImpl>(app);
};

static std::string ProfileWith(const std::string& url) {
    return R"({"id":"12","first_name":"Zoe","picture":{"data":{"url":")" + url + R"("}}})";
}
static std::string APhoto() {
    Pixels photo(8, 8);
    photo.bytes.assign(photo.bytes.size(), 255);
    return EncodePng(photo);
}

TEST_CASE("A login brings a name, unless the player already has one, and a picture, which a logout removes") {
    for (bool hasNick : {false, true}) {
        NetworkWorld world(hasNick ? R"("social":{"nick":"Anna"})" : "");
        world.web.On("GET https://net/photo", {.body = APhoto()});
        world.LogIn(ProfileWith("https://net/photo"));
        CHECK(world.player.player().social.nick == (hasNick ? "Anna" : "Zoe"));
        CHECK(world.social->GetSelfAvatar() == AvatarPic(AvatarPicFile{FacebookModuleImpl::PicturePath()}));

        SocialUserModuleImpl nextStart(world.app);
        nextStart.Init({});
        CHECK(nextStart.GetSelfAvatar());
        world.facebook->Disconnect();
        CHECK_FALSE(world.social->GetSelfAvatar());
        CHECK_FALSE(std::filesystem::exists(FacebookModuleImpl::PicturePath()));
        CHECK_FALSE(world.facebook->IsConnected());
    }
}

TEST_CASE("Whatever the network says about a player, she keeps her id, and events are still sent") {
    NetworkWorld world;
    world.LogIn(R"({"id":12,"first_name":"Zoe"})");
    CHECK(world.player.player().facebook.GetUserId() == "12");
    int heard = 0;
    UIEventManager::Subscribe(world.facebook.get(), [&](const UIEvent& event) { heard += event.Is<FacebookConnectDisconnectEvent>(); });
    world.LogIn(R"({"error":{"code":190}})");
    CHECK(world.facebook->IsConnected());
    CHECK(heard == 1); // the settings screen was notified, because its button must now log out
}

TEST_CASE("A downloaded file is used only if it is a picture and the player is still logged in") {
    for (const char* url : {"http://net/photo", "https://net/page", "https://net/slow"}) {
        CAPTURE(url);
        NetworkWorld world;
        world.web.On("GET https://net/page", {.body = "<html>"});
        world.web.On("GET https://net/slow", {.body = APhoto()}, 1);
        world.LogIn(ProfileWith(url));
        CHECK_FALSE(std::filesystem::exists(FacebookModuleImpl::PicturePath()));
        world.facebook->Disconnect();
        world.Run(2);
        CHECK_FALSE(std::filesystem::exists(FacebookModuleImpl::PicturePath()));
    }
}

TEST_CASE("A login always ends with a callback, and its gift is given once") {
    NetworkWorld world;
    int answers = 0;
    world.facebook->Connect([&] { ++answers; });
    world.Run(59);
    CHECK(answers == 0);
    world.Run(2);
    CHECK(answers == 1);
    CHECK_FALSE(world.facebook->MaybeDoLoginReward());
    world.sdk->isInitialized = world.sdk->isLoggedIn = true;
    world.sdk->profile = R"({"id":"12"})";
    world.sdk->onLogIn(); // the caller no longer waits, but the login still counts
    CHECK(answers == 1);
    CHECK(world.facebook->IsConnected());
    CHECK(world.facebook->MaybeDoLoginReward());
    CHECK_FALSE(world.facebook->MaybeDoLoginReward());
}

TEST_CASE("A page inside the network asks for a login, and asks again only after a refusal") {
    NetworkWorld world;
    world.player.platform.isFb = true;
    world.facebook->Init({});
    world.sdk->onInit();
    world.Run(600); // the player doesn't reply
    CHECK(world.sdk->asked == 1);
    world.sdk->onLogIn();
    // The next login isn't requested inside the callback, because immediate refusals would then repeat forever.
    CHECK(world.sdk->asked == 1);
    world.Run(2);
    CHECK(world.sdk->asked == 2);
}

TEST_CASE("Purchases that are to be reported to the network wait until it has started") {
    NetworkWorld world;
    world.facebook->LogInAppPurchase("EUR", 1.5);
    world.facebook->Init({});
    CHECK(world.sdk->told.empty());
    world.sdk->isInitialized = true;
    world.sdk->onInit();
    world.facebook->LogInAppPurchase("USD", 2);
    CHECK(world.sdk->told == "1.5 EUR 2 USD ");
}

// A platform whose player takes her time to reply.
struct SlowInstantGames : IgSdk {
    std::string told;
    std::function<void(bool)> answer;
    void CreateShortcut(std::function<void(bool)> onResult) override { told += "shortcut? ", answer = std::move(onResult); }
    void SubscribeBot(std::function<void(bool)> onResult) override { told += "messages? ", answer = std::move(onResult); }
    void Share(const std::string& text, const std::string&) override { told += text; }
};

TEST_CASE("Instant games make one offer at a time, and never repeat one that was accepted; rooms can be shared") {
    NetworkWorld world;
    auto sdk = std::make_shared<SlowInstantGames>();
    world.app.Register<IgSdk>(sdk);
    IgSocialModuleImpl games(world.app);
    world.player.commands.ExecuteOrFail(AdmSetCampaignProgressCommand{12});
    games.MaybeCreateShortcutOrSubscribeBot();
    games.Share("elsewhere", "");
    CHECK(sdk->told == "");
    CHECK_FALSE(games.IsShareAvailable());

    world.player.platform.isIg = true;
    for (int i = 0; i < 2; ++i) games.MaybeCreateShortcutOrSubscribeBot(); // after the win, and again in the town
    CHECK(sdk->told == "shortcut? ");
    sdk->answer(true);
    world.Run(0.1f);
    sdk->answer(false);
    world.Run(0.1f);
    games.MaybeCreateShortcutOrSubscribeBot();
    CHECK(sdk->told == "shortcut? messages? messages? ");
    CHECK(games.IsShareAvailable());
    games.Share("my room", "");
    CHECK(sdk->told == EndingWith("my room"));
}

TEST_CASE("Instant games provide the player's name and picture, if the name is readable and there is a picture") {
    for (auto [name, picture, nick] : {std::tuple("Zoe", "https://ig/me.jpg", "Zoe"), {"Zoe", "", "Zoe"}, {"李娜", "", ""}}) {
        CAPTURE(name);
        NetworkWorld world;
        world.player.platform.isIg = true;
        world.player.platform.UserData.emplace().ig = IgDataDto{.playerName = name, .playerPhoto = picture};
        world.social->Init({});
        CHECK(world.player.player().social.nick.value_or("") == nick);
        CHECK(world.social->GetSelfAvatar().has_value() == (*picture != 0));
    }
}

TEST_CASE("If only the network's page knows who plays, it is asked, and may reply late, incompletely or with nonsense") {
    struct SlowPage : NetworkPage {
        std::function<void(const JsonValue&)> answer;
        void AskWhoPlays(std::function<void(const JsonValue&)> onAnswer) override { answer = std::move(onAnswer); }
    };
    struct {
        bool Platform::* network;
        std::string answer, nick;
        bool hasPicture = false;
    } const cases[] = {{&Platform::isVk, R"({"firstName":"Zoe","pictureUrl":"https://vk/me.jpg"})", "Zoe", true},
                       {&Platform::isMm, R"({"firstName":"Zoe","pictureUrl":null})", "Zoe"},
                       {&Platform::isFs, R"({"firstName":7})", ""},
                       {&Platform::isFs, "null", ""}};
    for (auto& [network, answer, nick, hasPicture] : cases) {
        CAPTURE(answer);
        NetworkWorld world;
        auto page = std::make_shared<SlowPage>();
        world.app.Register<NetworkPage>(page);
        world.social->Init({});
        CHECK_FALSE(page->answer); // outside a social network, the page isn't asked
        world.player.platform.*network = true;
        world.social->Init({});
        world.Run(5);
        REQUIRE(page->answer);
        page->answer(JsonValue::Parse(answer));
        CHECK(world.player.player().social.nick.value_or("") == nick);
        CHECK(world.social->GetSelfAvatar().has_value() == hasPicture);
    }
}

TEST_CASE("The network OK provides the player's name, and no key is logged") {
    struct {
        std::string body, name;
        bool hasPicture = false;
    } const cases[] = {{R"([{"first_name":"Zoe","pic128x128":"https://ok/me.jpg"}])", "Zoe", true},
                       {R"([{"first_name":"Zoe","pic128x128":"https://ok/img/stub/user/female/128.png"}])", "Zoe"},
                       {"[]", ""},
                       {R"({"error_code":102})", ""},
                       {"<html>", ""}};
    for (auto& [body, name, hasPicture] : cases) {
        CAPTURE(body);
        NetworkWorld world;
        const WithSettings own([](GameSettings& settings) { settings.okServer = "https://ok"; });
        world.player.platform.isOk = true;
        world.player.platform.UserData.emplace().ok = OkDataDto{.logged_user_id = 7, .session_key = "a&b", .application_key = "k"};
        const char* url =
            "GET https://ok/fb.do?format=json&method=users.getInfo&application_key=k&session_key=a%26b&fields=first_name,pic128x128&uids=7";
        for (const WebReply& failed : {FakeWeb::Lost(), WebReply{.status = 400}}) world.web.On(url, failed);
        world.web.On(url, {.body = body});
        world.social->Init({});
        world.Run(1.5f);
        CHECK(world.player.player().social.nick.value_or("") == name);
        CHECK(world.social->GetSelfAvatar().has_value() == hasPicture);
        for (auto& line : world.lines) CHECK(line != Containing("a%26b"));
    }
}
