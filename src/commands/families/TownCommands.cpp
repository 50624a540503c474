#include "commands/families/TownCommands.h"
#include "match3/levelfiles/LevelPackTools.h"
#include "player/rewards/MaterialRewards.h"
#include "player/state/ZqConstants.h"

static constexpr int lastLevelNum = AppLevelsMeta::levelNum;

bool AssignLevelToBuildingCommand::Validate(const CommandContext& game) const {
    const Player& player = game.player();
    const PlayerZqLevel* current = player.levels.Get(player.buildings.GetLevelNum(buildingId));
    return !current || current->complete;
}

void AssignLevelToBuildingCommand::Execute(CommandContext&, Player& player) const {
    // For each level, the pass through the campaign in which it would be played next; -1 if another building offers it.
    std::vector<int> loopOf(lastLevelNum + 1, 0);
    for (const PlayerZqLevel& level : player.levels.GetAll())
        if (level.levelNum >= 0 && level.levelNum <= lastLevelNum) loopOf[level.levelNum] = level.sagaLoop + level.complete;
    for (int taken : player.buildings.GetWithAlreadyAssignedLevels())
        if (taken >= 0 && taken <= lastLevelNum) loopOf[taken] = -1;
    auto lowestLoopFrom = [&](int first) {
        int best = 0;
        for (int levelNum = first; levelNum <= lastLevelNum; ++levelNum)
            if (loopOf[levelNum] >= 0 && (best == 0 || loopOf[levelNum] < loopOf[best])) best = levelNum;
        return best;
    };
    int levelNum = lowestLoopFrom(ZqConstants::firstLevelNum);
    if (levelNum != 0 && loopOf[levelNum] > 0) // all levels were played; the first lessons aren't repeated
        levelNum = lowestLoopFrom(ZqConstants::sagaLoop2ndStartFrom);
    if (levelNum == 0) return;
    PlayerZqLevel* known = player.levels.Get(levelNum);
    PlayerZqLevel& level = known ? *known : player.levels.AddAsNew(levelNum);
    level.complete = false;
    level.attempts = 0;
    player.buildings.Update(player.buildings.GetById(buildingId).WithSagaAndLevelNum(levelNum, loopOf[levelNum]));
    EngineLog::Write(LogLevel::info, "",
                     fmt::format("---level {} assigned to building {}, saga loop {}", levelNum, buildingId, loopOf[levelNum]));
}

bool RestoreBuildingCommand::Validate(const CommandContext& game) const {
    const Player& player = game.player();
    const PlayerBuilding building = player.buildings.GetById(buildingId);
    const BuildingMeta* meta = game.tables.buildings.GetMetaById(buildingId);
    return meta && building.state == BuildingState::broken &&
           std::ranges::all_of(MaterialRewards::CurrentStep(*meta, building),
                               [&](const ItemAndCount& cost) { return player.items.GetAmount(cost.itemId) >= cost.count; });
}
void RestoreBuildingCommand::Execute(CommandContext& game, Player& player) {
    const BuildingMeta* meta = game.tables.buildings.GetMetaById(buildingId);
    if (!meta) throw InvalidOperationError(fmt::format("Building {} can't be restored", buildingId));
    PlayerBuilding building = player.buildings.GetById(buildingId);
    for (const ItemAndCount& cost : MaterialRewards::CurrentStep(*meta, building)) player.items.AddAmount(cost.itemId, -cost.count);
    building = building.WithRestoreStepIncremented();
    player.buildings.Update(building);
    isBuildingAvailableNow = building.restoreStep >= static_cast<int>(meta->steps.size());
    if (isBuildingAvailableNow) {
        building = building.WithState(BuildingState::available);
        player.buildings.Update(building);
    }
    game.reports.OnRestoreBuilding(building);
}

void SetActiveTownCommand::Execute(CommandContext& game, Player& player) const {
    player.buildings.GetOrCreateTownBuildings(townId).RepairBuildingsIfNeeded();
    player.towns.AddTownIfNeed(townId);
    player.towns.SetActiveTown(townId);
    game.reports.OnChangeActiveTown(townId);
}

void MarkTutorForOpenCommand::Execute(CommandContext&, Player& player) const {
    switch (id) {
    case BoosterId::BOMB: player.tutorial.bombOpening = value; break;
    case BoosterId::LIGHTNING: player.tutorial.rainbowOpening = value; break;
    case BoosterId::ROCKET: player.tutorial.rocketOpening = value; break;
    case BoosterId::LINE: break;
    }
}

void ActivateRoomDecorCommand::Execute(CommandContext&, Player& player) const {
    player.roomDecors.CreateRoomDecor(roomDecorId, activated);
    if (roomDecorId == RoomDecors::firstRoomId) player.items.AddAmount(ItemId::decorCoupon, RoomDecors::firstRoomCouponsGift);
}

void ApplyRoomDecorVariantCommand::Execute(CommandContext&, Player& player) const {
    PlayerRoomDecor& room = player.roomDecors.GetByIdOrFail(roomDecorId);
    player.items.AddAmount(ItemId::decorCoupon, -cost);
    room.SetStepVariant(stepIdx, variant);
}

FinishRoomDecorCommand::FinishRoomDecorCommand(int roomDecorId, RoomDecorState state) : roomDecorId(roomDecorId), state(state) {
    if (state != RoomDecorState::endedTimeout && state != RoomDecorState::endedComplete)
        throw ArgumentError("Cannot finish with state: " + EnumName(state));
}

void FinishRoomDecorCommand::Execute(CommandContext& game, Player& player) const {
    player.roomDecors.GetByIdOrFail(roomDecorId).state = state;
    game.reports.OnDecorRoomDeactivation(roomDecorId, state);
}
