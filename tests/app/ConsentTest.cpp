#include "commands/families/Settings.h"
#include "tests/app/FreshGame.h"
#include "tests/helpers/FakeWeb.h"
#include "tests/helpers/ScriptedPlayer.h"
#include "tests/helpers/WithSettings.h"
#include "ui/services/Sdks.h"

TEST_CASE("Until the player taps \"Got it\", only the game's own server gets requests, even if all addresses are set") {
    const WithSettings settings;
    GameSettings::UseServer("https://all");
    FakeWeb web;
    for (const char* route :
         {"POST https://all/init", "POST https://all/save", "POST https://all/zq/v1/process_events", "GET https://all/events.json"})
        web.On(route, FakeWeb::Lost());
    web.On("POST https://all/api/v1/push", {.body = "{}"}, 1e6f); // accepts the request, but never replies
    auto heard = [&](const std::string& path) {
        return std::ranges::count_if(web.requests, [&](auto& request) { return request.url.ends_with(path); });
    };
    FreshGame fresh;
    ScriptedPlayer player(*fresh.game);
    auto& consent = player.Wait<AppStartGDPRScreen>();
    player.Frames(70);
    CHECK(heard("/init") + heard("/save") + heard("/events.json") == static_cast<ptrdiff_t>(web.requests.size()));
    web.On("GET https://all/api/v1/app/zq/user/" + fresh.game->playerProxy.Get().userId + "/lifetime", FakeWeb::Lost());
    player.Tap(*consent.acceptBtn);
    player.Frames(2);
    CHECK(heard("/push") == 1);
    player.Tap(*player.Wait<AppStartScreen>().playBtn);
    player.PlayOneLevel(); // possible although the server of the reports never replies
    CHECK(heard("/push") == 1);
    CHECK(heard("/process_events") > 1);
}

TEST_CASE("The save stores who is signed in to the phone's games service") {
    struct GamesService : GamesServiceSdk {
        std::string id;
        std::string UserId() const override { return id; }
    };
    FreshGame fresh;
    fresh.Run(1);
    auto service = std::make_shared<GamesService>();
    fresh.game->app.Register<GamesServiceSdk>(service);
    CHECK_FALSE(fresh.game->commandsOld.TryExecute(SetPlayGamesUserIdCommand()));
    service->id = "g1";
    CHECK(fresh.game->commandsOld.TryExecute(SetPlayGamesUserIdCommand()));
    CHECK(Player(fresh.game->platform, fresh.Saved()).tracking.playGamesUserId == "g1");
}

TEST_CASE("A phone tells the game its advertising id as soon as the player has given consent") {
    struct Phone : AdvertisingIdSdk {
        bool Request(OnAnswer answer) override {
            answer("some-id", true, "");
            return true;
        }
    };
    FreshGame fresh;
    fresh.game->app.Register<AdvertisingIdSdk>(std::make_shared<Phone>());
    fresh.Run(1);
    CHECK_FALSE(fresh.Saved().tracking.advertisingId);
    fresh.ToStartScreen();
    CHECK(fresh.Saved().tracking.advertisingId == "some-id");
}
