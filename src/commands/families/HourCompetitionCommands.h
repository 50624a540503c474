#pragma once
#include "commands/core/Command.h"

// A competition of one hour against four other players. The player starts it with StartBundleEventCommand.

struct HCSetGroupCommand {
    static constexpr CommandName name{"Core.Commands.Commands.HourCompetition.HCSetGroupCommand"};
    int bundleId = 0;
    std::string groupId; // set only once
    ARGS(bundleId, groupId)
    bool Validate(const CommandContext& game) const;
    void Execute(CommandContext&, Player& player) const { player.bundleEvents.Get(bundleId).hourCompetition.groupId = groupId; }
};

struct HCAddScoreCommand {
    static constexpr CommandName name{"Core.Commands.Commands.HourCompetition.HCAddScoreCommand"};
    int id = 0;
    int score = 0;
    DateTime now;
    ARGS(id, score)
    bool Validate(const CommandContext& game) const;
    void Execute(CommandContext& game, Player& player) const;
};

// Records that the hour is over. By then it is known whether the player is first.
struct HCActivePhaseEndedCommand {
    static constexpr CommandName name{"Core.Commands.Commands.HourCompetition.HCActivePhaseEndedCommand"};
    int id = 0;
    bool isWin = false;
    int score = 0;
    DateTime now;
    ARGS(id, isWin, score)
    bool Validate(const CommandContext& game) const;
    void Execute(CommandContext& game, Player& player) const;
};

struct HCFinishCommand {
    static constexpr CommandName name{"Core.Commands.Commands.HourCompetition.HCFinishCommand"};
    int id = 0;
    ARGS(id)
    void Execute(CommandContext&, Player& player) const { player.bundleEvents.Get(id).finished = true; }
};
