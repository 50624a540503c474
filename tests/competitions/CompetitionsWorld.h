#pragma once
#include "commands/families/BoatRaceCommands.h"
#include "commands/families/EventLifecycle.h"
#include "commands/families/HourCompetitionCommands.h"
#include "commands/families/Leagues.h"
#include "commands/sync/SyncProgressManager.h"
#include "competitions/Competitions.h"
#include "engine/files/Files.h"
#include "events/core/BundleEventCtl.h"
#include "foundation/EvtType.h"
#include "tests/helpers/FakeWeb.h"
#include "tests/level/ScreensWorld.h"
#include "ui/services/People.h"

Feature CompetitionsFeature();

constexpr int hourId = 501, heartsId = 502, raceId = 601, cupId = 701;

// Competitions that start now, with a game server that answers as the test says, or without one.
struct CompetitionsWorld : ScreensWorld {
    enum class Rivals { onServer, ofCalendar, ofConsole };
    explicit CompetitionsWorld(Rivals who, const std::string& playerFields = R"("social":{"nick":"Ann","avatarEmbedded":7})")
        : ScreensWorld(playerFields) {
        CompetitionsFeature().addComponents();
        Files::SetDataFolder(player.folder.Text());
        player.events.reset();
        for (auto [id, type] : {std::pair(hourId, EvtType::hourCompetition),
                                {heartsId, EvtType::hourCompetition},
                                {raceId, EvtType::boatRace},
                                {cupId, EvtType::tournament}}) {
            BundleEventMeta meta{.id = who == Rivals::ofConsole ? -id : id,
                                 .fake = who != Rivals::onServer,
                                 .tpe = type,
                                 .name = EnumName(type),
                                 .start = Now(),
                                 .pass = Now() + TimeSpan::FromDays(3),
                                 .end = Now() + TimeSpan::FromDays(5)};
            if (type == EvtType::hourCompetition) {
                meta.durationMinutes = 60;
                meta.hourCompetition =
                    HourCompetition{id == heartsId ? HourCompetitionType::rainingHearts : HourCompetitionType::rainbowRush};
            }
            if (type == EvtType::tournament) meta.tournament = Cup();
            Add(meta);
        }
        app.changes = &player.changes;
        app.sync = &sync;
        sync.syncService.Init("https://game", AuthDto{.platform = "test", .sn = "mob"});
        app.Register<PlayerInfoManager>(people);
        CompetitionsFeature().registerServices(app);
    }
    static Tournament Cup() {
        const UnresolvedRewardList coins({ItemReward::Coins(30)}, {{ItemReward::Coins, 1, 1, 20, 20}}); // 50 coins, 20 of them random
        return {.kind = 1,
                .groupSize = 50,
                .target = TournamentTarget::bombBonus,
                .minGoal = GoalReward{30, coins},
                .personalGoals = {{100, coins}, {200, coins}, {300, coins}},
                .groupGoals = {{1000, coins}, {100'000, coins}},
                .leagues = {{.num = 1, .placeUp = 10, .rewards = {{1, 1, coins}, {2, 3, coins}}},
                            {.num = 2, .placeUp = 10, .placeDown = 41},
                            {.num = 3, .placeDown = 41}}};
    }
    static DateTime Now() { return ServerTime::GetUtcNow(); }
    void Add(const BundleEventMeta& meta) {
        auto& all = player.liveEvents.loaded;
        if (!all) all.emplace();
        all->push_back(meta);
        player.commandsOld.Execute(ActivateBundleEventCommand{meta});
    }
    const BundleEventMeta& Meta(int id) const {
        const BundleEventMeta* meta = player.liveEvents.GetBundleEventMeta(id);
        return *(meta ? meta : player.liveEvents.GetBundleEventMeta(-id));
    }
    GroupService& Service(int id) { return Competitions::Of(app).Service(Meta(id)); }
    // Moves only the clock; no frame runs.
    void Wait(TimeSpan time) { TestGame::SetNow(Now() + time); }
    // Creates the buttons of all running events.
    void EnterTown(SceneObject& screen, UITaskManager& tasks) {
        ComponentTypes::Add<BundleEventCtl>();
        auto newPane = [&]() -> EventButtonsPane& {
            return Templates::Load("EventButtonsPane").Copy(screen.transform).Need<EventButtonsPane>();
        };
        EventButtonsPane &left = newPane(), &right = newPane();
        screen.Add<BundleEventCtl>().Init(app, tasks, left, right, false);
    }

    // The scores of a table in its order, with the player's own in brackets, or "none" for an empty table.
    std::string Text(const GroupTable& table) const {
        std::string text;
        for (auto& row : table) text += fmt::format(fmt::runtime(row.userId == player.player().userId ? "({}) " : "{} "), row.score);
        return text.empty() ? "none" : text.substr(0, text.size() - 1);
    }
    std::string Ask(int id, int score, TableRefresh refresh = {}, const std::string& group = "g 1") {
        std::string answer = "nothing yet";
        owner.Start([](CompetitionsWorld& world, GroupService& service, std::string group, int score, TableRefresh refresh,
                       std::string& answer) -> Task<> {
            try {
                answer = world.Text(co_await service.LazyUpdateScoreTable(group, score, refresh));
            } catch (const std::exception& error) {
                answer = "failed";
            }
        }(*this, Service(id), group, score, refresh, answer));
        for (int i = 0; i < 100 && answer == "nothing yet"; ++i) Frame();
        return answer;
    }
    std::string Init(int id) {
        std::string group;
        owner.Start([](GroupService& service, std::string& group) -> Task<> { group = co_await service.InitGroup(); }(Service(id), group));
        for (int i = 0; i < 100 && group.empty(); ++i) Frame();
        return group;
    }
    std::vector<std::string> Paths() const {
        std::vector<std::string> paths;
        for (auto& request : web.requests) paths.push_back(request.url.substr(std::string("https://game").size()));
        return paths;
    }

    // A face depends on who else is in the group, so a screen must announce all competitors before it shows the first one.
    struct People : PlayerInfoManager {
        void PreGenerateCompetitorsInfo(const std::vector<std::string>& ids) override { known.insert(ids.begin(), ids.end()); }
        PlayerInfo GetForCompetition(const CompetitionTableRow& row) override {
            CHECK(known.contains(row.userId));
            return {};
        }
        std::set<std::string> known;
    } people;
    FakeWeb web;
    HttpClient http{player.folder.Text()};
    SyncProgressManager sync{player.platform, player.folder.Text(), player.save, http};
    Owner owner;
};
