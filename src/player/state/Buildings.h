#pragma once
#include "engine/Enums.h"
#include "foundation/GameEnums.h"
#include "player/state/Items.h"
#include "player/state/Levels.h"
#include "player/state/Towns.h"

// The buildings of each town form a chain: the restored ones, then the one to restore next. All later ones are locked and not
// stored. A chain that was saved with gaps is repaired on loading, and each change is checked, so that all other code can rely
// on it.

enum class BuildingState { locked, broken, available };
ENUM_NAMES(BuildingState, locked, broken, available)

struct PlayerBuilding {
    int id = 0;
    BuildingState state = BuildingState::locked;
    int levelNum = 1;     // the campaign level played from this building
    int sagaLoop = 0;     // the pass through the campaign in which `levelNum` is played
    int restoreStep = 0;  // how many restoration steps are paid
    int levelsPassed = 0; // how many levels were won from this building

    PlayerBuilding(int id, BuildingState state) : id(id), state(state) {}
    explicit PlayerBuilding(const BuildingDto& dto);
    BuildingDto ToDto() const;
    bool IsEmpty() const { return state == BuildingState::locked; }

    PlayerBuilding WithSagaAndLevelNum(int newLevelNum, int newSagaLoop) const;
    PlayerBuilding WithState(BuildingState newState) const;
    PlayerBuilding WithLevelsPassedIncremented() const;
    PlayerBuilding WithRestoreStepIncremented() const;
    friend bool operator==(const PlayerBuilding&, const PlayerBuilding&) = default;
};

class PlayerTownBuildings {
public:
    explicit PlayerTownBuildings(const TownInfo& townInfo) : townInfo(townInfo) {}
    const TownInfo& Info() const { return townInfo; }
    const std::map<int, PlayerBuilding>& All() const { return buildings; } // by id

    void Add(PlayerBuilding building);
    void Update(PlayerBuilding building);
    void AddLastBrokenIfNeeded();
    void RepairBuildingsIfNeeded();
    void ValidateBuildings() const;

private:
    void CutAt(int id); // makes `id` the building to restore next
    const TownInfo& townInfo;
    std::map<int, PlayerBuilding> buildings;
};

class BuildingsTable;

class PlayerBuildings {
public:
    PlayerBuildings() : PlayerBuildings(std::vector<BuildingDto>()) {}
    explicit PlayerBuildings(const std::vector<BuildingDto>& dtos);
    std::vector<BuildingDto> ToDtoList() const;

    std::vector<PlayerBuilding> AllBuildings() const; // town by town, in the order of their ids
    const PlayerBuilding* TryGetBuilding(int buildingId) const;
    PlayerBuilding GetById(int buildingId) const; // a new, locked building if the id isn't stored
    BuildingState GetState(int buildingId) const { return GetById(buildingId).state; }
    int GetLevelNum(int buildingId) const { return GetById(buildingId).levelNum; }
    const PlayerBuilding* GetByLevelNum(int levelNum) const;
    std::map<int, int> GetAssignedLevelNums() const; // building id → level, for the restored buildings
    std::vector<int> GetWithAlreadyAssignedLevels() const;
    const PlayerBuilding* GetMaxAvailable(int townId) const;
    const PlayerBuilding* GetFirstBroken(int townId) const;
    int AvailableCount(int townId) const;
    const PlayerBuilding* SelectRandomBuilding(int townId) const;
    PlayerBuilding GetBuildingWithMaxAssignedLevelId(int townId) const;

    // Returns the town's first restored building that gives a material accepted by `predicate`.
    const PlayerBuilding* GetFirstAvailableGivesMaterial(const BuildingsTable& table, int townId,
                                                         const std::function<bool(ItemId)>& predicate) const;

    // Returns the level to play from a building. This is the building's own level, unless any restored building has a tutorial
    // level that isn't won yet: that one must be played first.
    int GetLevelForBuilding(int buildingId, const PlayerZqLevels& levels,
                            const std::function<LevelHardnessType(int levelNum)>& hardnessOf) const;

    void AddBuilding(PlayerBuilding building);
    void Update(const PlayerBuilding& building); // may add the town's next building, as a broken one
    PlayerTownBuildings& GetOrCreateTownBuildings(int townId);
    void RepairAndValidateBuildings();
    void AdmSetAll(const std::vector<PlayerBuilding>& all);

private:
    const PlayerTownBuildings* Town(int townId) const;
    const PlayerBuilding* LastInState(int townId, BuildingState state) const;
    std::map<int, PlayerTownBuildings> townBuildingsByTownId;
};
