#pragma once
#include "commands/core/Command.h"

// Migrates a player whose state was saved by an older client. Runs at most once per start.
struct MigrateCommand {
    static constexpr CommandName name{"Core.Commands.MigrateCommand"};
    Version oldVer;
    Version curVer;
    ARGS(("oldVer", oldVer.ToString()), ("curVer", curVer.ToString()))
    void Execute(CommandContext& game, Player& player) const;
};
