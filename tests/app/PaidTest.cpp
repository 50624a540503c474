#include "app/Game.h"
#include "commands/families/Settings.h"
#include "shop/ScriptedStore.h"
#include "tests/app/GameWorld.h"
#include "tests/helpers/FakeWeb.h"
#include "tests/helpers/SameDay.h"
#include "tests/helpers/WithSettings.h"
#include "ui/services/Shop.h"

// A game server that stores the last save it got.
struct KeepingServer {
    KeepingServer() {
        web.On("POST https://game/init", [this](auto&) {
            return Answer(WriteJsonText(InitResp{.time = ServerTime::GetTimeUnixMillis(), .userId = "100001", .progress = progress},
                                        JsonProfile::withNulls));
        });
        web.On("POST https://game/save", [this](const WebRequest& request) {
            if (!isAway) progress = JsonValue::Parse(request.body)["progress"].Text();
            return Answer(fmt::format(R"({{"time":{}}})", ServerTime::GetTimeUnixMillis()));
        });
    }
    WebReply Answer(std::string body) const { return isAway ? FakeWeb::Lost() : WebReply{WebResult::success, 200, "", std::move(body)}; }
    FakeWeb web;
    std::optional<std::string> progress;
    bool isAway = false;
};

TEST_CASE("A purchase made while the game server is down isn't lost when the server returns with an older save") {
    const WithSettings settings([](GameSettings& settings) {
        settings.gameServer = "https://game";
        settings.store = "scripted";
    });
    GameWorld world;
    BeginSameDay();
    KeepingServer server;
    auto play = [&](bool isServerAway, bool buys) {
        server.isAway = isServerAway;
        Game game;
        game.Start();
        world.Run(1);
        REQUIRE(game.playerProxy.HasPlayer());
        game.commands.ExecuteOrFail(SetAcceptedGDPRCommand()); // the store opens only after the terms are accepted
        auto& pay = game.app.Get<PayController>();
        pay.TryInitialize();
        world.Run(2);
        if (buys) pay.BuyProductIdAsync(InAppProducts::zqCoinsFor6, "test");
        world.Run(5);
        const int coins = game.playerProxy.Get().items.GetCoins();
        Content::Forget();
        World::Clear();
        return coins;
    };
    auto isConfirmed = [] { return PaymentLog::Read().payments.at(0).confirmed; };
    const int coins = play(false, false);
    CHECK(play(true, true) == coins + 5500);
    CHECK_FALSE(isConfirmed());                // so far, only this device's save contains the purchase
    CHECK(play(false, false) == coins + 5500); // the server's save didn't contain the purchase, so the store delivered it again
    CHECK(isConfirmed());
    CHECK(play(false, false) == coins + 5500);
    CHECK(DeserializeToDto(*server.progress).inAppProducts->credited->size() == 1);
}
