#include "player/state/Buildings.h"
#include "engine/Errors.h"
#include "engine/GlobalRandom.h"
#include "foundation/CommonUtils.h"
#include "foundation/Log.h"
#include "foundation/Requirements.h"
#include "player/gamedata/GameData.h"

static const Log buildingsLog = Log::create("PlayerBuildings");

using CommonUtils::IntOrNull;

static BuildingState KnownState(int stateId) {
    return stateId == 1 ? BuildingState::broken : stateId == 2 ? BuildingState::available : BuildingState::locked;
}

PlayerBuilding::PlayerBuilding(const BuildingDto& dto)
    : id(dto.id),
      state(KnownState(dto.stateId.value_or(0))),
      levelNum(dto.levelId.value_or(1)),
      sagaLoop(dto.sagaLoop.value_or(0)),
      restoreStep(dto.disenchantedTimes.value_or(0)),
      levelsPassed(dto.levelsPassed.value_or(0)) {}

BuildingDto PlayerBuilding::ToDto() const {
    return {id,
            IntOrNull(static_cast<int>(state)),
            IntOrNull(levelNum, 1),
            IntOrNull(sagaLoop),
            IntOrNull(restoreStep),
            IntOrNull(levelsPassed)};
}

PlayerBuilding PlayerBuilding::WithSagaAndLevelNum(int newLevelNum, int newSagaLoop) const {
    PlayerBuilding copy = *this;
    copy.levelNum = newLevelNum;
    copy.sagaLoop = newSagaLoop;
    return copy;
}

PlayerBuilding PlayerBuilding::WithState(BuildingState newState) const {
    PlayerBuilding copy = *this;
    copy.state = newState;
    return copy;
}

PlayerBuilding PlayerBuilding::WithLevelsPassedIncremented() const {
    PlayerBuilding copy = *this;
    ++copy.levelsPassed;
    return copy;
}

PlayerBuilding PlayerBuilding::WithRestoreStepIncremented() const {
    PlayerBuilding copy = *this;
    ++copy.restoreStep;
    return copy;
}

void PlayerTownBuildings::Add(PlayerBuilding building) {
    Requirements::TrueOrFail(townInfo.CanContainBuilding(building.id),
                             fmt::format("Trying to add building id:{} that not belongs to town:{}", building.id, townInfo.id));
    int id = building.id;
    if (!buildings.emplace(id, std::move(building)).second) throw ArgumentError(fmt::format("The building {} is already in the list", id));
}

void PlayerTownBuildings::Update(PlayerBuilding building) {
    auto stored = buildings.find(building.id);
    Requirements::TrueOrFail(stored != buildings.end(),
                             fmt::format("Cannot add building id:{} where buildings.Count:{}", building.id, buildings.size()));
    stored->second = building;
    AddLastBrokenIfNeeded();
    ValidateBuildings();
}

void PlayerTownBuildings::AddLastBrokenIfNeeded() {
    const PlayerBuilding& last = buildings.rbegin()->second;
    int next = last.id + 1;
    if (last.id < townInfo.lastBuildingId && last.state != BuildingState::broken) {
        buildingsLog.info(fmt::format("Adding broken building with id:{} automatically", next));
        buildings.emplace(next, PlayerBuilding(next, BuildingState::broken));
    }
}

void PlayerTownBuildings::CutAt(int id) {
    int first = townInfo.firstBuildingId;
    buildings.erase(buildings.lower_bound(id), buildings.end());
    if (id == first) { // a town's first building doesn't have to be repaired
        buildings.emplace(first, PlayerBuilding(first, BuildingState::available));
        ++id;
    }
    buildings.emplace(id, PlayerBuilding(id, BuildingState::broken));
}

void PlayerTownBuildings::RepairBuildingsIfNeeded() {
    int first = townInfo.firstBuildingId;
    if (buildings.size() < 2) return CutAt(first);
    int last = first + static_cast<int>(buildings.size()) - 1;
    for (int id = first; id <= last; ++id) {
        auto stored = buildings.find(id);
        if (stored == buildings.end()) {
            buildingsLog.warn(fmt::format("Null building in position:{}, fixing", id));
            return CutAt(id);
        }
        BuildingState state = stored->second.state;
        if (id < last && state != BuildingState::available) {
            buildingsLog.warn(fmt::format("Building id:{} should be in available state, current state:{}, fixing", id, EnumName(state)));
            return CutAt(id);
        }
        if (id == last && state == BuildingState::locked) {
            buildingsLog.warn(fmt::format("Last building id:{} should be in broken state, current state:locked, fixing", id));
            return CutAt(id);
        }
    }
    AddLastBrokenIfNeeded();
}

void PlayerTownBuildings::ValidateBuildings() const {
    int first = townInfo.firstBuildingId;
    int count = static_cast<int>(buildings.size());
    int most = townInfo.lastBuildingId - first + 1;
    Requirements::TrueOrFail(count >= 2, fmt::format("Not enough buildings: {}, should be at least 2", count));
    Requirements::TrueOrFail(count <= most, fmt::format("Too many buildings: {}, should be at most {}", count, most));

    auto fail = [this](std::string fault) {
        std::string dump;
        for (const auto& [id, building] : buildings)
            dump += fmt::format("{}{}: {}", dump.empty() ? "" : ", ", id, EnumName(building.state));
        throw InvalidOperationError(fmt::format("{}. PlayerBuildings: [{}]", fault, dump));
    };
    int last = first + count - 1;
    for (int id = first; id <= last; ++id) {
        auto stored = buildings.find(id);
        if (stored == buildings.end()) fail(fmt::format("Building id: {}, not found", id));
        BuildingState state = stored->second.state;
        bool complete = id == townInfo.lastBuildingId && state == BuildingState::available;
        if (id == last && state != BuildingState::broken && !complete)
            fail(fmt::format("Invalid last building state: {}, should be: broken", EnumName(state)));
        if (id < last && state != BuildingState::available)
            fail(fmt::format("Invalid building state: {}, should be: available", EnumName(state)));
    }
}

PlayerBuildings::PlayerBuildings(const std::vector<BuildingDto>& dtos) {
    for (const BuildingDto& dto : dtos) {
        bool known = std::ranges::any_of(TownInfos::All(), [&](const TownInfo& town) { return town.CanContainBuilding(dto.id); });
        if (!known || TryGetBuilding(dto.id)) {
            buildingsLog.warn(
                fmt::format("Saved building {} {}, leaving it out", dto.id, known ? "is in the list twice" : "belongs to no town"));
        } else {
            AddBuilding(PlayerBuilding(dto));
        }
    }
    RepairAndValidateBuildings();
}

std::vector<BuildingDto> PlayerBuildings::ToDtoList() const {
    std::vector<BuildingDto> dtos;
    for (const PlayerBuilding& building : AllBuildings()) dtos.push_back(building.ToDto());
    return dtos;
}

std::vector<PlayerBuilding> PlayerBuildings::AllBuildings() const {
    std::vector<PlayerBuilding> all;
    for (const auto& [townId, town] : townBuildingsByTownId)
        for (const auto& [id, building] : town.All()) all.push_back(building);
    return all;
}

const PlayerTownBuildings* PlayerBuildings::Town(int townId) const {
    auto town = townBuildingsByTownId.find(townId);
    return town == townBuildingsByTownId.end() ? nullptr : &town->second;
}

const PlayerBuilding* PlayerBuildings::TryGetBuilding(int buildingId) const {
    for (const auto& [townId, town] : townBuildingsByTownId)
        if (auto stored = town.All().find(buildingId); stored != town.All().end()) return &stored->second;
    return nullptr;
}

PlayerBuilding PlayerBuildings::GetById(int buildingId) const {
    const PlayerBuilding* building = TryGetBuilding(buildingId);
    return building ? *building : PlayerBuilding(buildingId, BuildingState::locked);
}

const PlayerBuilding* PlayerBuildings::GetByLevelNum(int levelNum) const {
    for (const auto& [townId, town] : townBuildingsByTownId) {
        for (const auto& [id, building] : town.All())
            if (building.levelNum == levelNum) return &building;
    }
    return nullptr;
}

std::map<int, int> PlayerBuildings::GetAssignedLevelNums() const {
    std::map<int, int> levels;
    for (const PlayerBuilding& building : AllBuildings())
        if (building.state == BuildingState::available) levels[building.id] = building.levelNum;
    return levels;
}

std::vector<int> PlayerBuildings::GetWithAlreadyAssignedLevels() const {
    std::vector<int> levels;
    for (auto [buildingId, levelNum] : GetAssignedLevelNums()) levels.push_back(levelNum);
    return levels;
}

const PlayerBuilding* PlayerBuildings::LastInState(int townId, BuildingState state) const {
    const PlayerBuilding* last = nullptr;
    if (const PlayerTownBuildings* town = Town(townId))
        for (const auto& [id, building] : town->All()) last = building.state == state ? &building : last;
    return last;
}

const PlayerBuilding* PlayerBuildings::GetMaxAvailable(int townId) const { return LastInState(townId, BuildingState::available); }

const PlayerBuilding* PlayerBuildings::GetFirstBroken(int townId) const { return LastInState(townId, BuildingState::broken); }

int PlayerBuildings::AvailableCount(int townId) const {
    const PlayerTownBuildings* town = Town(townId);
    return !town ? 0 : static_cast<int>(std::ranges::count_if(town->All(), [](const auto& entry) {
        return entry.second.state == BuildingState::available;
    }));
}

const PlayerBuilding* PlayerBuildings::SelectRandomBuilding(int townId) const {
    const PlayerTownBuildings* town = Town(townId);
    if (!town || town->All().empty()) return nullptr;
    return &std::next(town->All().begin(), GlobalRandom().NextInt(0, static_cast<int>(town->All().size())))->second;
}

PlayerBuilding PlayerBuildings::GetBuildingWithMaxAssignedLevelId(int townId) const {
    const PlayerBuilding* highest = nullptr;
    if (const PlayerTownBuildings* town = Town(townId)) {
        for (const auto& [id, building] : town->All())
            if (building.levelNum > (highest ? highest->levelNum : 0)) highest = &building;
    }
    return highest ? *highest : PlayerBuilding(TownInfos::GetOrFail(townId).firstBuildingId, BuildingState::broken);
}

const PlayerBuilding* PlayerBuildings::GetFirstAvailableGivesMaterial(const BuildingsTable& table, int townId,
                                                                      const std::function<bool(ItemId)>& predicate) const {
    const PlayerTownBuildings* town = Town(townId);
    if (!town) return nullptr;
    for (const auto& [id, building] : town->All()) {
        if (building.state != BuildingState::available) break;
        const BuildingMeta* meta = table.GetMetaById(id);
        if (meta && std::ranges::any_of(meta->givesMaterials, predicate)) return &building;
    }
    return nullptr;
}

int PlayerBuildings::GetLevelForBuilding(int buildingId, const PlayerZqLevels& levels,
                                         const std::function<LevelHardnessType(int levelNum)>& hardnessOf) const {
    std::vector<int> assigned = GetWithAlreadyAssignedLevels();
    std::ranges::sort(assigned);
    for (int levelNum : assigned)
        if (levels.IsExists(levelNum) && !levels.IsComplete(levelNum) && hardnessOf(levelNum) == LevelHardnessType::TUTOR) return levelNum;
    return GetLevelNum(buildingId);
}

void PlayerBuildings::AddBuilding(PlayerBuilding building) {
    GetOrCreateTownBuildings(TownInfos::GetTownByBuildingIdOrFail(building.id).id).Add(std::move(building));
}

void PlayerBuildings::Update(const PlayerBuilding& building) {
    Requirements::FalseOrFail(building.IsEmpty(), "Cannot add locked building");
    GetOrCreateTownBuildings(TownInfos::GetTownByBuildingIdOrFail(building.id).id).Update(building);
}

PlayerTownBuildings& PlayerBuildings::GetOrCreateTownBuildings(int townId) {
    return townBuildingsByTownId.try_emplace(townId, TownInfos::GetOrFail(townId)).first->second;
}

void PlayerBuildings::RepairAndValidateBuildings() {
    GetOrCreateTownBuildings(TownInfos::firstTownId);
    for (auto& [townId, town] : townBuildingsByTownId) {
        town.RepairBuildingsIfNeeded();
        town.ValidateBuildings();
    }
}

void PlayerBuildings::AdmSetAll(const std::vector<PlayerBuilding>& all) {
    townBuildingsByTownId.clear();
    for (const PlayerBuilding& building : all) AddBuilding(building);
    for (const auto& [townId, town] : townBuildingsByTownId) town.ValidateBuildings();
}
