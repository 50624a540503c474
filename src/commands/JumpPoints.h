#pragma once
#include "commands/core/CommandsModule.h"

// Places in the towns' story at which a developer, a test or a picture can begin:
//
//     JumpPoints::Run(game, commands, changes, "bakery");             // the next building to restore
//
// A jump replaces the player's levels, buildings, materials and lessons by those of somebody who has come that far. It is one
// save, and whole: the next start finds nothing to repair.
struct JumpPoint {
    enum Kind { firstStep, lastStep, secondTown, backFromThere };      // of the next building's restoration; or a visit

    std::string_view name;
    std::string_view title;                            // in the developers' console
    int lastAvailable = 0;                             // restored are the buildings from 0 to this one
    int region = 0;                                    // the last open one of the town that is active then
    Kind kind = firstStep;
    int levels = 30;                                   // won
    bool hasMaterials = true;                          // 99 of each

    bool IsBeginning() const { return lastAvailable == 0; }            // all lessons come again; no other town is entered
};

namespace JumpPoints {

std::span<const JumpPoint> All();                      // in the order of the story
const JumpPoint& Find(std::string_view name);          // fails with the names that there are
void Run(CommandContext& game, CommandsModule& commands, PlayerChanges& changes, std::string_view name);

}
