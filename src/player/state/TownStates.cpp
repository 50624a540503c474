#include "player/state/TownStates.h"
#include "engine/Errors.h"
#include "foundation/CollectionUtils.h"
#include "foundation/Log.h"

static const Log townsLog = Log::create("PlayerTowns");

PlayerTown::PlayerTown(const TownDto& dto, const std::vector<int>& oldRegionIds)
    : id(dto.id.value_or(TownInfos::firstTownId)),
      randomBuildingIdAtTheEnd(dto.randomBuildingIdAtTheEnd) {
    regionId = dto.regionId.value_or(oldRegionIds.empty() ? 0 : std::ranges::max(oldRegionIds) + 1);
}

static bool IsKnown(int townId) { return Contains(TownInfos::All(), townId, &TownInfo::id); }

PlayerTowns::PlayerTowns(const TownsDto& dto, const std::optional<PlayerTown>& oldFirstTown) {
    std::vector<PlayerTown> saved;
    if (oldFirstTown) saved.push_back(*oldFirstTown);
    for (const TownDto& town : dto.towns) saved.emplace_back(town);
    for (const PlayerTown& town : saved)
        if (!IsKnown(town.id) || !townsById.emplace(town.id, town).second)
            townsLog.warn(
                fmt::format("Saved town {} {}, leaving it out", town.id, IsKnown(town.id) ? "is in the list twice" : "is unknown"));
    AddTownIfNeed(TownInfos::firstTownId);
    SwitchToTown(std::min(dto.activeTownId.value_or(TownInfos::firstTownId), TownInfos::lastTownId));
}

TownsDto PlayerTowns::ToDto() const {
    TownsDto dto{activeTownId, {}};
    for (const auto& [id, town] : townsById) dto.towns.push_back(town.ToDto());
    return dto;
}

const TownInfo* PlayerTowns::GetNextTownInfo() const {
    for (const TownInfo& town : TownInfos::All())
        if (!townsById.contains(town.id)) return &town;
    return nullptr;
}

void PlayerTowns::AddTown(PlayerTown town) {
    int id = town.id;
    town.Info(); // throws if no town has this id
    if (!townsById.emplace(id, std::move(town)).second) throw ArgumentError(fmt::format("Duplicate town id: {}", id));
}

void PlayerTowns::AddTownIfNeed(int townId) {
    if (!townsById.contains(townId)) AddTown(PlayerTown(townId));
}

void PlayerTowns::RemoveTownIfNeed(int townId) {
    if (townId == TownInfos::firstTownId) throw ArgumentError("Can't remove first town");
    townsById.erase(townId);
    SwitchToTown(activeTownId);
}

void PlayerTowns::SetActiveTown(int townId) {
    if (!townsById.contains(townId)) throw OutOfRangeError(fmt::format("Key {} not found in townsById", townId));
    activeTownId = townId;
}

void PlayerTowns::SwitchToTown(int townId) { activeTownId = townsById.contains(townId) ? townId : TownInfos::firstTownId; }
