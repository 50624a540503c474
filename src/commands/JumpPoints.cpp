#include "commands/JumpPoints.h"
#include "commands/families/Adm.h"
#include "commands/families/TownCommands.h"
#include "player/state/ZqConstants.h"

static constexpr int materialsOfEach = 99;

static constexpr JumpPoint points[] = {
    {"level-1", "After 1 level", 0, 0, JumpPoint::firstStep, 1, false},
    {"level-2", "After 2 level (open region 1)", 0, 0, JumpPoint::firstStep, 2},
    {"hotel", "Before building 1 restore (hotel)", 0, 1, JumpPoint::firstStep, 2},
    {"cafe", "Before building 2 restore (cafe)", 1, 1},
    {"bakery", "Before building 3 restore (bakery), open region 2", 2, 1},
    {"admin", "Before building 4 restore (admin)", 3, 2},
    {"hall", "Before building 5 restore (hall)", 4, 2},
    {"bank", "Before building 6 restore (bank)", 5, 2},
    {"region-3", "Before open region 3", 5, 2, JumpPoint::lastStep},
    {"second-town", "Second Town", 6, 3},
    {"second-town-intro", "Second Town - intro", 6, 3, JumpPoint::secondTown},
    {"fishman", "Before building 7 restore (fishman)", 6, 3, JumpPoint::backFromThere},
    {"mine", "Before building 8 restore (mine)", 7, 3},
    {"mill", "Before building 9 restore (mill)", 8, 3},
    {"region-4", "Before open region 4", 8, 3, JumpPoint::lastStep},
    {"observatory", "Before building 10 restore (observatory)", 9, 4},
    {"wine", "Before building 11 restore (wine)", 10, 4},
    {"museum", "Before building 12 restore (museum)", 11, 4},
    {"market", "Before building 13 restore (market)", 12, 4},
    {"region-5", "Before open region 5", 12, 4, JumpPoint::lastStep},
    {"smithy", "Before building 14 restore (smithy)", 13, 5},
    {"pottery", "Before building 15 restore (pottery)", 14, 5},
    {"dressmaker", "Before building 16 restore (dressmaker)", 15, 5},
    {"region-6", "Before open region 6", 15, 5, JumpPoint::lastStep},
    {"post", "Before building 17 restore (post)", 16, 6},
    {"theater", "Before building 18 restore (theater)", 17, 6},
    {"drugstore", "Before building 19 restore (drugstore)", 18, 6},
    {"region-7", "Before open region 7", 18, 6, JumpPoint::lastStep},
    {"ferrisWheel", "Before building 20 restore (ferrisWheel)", 19, 7},
    {"yacht", "Before building 21 restore (yacht)", 20, 7},
    {"iceCreamShop", "Before building 22 restore (iceCreamShop)", 21, 7},
    {"circusTent", "Before building 23 restore (circusTent)", 22, 7},
    {"region-8", "Before open region 8", 22, 7, JumpPoint::lastStep},
    {"popcornShop", "Before building 24 restore (popcornShop)", 23, 8},
    {"cinema", "Before building 25 restore (cinema)", 24, 8},
    {"bar", "Before building 26 restore (bar)", 25, 8},
    {"longhouse", "Before building 28 restore (longhouse)", 27, 1},
    {"chiefHut", "Before building 29 restore (chiefHut)", 28, 1},
    {"kitchen", "Before building 30 restore (kitchen)", 29, 1},
    {"herbGarden", "Before building 31 restore (herbGarden)", 30, 1},
    {"healingSprings", "Before building 32 restore (healingSprings)", 31, 2},
    {"medicineLodge", "Before building 33 restore (medicineLodge)", 32, 2},
    {"fishDryingRacks", "Before building 34 restore (fishDryingRacks)", 33, 2},
    {"weaverHut", "Before building 35 restore (weaverHut)", 34, 3},
    {"huntingLodge", "Before building 36 restore (huntingLodge)", 35, 3},
    {"tradingPost", "Before building 37 restore (tradingPost)", 36, 3},
    {"guestHouse", "Before building 38 restore (guestHouse)", 37, 3},
    {"school", "Before building 39 restore (school)", 38, 3},
    {"owlHouse", "Before building 40 restore (owlHouse)", 39, 3},
    {"wolfHouse", "Before building 41 restore (wolfHouse)", 40, 3},
    {"bearHouse", "Before building 42 restore (bearHouse)", 41, 3},
    {"deerHouse", "Before building 43 restore (deerHouse)", 42, 3},
};

std::span<const JumpPoint> JumpPoints::All() { return points; }

const JumpPoint& JumpPoints::Find(std::string_view name) {
    std::string known;
    for (const JumpPoint& point : points) {
        if (point.name == name) return point;
        known += fmt::format("{}{}", known.empty() ? "" : ", ", point.name);
    }
    throw ArgumentError(fmt::format("There is no jump point {}, only {}", name, known));
}

// Returns the buildings from the first to the one to restore next.
static std::vector<PlayerBuilding> BuildingsAt(const JumpPoint& point, const GameDataModel& tables) {
    std::vector<PlayerBuilding> buildings;
    for (int id = ZqConstants::firstBuildingId; id <= point.lastAvailable; ++id) buildings.emplace_back(id, BuildingState::available);
    PlayerBuilding& next = buildings.emplace_back(point.lastAvailable + 1, BuildingState::broken);
    if (point.kind == JumpPoint::lastStep) {
        const BuildingMeta* meta = tables.buildings.GetMetaById(next.id);
        if (!meta || meta->steps.empty()) throw InvalidOperationError(fmt::format("Building {} has no restoration steps", next.id));
        next.restoreStep = static_cast<int>(meta->steps.size()) - 1;
    }
    return buildings;
}

// Removes the towns after `townId`, and forgets that the player has seen their introductions.
static void ForgetLaterTowns(Player& player, int townId) {
    if (townId == TownInfos::firstTownId) player.tutorial.backToFirstTownShown = false;
    std::erase_if(player.tutorial.townIntroShown, [&](int id) { return id > townId; });
    for (int id = townId + 1; id <= TownInfos::lastTownId; ++id) player.towns.RemoveTownIfNeed(id);
}

static void VisitSecondTown(Player& player, bool wasThere) {
    player.towns.AddTownIfNeed(TownInfos::secondTownId);
    player.tutorial.backToFirstTownShown = wasThere;
    if (wasThere) player.tutorial.AddTownIntroShown(TownInfos::secondTownId);
    else player.tutorial.townIntroShown.clear();
}

void JumpPoints::Run(CommandContext& game, CommandsModule& commands, PlayerChanges& changes, std::string_view name) {
    const JumpPoint& point = Find(name);
    const std::vector<PlayerBuilding> buildings = BuildingsAt(point, game.tables); // may throw, so it runs before any change
    const int townId = point.IsBeginning()                   ? game.player().ActiveTownId()
                       : point.kind == JumpPoint::secondTown ? TownInfos::secondTownId
                                                             : TownInfos::GetTownByBuildingIdOrFail(point.lastAvailable).id;
    changes.InOneSave([&] {
        commands.ExecuteOrFail(AdmSetCampaignProgressCommand{point.levels});
        commands.ExecuteOrFail(AdmTutorialChangePlayerCommand{[&](Player& player) {
            PlayerTutorial& tutorial = player.tutorial;
            tutorial.houseComixShown.clear();
            for (int id = 1; id < point.lastAvailable; ++id) tutorial.houseComixShown.push_back(id);
            tutorial.MaterialSearchOpenedBefore = !point.IsBeginning();
            if (point.IsBeginning()) {
                tutorial.townIntroShown.clear();
                tutorial.backToFirstTownShown = false;
            }
            player.buildings.AdmSetAll(buildings);
            for (int number = ZqConstants::firstMaterialId; point.hasMaterials && number <= ZqConstants::lastMaterialId; ++number)
                player.items.SetAmount(ZqConstants::MaterialItemId(number), materialsOfEach);
            player.buildings.GetOrCreateTownBuildings(townId).RepairBuildingsIfNeeded(); // the second town may have no buildings yet
        }});
        if (!point.IsBeginning()) commands.ExecuteOrFail(SetActiveTownCommand{townId});
        commands.ExecuteOrFail(AdmAnyActionCommand{[&](Player& player) {
            if (!point.IsBeginning() && point.lastAvailable <= TownInfos::secondTownUnlockBuildingId) ForgetLaterTowns(player, townId);
            if (point.kind == JumpPoint::secondTown || point.kind == JumpPoint::backFromThere)
                VisitSecondTown(player, point.kind == JumpPoint::backFromThere);
            player.towns.ActiveTown().regionId = point.region;
        }});
    });
}
