#include "app/Game.h"
#include "offers/OfferManager.h"
#include "tests/app/GameWorld.h"
#include "tests/helpers/FakeWeb.h"
#include "tests/helpers/SameDay.h"
#include "tests/helpers/WithSettings.h"

namespace {

// A browser in which several accounts of a social network play in turn.
struct SharedBrowser : GameWorld {
    SharedBrowser() {
        BeginSameDay();
        web.On("POST https://game/init", [this](auto&) {
            const InitResp answer{.time = DateTime(Device::UtcTicks()).ToUnixMillis(), .userId = account};
            return WebReply{WebResult::success, 200, "", WriteJsonText(answer, JsonProfile::withNulls)};
        });
        web.On("POST https://game/save", FakeWeb::Lost());
    }
    void Play(const char* who, const std::function<void(Game&)>& act) {
        account = who;
        Game game;
        game.platform = PlatformImpl({.webgl = true}, JsUserDataDto{.platform = "vk", .vk = VkDataDto()}, true);
        game.Start();
        Run(2);
        REQUIRE(game.playerProxy.HasPlayer());
        act(game);
        Content::Forget();
        World::Clear();
    }
    FakeWeb web;
    WithSettings settings{[](GameSettings& settings) { settings.gameServer = "https://game"; }};
    std::string account;
};

}

TEST_CASE("An account doesn't see the offers and clicks of another account in the same browser") {
    SharedBrowser browser;
    auto segment = [](Game& game) { return OfferManager::Of(game.app).clicks.SegmentOf(7); };
    auto hasOffers = [] { return Files::Read(Files::DataFolder() + "/duvade-offers.json").has_value(); };
    browser.Play("anna", [](Game& game) {
        OfferManager::Of(game.app).clicks.KeepSegment(7, "large");
        OfferManager::Of(game.app).personal.SetTestStatus("B");
    });
    browser.Play("ben", [&](Game& game) {
        CHECK(segment(game).empty());
        CHECK_FALSE(hasOffers());
    });
    browser.Play("anna", [&](Game& game) {
        CHECK(segment(game) == "large");
        CHECK(hasOffers());
    });
}
