#include <sstream>
#include "player/state/Constants.h"
#include "player/state/ZqConstants.h"
#include "tests/player/TestPlayer.h"

// The buildings as text, such as "0a 1a 2b": id, then b for broken, a for available, l for locked.
static std::string Chain(const PlayerBuildings& buildings) {
    std::string text;
    for (const PlayerBuilding& building : buildings.AllBuildings())
        text += fmt::format("{}{}{}", text.empty() ? "" : " ", building.id, "lba"[static_cast<int>(building.state)]);
    return text;
}

static std::vector<BuildingDto> Saved(const std::string& chain) {
    std::vector<BuildingDto> dtos;
    for (std::istringstream text(chain); text;) {
        int id;
        char state;
        if (text >> id >> state)
            dtos.push_back({.id = id, .stateId = static_cast<int>(std::string("lba").find(state)), .disenchantedTimes = 1});
    }
    return dtos;
}

TEST_CASE("A chain of buildings saved with gaps is cut back to its valid part") {
    std::string full;
    for (int id = 0; id <= 26; ++id) full += fmt::format("{}{}a", full.empty() ? "" : " ", id);
    std::string cases[][2] = {
        {"", "0a 1b"},         {"0a 1a 3b", "0a 1a 2b"}, {"0a 1b 2b", "0a 1b"},
        {"0a 1a", "0a 1a 2b"}, {"0a 1a 2l", "0a 1a 2b"}, {"0a 1a 2b 27b", "0a 1a 2b 27a 28b"},
        {"0b 1b", "0a 1b"},    {"1a 2a 3b", "0a 1b"},    {full, full},
    };
    for (const auto& [saved, sound] : cases) CHECK(Chain(PlayerBuildings(Saved(saved))) == sound);
    CHECK(PlayerBuildings(Saved("0a 1b 2b")).GetById(1).restoreStep == 0);
}

TEST_CASE("Restoring a building opens the next one, up to the town's last") {
    PlayerBuildings buildings(Saved("0a 1b"));
    buildings.Update(buildings.GetById(1).WithState(BuildingState::available));
    CHECK(Chain(buildings) == "0a 1a 2b");
    CHECK(buildings.GetFirstBroken(1)->id == 2);
    CHECK(buildings.GetMaxAvailable(1)->id == 1);
    CHECK_THROWS_WITH_AS(buildings.Update(PlayerBuilding(7, BuildingState::broken)), "Cannot add building id:7 where buildings.Count:3",
                         InvalidOperationError);
    CHECK_THROWS_WITH_AS(buildings.Update(buildings.GetById(2).WithState(BuildingState::locked)), "Cannot add locked building",
                         InvalidOperationError);
    for (int id = 2; id <= 26; ++id) buildings.Update(buildings.GetById(id).WithState(BuildingState::available));
    CHECK(buildings.AvailableCount(1) == 27);
    CHECK(!buildings.GetFirstBroken(1));
}

TEST_CASE("A waiting lesson is played before the building's own level") {
    PlayerBuildings buildings(Saved("0a 1a 2a 3b"));
    PlayerZqLevels levels;
    int assigned[] = {12, 9, 5};
    for (int id = 0; id < 3; ++id) {
        buildings.Update(buildings.GetById(id).WithSagaAndLevelNum(assigned[id], 0));
        levels.AddAsNew(assigned[id]);
    }
    levels.MarkAsWon(5);
    auto hardness = [](int level) { return level == 12 ? LevelHardnessType::NORMAL : LevelHardnessType::TUTOR; };
    CHECK(buildings.GetLevelForBuilding(0, levels, hardness) == 9);
    levels.MarkAsWon(9);
    CHECK(buildings.GetLevelForBuilding(0, levels, hardness) == 12);
    CHECK(buildings.GetLevelForBuilding(20, levels, hardness) == 1);
    CHECK(buildings.GetBuildingWithMaxAssignedLevelId(1).id == 0);
}

TEST_CASE("The first town stays available, the second one can be entered and left") {
    PlayerTowns towns;
    CHECK(towns.GetNextTownInfo()->id == 2);
    CHECK_THROWS(towns.SetActiveTown(2));
    towns.AddTownIfNeed(2);
    towns.SetActiveTown(2);
    CHECK(!towns.GetNextTownInfo());
    CHECK_THROWS_WITH_AS(towns.RemoveTownIfNeed(1), "Can't remove first town", ArgumentError);
    towns.RemoveTownIfNeed(2);
    CHECK(towns.ActiveTown().id == 1);
}

TEST_CASE("Each building and material belongs to one town") {
    CHECK(TownInfos::GetTownByBuildingIdOrFail(26).id == 1);
    CHECK(TownInfos::GetTownByBuildingIdOrFail(27).id == 2);
    CHECK_THROWS_WITH(TownInfos::GetTownByBuildingIdOrFail(44), "Town not found by buildingId: 44");
    CHECK_THROWS_WITH(TownInfos::GetOrFail(3), "Key 3 not found in TownInfos.townsById");
    CHECK(ZqConstants::MaterialItemId(132) == ItemId::material132);
    CHECK_THROWS(ZqConstants::MaterialItemId(133));
    CHECK(TextureIdFn::GetLivesSprite(2, false) == "Sprites/Icons/heart");
    CHECK(TextureIdFn::GetLivesSprite(2, true) == "woodenHeart");
    CHECK_THROWS_WITH(TextureIdFn::GetLivesSprite(3, true), "No heart sprite for town with id:3");
}
