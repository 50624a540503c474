#pragma once
#include "commands/core/CommandsModule.h"
#include "commands/sync/SyncRecords.h"

// The game server changes the player, too: it delivers purchases, gives items and assigns the player to a tournament's group. Each
// of its records becomes a command. If one of the last ten is received again, it doesn't run again.

struct GroupSetEvent : UIEvent {};

struct ServerRewardsCommand {
    static constexpr CommandName name{"Core.Commands.Commands.ServerRewardsCommand"};
    std::vector<Reward> rewards;
    ARGS(("rewards", ArgText(rewards, ",")))
    void Execute(CommandContext& game, Player& player) const {
        RewardHelper::ApplyRewards(player, game.reports, rewards, StatRewardType::serverReward);
    }
};

struct ServerAssignTntGroupCommand {
    static constexpr CommandName name{"Core.Commands.Commands.ServerAssignTntGroupCommand"};
    int tntId = 0;
    int groupId = 0;
    ARGS(tntId, groupId)
    void Execute(CommandContext& game, Player& player) const {
        player.tournaments.GetOrAddActive(tntId).groupId = groupId;
        game.playerListener.OnEvent(GroupSetEvent());
    }
};

// Stores the id of a server's command that has run, so that it isn't run again.
struct ServerCommandExecuted {
    static constexpr CommandName name{"Core.Commands.Commands.ServerCommandExecuted"};
    std::string commandId;
    ARGS(commandId)
    void Execute(CommandContext&, Player& player) const { player.serverCommands.Add(commandId); }
};

namespace ServerCommands {

// Runs the command of one record from the server and stores the command's id in the same save. A record that can't be read or run
// is logged and skipped.
void ParseAndExecute(const CommandContext& game, CommandsModule& commands, PlayerChanges& changes, const JsonValue& record);

}
