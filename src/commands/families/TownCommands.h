#pragma once
#include "commands/core/Command.h"

// The towns, their buildings and the rooms that are decorated for a while.

// Gives a building its next level of the campaign: one that no other building offers.
struct AssignLevelToBuildingCommand {
    static constexpr CommandName name{"Core.Commands.Town.AssignLevelToBuildingCommand"};
    int buildingId = 0;
    ARGS(buildingId)
    bool Validate(const CommandContext& game) const;
    void Execute(CommandContext& game, Player& player) const;
};

// Pays one restoration step of the house that is to be restored next.
struct RestoreBuildingCommand {
    static constexpr CommandName name{"Core.Commands.Town.RestoreBuildingCommand"};
    int buildingId = 0;
    bool isBuildingAvailableNow = false;               // known after the run: it was the last step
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

// Once all is restored, levels come from a building picked at random, until one is won.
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

// Has the popup that presents a new booster been seen?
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
    int variant = 0;                                   // from 1
    int cost = 0;                                      // coupons; another variant of a finished step is free
    ARGS(roomDecorId, stepIdx, variant, cost)
    bool Validate(const CommandContext& game) const { return game.player().items.GetAmount(ItemId::decorCoupon) >= cost; }
    void Execute(CommandContext& game, Player& player) const;
};

struct FinishRoomDecorCommand {
    static constexpr CommandName name{"Core.Commands.RoomDecor.FinishRoomDecorCommand"};
    int roomDecorId;
    RoomDecorState state;
    ARGS(roomDecorId, state)
    FinishRoomDecorCommand(int roomDecorId, RoomDecorState state);     // fails for a state that is no end
    bool Validate(const CommandContext& game) const {
        return game.player().roomDecors.GetByIdOrFail(roomDecorId).state == RoomDecorState::active;
    }
    void Execute(CommandContext& game, Player& player) const;
};
