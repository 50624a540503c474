#pragma once
#include "commands/core/CommandsModule.h"

// Points in the towns' story at which a developer, a test or a screenshot can start:
//
//     JumpPoints::Run(game, commands, changes, "bakery");             // the next building to restore
//
// A jump replaces the player's levels, buildings, materials and lessons by those of a player who has come that far. It is stored
// in one save, and the new state is consistent: the next start has nothing to repair.
struct JumpPoint {
    // Where the player is after the jump: before the first or the last restoration step of the next building, at the first visit
    // to town 2, or back from town 2.
    enum Kind { firstStep, lastStep, secondTown, backFromThere };

    std::string_view name;
    std::string_view title; // shown in the developer console
    int lastAvailable = 0;  // the id of the last restored building
    int region = 0;         // the last open region of the town in which the jump ends
    Kind kind = firstStep;
    int levels = 30;          // how many levels are won
    bool hasMaterials = true; // sets each material to 99; false: leaves them as they are

    bool IsBeginning() const { return lastAvailable == 0; } // such a jump shows all lessons again, in the current town
};

namespace JumpPoints {

std::span<const JumpPoint> All();             // in the order of the story
const JumpPoint& Find(std::string_view name); // if the name is unknown, throws an error that lists all names
void Run(CommandContext& game, CommandsModule& commands, PlayerChanges& changes, std::string_view name);

}
