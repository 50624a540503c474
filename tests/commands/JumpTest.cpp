#include "commands/JumpPoints.h"
#include "commands/families/TownCommands.h"
#include "tests/commands/EventGame.h"

static std::string Buildings(const Player& player) {
    std::string text;
    for (const PlayerBuilding& building : player.buildings.AllBuildings())
        text += building.state == BuildingState::available ? "A" : fmt::format("{}/{} ", building.id, building.restoreStep);
    return text;
}

TEST_CASE("A jump is a single save, in which the next start finds nothing to repair") {
    for (int from : {TownInfos::firstTownId, TownInfos::secondTownId}) {
        for (const JumpPoint& point : JumpPoints::All()) {
            CAPTURE(point.name);
            EventGame test;
            if (from == TownInfos::secondTownId) test.commands.ExecuteOrFail(SetActiveTownCommand{from});
            int saves = 0;
            test.save.syncPlayerProgress = [&](const PlayerDto&, bool) { ++saves; };
            JumpPoints::Run(test.game, test.commands, test.changes, point.name);
            CHECK(saves == 1);
            CHECK(test.player().towns.ActiveTown().regionId == point.region);
            CHECK(test.player().buildings.GetFirstBroken(test.player().ActiveTownId())); // there is something left to restore

            const std::string saved = test.Json();
            const size_t logged = test.infos.size();
            CHECK(JsonHelper::SerializeToString(DeserializePlayer(test.platform, saved)->ToDto()) == saved);
            CHECK(test.infos.size() == logged);
            CHECK(test.warnings.empty());
        }
    }
    CHECK(JumpPoints::All().size() == 52);
}

TEST_CASE("Each jump point leads to its place in the story") {
    struct {
        const char* name;
        int town, levels, material;
        std::string buildings;
        std::vector<int> comix, intros;
        bool wasBack, hasSecondTown;
    } cases[] = {
        {"level-1", 2, 1, 0, "A1/0 A28/0 ", {}, {}, false, true},
        {"hotel", 2, 2, 99, "A1/0 A28/0 ", {}, {}, false, true},
        {"bakery", 1, 30, 99, "AAA3/0 ", {1}, {1}, false, false},
        {"region-3", 1, 30, 99, "AAAAAA6/1 ", {1, 2, 3, 4}, {1}, false, false},
        {"second-town-intro", 2, 30, 99, "AAAAAAA7/0 A28/0 ", {1, 2, 3, 4, 5}, {}, false, true},
        {"fishman", 1, 30, 99, "AAAAAAA7/0 ", {1, 2, 3, 4, 5}, {1, 2}, true, true},
        {"mine", 1, 30, 99, "AAAAAAAA8/0 ", {1, 2, 3, 4, 5, 6}, {2, 1}, true, true},
    };
    for (const auto& row : cases) {
        CAPTURE(row.name);
        EventGame test(R"("items":[{"id":"material5","count":0}],"tutorial":{"townComixShown":[2,1],"backToFirstTown":true})");
        test.commands.ExecuteOrFail(SetActiveTownCommand{TownInfos::secondTownId});
        JumpPoints::Run(test.game, test.commands, test.changes, row.name);
        const Player& player = test.player();
        CHECK(player.ActiveTownId() == row.town);
        CHECK(player.CampaignProgress() == row.levels);
        CHECK(player.items.GetAmount(ItemId::material5) == row.material);
        CHECK(Buildings(player) == row.buildings);
        CHECK(player.tutorial.houseComixShown == row.comix);
        CHECK(player.tutorial.townIntroShown == row.intros);
        CHECK(player.tutorial.backToFirstTownShown == row.wasBack);
        CHECK(player.towns.All().contains(TownInfos::secondTownId) == row.hasSecondTown);
    }
    EventGame test;
    CHECK_THROWS_AS(JumpPoints::Run(test.game, test.commands, test.changes, "castle"), ArgumentError);
}

TEST_CASE("A jump into the second town leaves the first one's region alone") {
    EventGame test;
    for (const char* name : {"bar", "longhouse"}) JumpPoints::Run(test.game, test.commands, test.changes, name);
    CHECK(test.player().towns.FirstTown().regionId == 8);
    CHECK(test.player().towns.ActiveTown().regionId == 1);
    CHECK(test.player().buildings.AvailableCount(TownInfos::firstTownId) == 27);
}
