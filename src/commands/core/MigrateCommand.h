#pragma once
#include "commands/core/Command.h"

// Brings a player whose state was written by an older client up to this one. Runs at most once a start.
struct MigrateCommand {
    static constexpr CommandName name{"Core.Commands.MigrateCommand"};
    Version oldVer;
    Version curVer;
    ARGS(("oldVer", oldVer.ToString()), ("curVer", curVer.ToString()))
    void Execute(CommandContext& game, Player& player) const;
};
