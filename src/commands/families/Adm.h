#pragma once
#include "commands/core/Command.h"

// What developers change in the player's state. They alone can reach it.

// Levels 1 to `progress`, each won at the first attempt, in place of whatever was there.
struct AdmSetCampaignProgressCommand {
    static constexpr CommandName name{"Core.Commands.Adm.AdmSetCampaignProgressCommand"};
    int progress = 0;
    ARGS(progress)
    void Execute(CommandContext&, Player& player) const {
        std::vector<PlayerZqLevel> levels;
        for (int number = 1; number <= progress; ++number) {
            PlayerZqLevel level;
            level.levelNum = number, level.complete = true, level.attempts = 1;
            levels.push_back(level);
        }
        player.levels.AdmSetAll(std::move(levels));
    }
};
