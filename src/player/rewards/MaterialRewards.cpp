#include "player/rewards/MaterialRewards.h"
#include "engine/EngineLog.h"
#include "engine/Errors.h"
#include "engine/GlobalRandom.h"
#include "foundation/CollectionUtils.h"
#include "player/state/Player.h"

static const ItemId& PickAny(const std::vector<ItemId>& items) { return items[GlobalRandom().NextInt(0, static_cast<int>(items.size()))]; }

static std::vector<ItemId> Shuffled(std::vector<ItemId> items) {
    for (int i = 0; i + 1 < static_cast<int>(items.size()); ++i)
        std::swap(items[i], items[GlobalRandom().NextInt(i, static_cast<int>(items.size()))]);
    return items;
}

const std::vector<ItemAndCount>& MaterialRewards::CurrentStep(const BuildingMeta& meta, const PlayerBuilding& building) {
    if (meta.steps.empty()) throw InvalidOperationError(fmt::format("Building {} has no restoration steps", meta.id));
    return meta.steps[std::clamp(building.restoreStep, 0, static_cast<int>(meta.steps.size()) - 1)];
}

std::vector<ItemAndCount> MaterialRewards::NextStep(const BuildingsTable& table, const Player& player, int townId) {
    const PlayerBuilding* broken = player.buildings.GetFirstBroken(townId);
    const BuildingMeta* meta = broken ? table.GetMetaById(broken->id) : nullptr;
    return meta ? CurrentStep(*meta, *broken) : std::vector<ItemAndCount>();
}
std::vector<ItemId> MaterialRewards::Missing(const BuildingsTable& table, const Player& player, int townId) {
    std::vector<ItemId> missing;
    for (auto& cost : NextStep(table, player, townId))
        if (player.items.GetAmount(cost.itemId) < cost.count) missing.push_back(cost.itemId);
    return missing;
}

std::vector<ItemId> MaterialRewards::Draw(const BuildingsTable& table, const PlayerBuildings& buildings, int townId, int buildingId) {
    const BuildingMeta* played = table.GetMetaById(buildingId);
    const PlayerBuilding* target = buildings.GetFirstBroken(townId);
    bool smallTown = buildings.AvailableCount(townId) <= 3;
    if (!target && smallTown) return {};
    if (!played || played->givesMaterials.empty()) {
        EngineLog::Write(LogLevel::error, "MaterialRewards", fmt::format("Building {} gives no materials", buildingId));
        return {};
    }
    const std::vector<ItemId>& given = played->givesMaterials;
    std::vector<ItemId> needed;
    if (const BuildingMeta* site = target ? table.GetMetaById(target->id) : nullptr) {
        const std::vector<ItemAndCount>& step = CurrentStep(*site, *target);
        std::ranges::copy_if(given, std::back_inserter(needed),
                             [&](ItemId material) { return Contains(step, material, &ItemAndCount::itemId); });
    }
    if (smallTown) return {PickAny(needed.empty() ? given : needed)};
    if (needed.empty()) return Shuffled(given);
    std::vector<ItemId> drawn = {needed.front(), PickAny(given)};
    if (GlobalRandom().NextInt(0, 4) == 0) {
        drawn.push_back(needed.front());
    } else {
        std::vector<ItemId> others = given;
        std::erase(others, needed.front());
        if (!others.empty()) drawn.push_back(PickAny(others));
    }
    return Shuffled(drawn);
}
