#include "commands/families/Settings.h"
#include "shop/AdsService.h"
#include "tests/shop/ShopWorld.h"
#include "ui/screens/TextMessagePopup.h"
#include "ui/sound/Sounds.h"

static std::string Veteran(int levels, int seconds, int firstPurchase) {
    std::string text;
    for (int i = 1; i <= levels; ++i) text += fmt::format(R"({}{{"id":{},"complete":true}})", i > 1 ? "," : "", i);
    return fmt::format(R"(,"levels":[{}],"timeInGame":{},"tracking":{{"firstPurchaseProgress":{}}})", text, seconds, firstPurchase);
}

TEST_CASE("Advertising videos are shown only to players who know the game and have never paid") {
    struct {
        int levels, seconds, firstPurchase;
        bool isIg, canShow, canReward;
    } cases[] = {
        {11, 86'401, 0, true, true, false},   {23, 86'401, 0, true, true, false},  {24, 86'401, 0, true, true, true},
        {10, 86'401, 0, true, false, false},  {24, 86'400, 0, true, false, false}, {24, 86'401, 5, true, false, false},
        {24, 86'401, 0, false, false, false},
    };
    for (auto& [levels, seconds, firstPurchase, isIg, canShow, canReward] : cases) {
        CAPTURE(levels);
        CAPTURE(seconds);
        CAPTURE(firstPurchase);
        ShopWorld world(R"({"purchases": ["never"]})", Veteran(levels, seconds, firstPurchase));
        world.player.platform.isIg = isIg;
        AdsService ads(world.app, std::make_unique<FakeAdsProvider>());
        CHECK(ads.CanShowAd() == canShow);
        CHECK(ads.CanUseRewardedAd() == canReward);
    }
}

TEST_CASE("An advertising network isn't started and gets no data before the player has given consent") {
    struct Network : FakeAdsProvider {
        explicit Network(std::string& heard) : heard(heard) {}
        void Init() override { heard += "init "; }
        void SetUserId(const std::string& userId) override { heard += userId + " "; }
        void PreLoadRewardedAd() override {
            heard += "video ";
            throw Error("no film today");
        }
        std::string& heard;
    };
    ShopWorld world;
    std::string heard;
    AdsService ads(world.app, std::make_unique<Network>(heard));
    world.Run(6);
    CHECK(heard == "");
    world.player.commands.ExecuteOrFail(SetAcceptedGDPRCommand());
    world.Run(6);
    CHECK(heard == "init u1 video video ");
    CHECK(world.TakeErrors() == Lines(2, "PreLoadRewardedAd error: no film today"));
}

TEST_CASE("The music stops for an advertising video, and continues before the game receives the video's result") {
    ShopWorld world;
    AdsService ads(world.app, std::make_unique<FakeAdsProvider>());
    Sounds::EnableMusic(true);
    Lines heard;
    auto onResult = [&](bool result) { heard.push_back(fmt::format("{} {}", result, Sounds::IsMusicEnabled())); };
    CHECK_FALSE(ads.ShowRewardedVideo(AdRewardType::moreTurns, onResult)); // the fake videos are off by default
    CHECK(std::exchange(heard, {}) == Lines{"false true"});
    FakeAdsProvider::fakeAdsEnabled = true;
    for (bool watches : {true, false}) {
        CHECK(ads.ShowRewardedVideo(AdRewardType::moreTurns, onResult));
        CHECK_FALSE(Sounds::IsMusicEnabled());
        world.Run(0.5f);
        auto* question = World::FindFirst<TextMessagePopup>();
        (watches ? question->yesBtn : question->noBtn)->Press();
        world.Run(0.5f);
        CHECK(std::exchange(heard, {}) == Lines{watches ? "true true" : "false true"});
    }
    CHECK(ads.ShowInterstitialVideo(AdInterstitialType::winMatch3, [](bool) { throw Error("too late"); }));
    world.Run(0.5f);
    World::FindFirst<TextMessagePopup>()->continueBtn->Press();
    world.Run(0.5f);
    CHECK(Sounds::IsMusicEnabled());
    CHECK(world.TakeErrors().size() == 1);

    struct Mute : FakeAdsProvider { // starts no video and doesn't report that
        bool ShowRewardedVideo(AdRewardType, OnResult) override { return false; }
    };
    CHECK_FALSE(AdsService(world.app, std::make_unique<Mute>()).ShowRewardedVideo(AdRewardType::moreTurns, onResult));
    CHECK(std::exchange(heard, {}) == Lines{"false true"});
    struct Eager : FakeAdsProvider { // reports the result twice
        bool ShowRewardedVideo(AdRewardType, OnResult onResult) override { return onResult(true), onResult(true), true; }
    };
    CHECK(AdsService(world.app, std::make_unique<Eager>()).ShowRewardedVideo(AdRewardType::moreTurns, onResult));
    CHECK(heard == Lines{"true true"});
    CHECK(Sounds::IsMusicEnabled());
    FakeAdsProvider::fakeAdsEnabled = false;
    Sounds::EnableMusic(false);
}
