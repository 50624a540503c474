#pragma once
#include "commands/core/Command.h"

// The last visit had a wrong date, as the one after it shows. All stands again as that visit found it, but for what the player
// did then, which counts as done now.
struct UndoWrongDateCommand {
    static constexpr CommandName name{"Core.Commands.Shared.UndoWrongDateCommand"};
    const Player& before;                              // as that visit found the player
    DateTime wrong, now;
    ARGS(wrong, now)
    void Execute(CommandContext&, Player& player) const;
};
