#pragma once
#include "commands/core/CommandsModule.h"

// Points in the towns' story at which a developer, a test or a screenshot can start:
//
//     JumpPoints::Run(game, commands, changes, "bakery");             // the next building to restore
//
// A jump replaces the player's levels, buildings, materials and lessons by those of a player who has come that far. It is stored
// in one save, and the new state is consistent: the next start has nothing to repair.
struct JumpPoint {
    enum Kind { firstStep, lastStep, secondTown, backFromThere };      // a restoration step of the next building, or a visit to town 2

    std::string_view name;
    std::string_view title;                            // in the developer console
    int lastAvailable = 0;                             // buildings 0 to this one are restored
    int region = 0;                                    // the last open region of the town that is then active
    Kind kind = firstStep;
    int levels = 30;                                   // how many levels are won
    bool hasMaterials = true;                          // 99 of each

    bool IsBeginning() const { return lastAvailable == 0; }            // all lessons are shown again; the town stays the same
};

namespace JumpPoints {

std::span<const JumpPoint> All();                      // in the order of the story
const JumpPoint& Find(std::string_view name);          // throws an error that lists all names
void Run(CommandContext& game, CommandsModule& commands, PlayerChanges& changes, std::string_view name);

}
