#include "app/Game.h"
#include "commands/families/Bonuses.h"
#include "tests/FakeWeb.h"
#include "tests/SameDay.h"
#include "tests/app/GameWorld.h"
#include "tests/app/WithSettings.h"

TEST_CASE("What a wrong clock did to an account is taken back, though another one has played in the same browser meanwhile") {
    GameWorld world;
    BeginSameDay();
    const DateTime today(Device::UtcTicks());
    FakeWeb web;
    WithSettings settings([](GameSettings& settings) { settings.gameServer = "https://game"; });
    std::string account;
    web.On("POST https://game/init", [&](auto&) {
        const InitResp answer{.time = DateTime(Device::UtcTicks()).ToUnixMillis(), .userId = account};
        return WebReply{WebResult::success, 200, "", WriteJsonText(answer, JsonProfile::mapper)};
    });
    web.On("POST https://game/save", FakeWeb::Lost());
    auto play = [&](const char* who, DateTime when, bool opensGift) {
        account = who;
        Device::SetUtcTicks(when.Ticks());
        Game game;
        game.platform = PlatformImpl({.webgl = true}, JsUserDataDto{.platform = "vk", .vk = VkDataDto()}, true);
        game.Start();
        world.Run(2);
        REQUIRE(game.playerProxy.HasPlayer());
        if (opensGift) game.commandsOld.Execute(ApplyDailyBonusCommand{});
        const auto opened = game.playerProxy.Get().dailyGift.openedTime;
        Content::Forget();
        World::Clear();
        return opened;
    };
    play("anna", today, false);
    play("anna", today + TimeSpan::FromDays(60), true);
    CHECK_FALSE(play("ben", today + TimeSpan::FromHours(1), false));
    CHECK(play("anna", today + TimeSpan::FromHours(2), false) <= today + TimeSpan::FromHours(2));
}
