#pragma once
#include "commands/core/Command.h"

// The towns, their buildings, and the rooms that can be decorated for a limited time.

// Assigns a building its next campaign level: one that no other building offers.
struct AssignLevelToBuildingCommand {
    static constexpr CommandName name{"Core.Commands.Town.AssignLevelToBuildingCommand"};
    int buildingId = 0;
    ARGS(buildingId)
    bool Validate(const CommandContext& game) const;
    void Execute(CommandContext& game, Player& player) const;
};

// Pays for one restoration step of the building to restore next.
struct RestoreBuildingCommand {
    static constexpr CommandName name{"Core.Commands.Town.RestoreBuildingCommand"};
    int buildingId = 0;
    bool isBuildingAvailableNow = false; // set by Execute: whether this was the building's last step
    ARGS(buildingId)
    bool Validate(const CommandContext& game) const;
    void Execute(CommandContext& game, Player& player);
};

struct SetActiveTownCommand {
    static constexpr CommandName name{"Core.Commands.Town.SetActiveTownCommand"};
    int townId = 0;
    ARGS(townId)
    void Execute(CommandContext& game, Player& player) const;
};

struct DisenchantRegionCommand {
    static constexpr CommandName name{"Core.Commands.Town.DisenchantRegionCommand"};
    int regionId = 0;
    ARGS(regionId)
    void Execute(CommandContext&, Player& player) const { player.towns.ActiveTown().regionId = regionId; }
};

// After all buildings are restored, levels are played from a randomly chosen building. Another one is chosen after each won
// level.
struct SetRandomBuildingCommand {
    static constexpr CommandName name{"Core.Commands.Town.SetRandomBuildingCommand"};
    std::optional<int> id;
    ARGS(id)
    void Execute(CommandContext&, Player& player) const { player.towns.ActiveTown().randomBuildingIdAtTheEnd = id; }
};

struct SetTutorialBackToFirstTownShownCommand {
    static constexpr CommandName name{"Core.Commands.Town.SetTutorialBackToFirstTownShownCommand"};
    bool value = false;
    ARGS(value)
    void Execute(CommandContext&, Player& player) const { player.tutorial.backToFirstTownShown = value; }
};

struct SetTutorialHouseComixShownCommand {
    static constexpr CommandName name{"Core.Commands.Town.SetTutorialHouseComixShownCommand"};
    int buildingId = 0;
    ARGS(buildingId)
    void Execute(CommandContext&, Player& player) const { player.tutorial.AddHouseComixShown(buildingId); }
};

struct SetTutorialTownIntroShownCommand {
    static constexpr CommandName name{"Core.Commands.Town.SetTutorialTownIntroShownCommand"};
    int townId = 0;
    ARGS(townId)
    void Execute(CommandContext&, Player& player) const { player.tutorial.AddTownIntroShown(townId); }
};

// Sets whether the introduction of a new booster is still to be shown.
struct MarkTutorForOpenCommand {
    static constexpr CommandName name{"Core.Commands.Town.MarkTutorForOpenCommand"};
    BoosterId id{};
    bool value = false;
    ARGS(("boosterId", id), value)
    void Execute(CommandContext& game, Player& player) const;
};

struct ActivateRoomDecorCommand {
    static constexpr CommandName name{"Core.Commands.RoomDecor.ActivateRoomDecorCommand"};
    int roomDecorId = 0;
    DateTime activated;
    ARGS(roomDecorId, ("activated", activated.ToUnixMillis()))
    bool Validate(const CommandContext& game) const { return !game.player().roomDecors.HasRoom(roomDecorId); }
    void Execute(CommandContext& game, Player& player) const;
};

struct ApplyRoomDecorVariantCommand {
    static constexpr CommandName name{"Core.Commands.RoomDecor.ApplyRoomDecorVariantCommand"};
    int roomDecorId = 0;
    int stepIdx = 0;
    int variant = 0; // from 1
    int cost = 0;    // coupons; another variant of a finished step is free
    ARGS(roomDecorId, stepIdx, variant, cost)
    bool Validate(const CommandContext& game) const { return game.player().items.GetAmount(ItemId::decorCoupon) >= cost; }
    void Execute(CommandContext& game, Player& player) const;
};

struct FinishRoomDecorCommand {
    static constexpr CommandName name{"Core.Commands.RoomDecor.FinishRoomDecorCommand"};
    int roomDecorId;
    RoomDecorState state;
    ARGS(roomDecorId, state)
    FinishRoomDecorCommand(int roomDecorId, RoomDecorState state); // throws if `state` isn't a final state
    bool Validate(const CommandContext& game) const {
        return game.player().roomDecors.GetByIdOrFail(roomDecorId).state == RoomDecorState::active;
    }
    void Execute(CommandContext& game, Player& player) const;
};
