#include "analytics/UserAnalyticsManagerImpl.h"
#include "leveleditor/LevelServerService.h"
#include "tests/competitions/CompetitionsWorld.h"
#include "tests/helpers/WithSettings.h"

// All servers of the game. A test can let each of them send a wrong reply first.
struct ServersWorld : CompetitionsWorld {
    ServersWorld() : CompetitionsWorld(Rivals::onServer, R"("tracking":{"isAcceptedGDPR":true})") {}
    LevelServerService& Levels() {
        web.On("POST https://levels/auth", {.body = R"({"token":"t1","staff":{"id":7,"login":"ann"}})"});
        Succeeds(LevelServerService::Instance().Authorize("ann", "secret"));
        return LevelServerService::Instance();
    }
    template<class T> bool Succeeds(Task<T> request) {
        bool has = false;
        owner.Start([](Task<T> request, bool& has) -> Task<> {
            try {
                co_await std::move(request);
                has = true;
            } catch (const Error&) {}
        }(std::move(request), has));
        Run(1);
        return has;
    }
    Task<> GetProfile() {
        if (!profiles) profiles.emplace(app);
        if (!co_await profiles->GetPlayerInfo()) throw Error("There is no profile");
    }
    bool HasTable(int id) { return Ask(id, 1, {.ignoreRetryDelay = true}, "g") != "failed"; }
    const WithSettings servers{[](GameSettings& settings) {
        settings.levelServer = "https://levels";
        settings.profilesServer = "https://profiles";
    }};
    std::optional<UserAnalyticsManagerImpl> profiles;
};

TEST_CASE("A maintenance page isn't accepted as a server's reply, and the next valid reply is") {
    using World = ServersWorld;
    static constexpr const char *scores = R"({"scores":{"u1":1}})", *players = R"({"players":{"u1":{"nick":"Ann"}}})";
    const struct {
        std::string address;
        std::function<bool(World&)> ask;
        const char* good;
    } requests[] = {
        {"POST https://game/init", [](World& w) { return w.Succeeds(w.sync.syncService.DoInit({})); }, R"({"time":5,"userId":"1"})"},
        {"POST https://game/save", [](World& w) { return w.Succeeds(w.sync.syncService.DoSave({}, 0, 0)); }, R"({"time":5})"},
        {"POST https://game/api/v1/instant-games/auth",
         [](World& w) { return w.Succeeds(w.sync.syncService.DoInstantGamesAuth("https://game", {})); }, R"({"serverSigned":"x"})"},
        {"POST https://game/api/v1/instant-games/payment",
         [](World& w) { return w.Succeeds(w.sync.syncService.DoInstantGamesPayment({})); }, R"({"results":["paid"]})"},
        {"POST https://game/api/v1/xsolla/init-payment", [](World& w) { return w.Succeeds(w.sync.syncService.DoQvPaymentInit({})); },
         R"({"token":"t1"})"},
        {"POST https://game/competition/init/boat-race", [](World& w) { return w.Succeeds(w.Service(raceId).InitGroup()); },
         R"({"id":"g","competitors":[]})"},
        {"POST https://game/competition/init/rainbow-rush", [](World& w) { return w.Succeeds(w.Service(hourId).InitGroup()); },
         R"({"id":"g","competitors":[]})"},
        {"POST https://game/competition/update/g", [](World& w) { return w.HasTable(raceId); },
         R"({"competitors":[{"id":"a","score":1}]})"},
        {"POST https://game/tnt-group-scores",
         [](World& w) { return w.web.On("POST https://game/tnt-group-players", {.body = players}), w.HasTable(cupId); }, scores},
        {"POST https://game/tnt-group-players",
         [](World& w) { return w.web.On("POST https://game/tnt-group-scores", {.body = scores}), w.HasTable(cupId); }, players},
        {"GET https://profiles/api/v1/app/zq/user/u1/lifetime", [](World& w) { return w.Succeeds(w.GetProfile()); },
         R"({"avgGrossUsd":5})"},
        {"POST https://levels/auth", [](World& w) { return w.Succeeds(LevelServerService::Instance().Authorize("ann", "secret")); },
         R"({"token":"t1"})"},
        {"GET https://levels/project/1", [](World& w) { return w.Succeeds(w.Levels().GetProjectData()); },
         R"({"bundleEvents":[{"id":1}]})"},
        {"POST https://levels/level-query", [](World& w) { return w.Succeeds(w.Levels().LevelQuery({})); }, R"({"levels":[]})"},
        {"POST https://levels/level", [](World& w) { return w.Succeeds(w.Levels().LevelPost({})); }, R"({"id":7})"},
        {"GET https://levels/level/5-ab", [](World& w) { return w.Succeeds(w.Levels().GetLevelData(5, "ab")); },
         R"({"level":{"data":"{}"}})"},
        {"POST https://levels/v2/game-stat-log", [](World& w) { return w.Succeeds(w.Levels().LogGameStat({})); }, R"({"logged":true})"},
    };
    for (auto& [address, ask, good] : requests) {
        CAPTURE(address);
        ServersWorld world;
        world.web.On(address, {.body = R"({"status":"maintenance"})"});
        world.web.On(address, {.body = good});
        CHECK_FALSE(ask(world));
        CHECK(ask(world));
    }
}

TEST_CASE("An empty reply stores no level, starts no competition and logs nobody in") {
    ServersWorld world;
    for (const char* address : {"POST https://levels/auth", "POST https://levels/level", "POST https://game/competition/init/boat-race"})
        world.web.On(address, {.body = "{}"});
    CHECK_FALSE(world.Succeeds(LevelServerService::Instance().Authorize("ann", "secret")));
    CHECK_FALSE(world.Succeeds(world.Levels().LevelPost({})));
    CHECK_FALSE(world.Succeeds(world.Service(raceId).InitGroup()));
}
