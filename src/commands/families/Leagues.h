#pragma once
#include "commands/core/Command.h"

// Commands for tournaments, and for the player's league, which is stored for the next tournament of the same kind.

struct UpdateTOScoreCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.UpdateTOScoreCommand"};
    int TOId = 0;  // the event's id
    int Score = 0; // earned in the won level
    ARGS(("toId", TOId), ("score", Score))
    void Execute(CommandContext&, Player& player) const { player.tournaments.GetOrAddActive(TOId).score += Score; }
};

namespace Leagues {
// Returns the player's league in a tournament; none if the tournament has no leagues. If the tournament lacks league `leagueNum`,
// the player plays in its highest league, and moves neither up nor down.
std::optional<League> Find(const Tournament& tournament, int leagueNum);
}

// These commands store what the leaderboard has shown last. They do nothing for a tournament in which the player has no score.
struct UpdatePlayerPositionCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.UpdatePlayerPositionCommand"};
    int position = 0;
    int id = 0;
    ARGS(position, id)
    void Execute(CommandContext& game, Player& player) const;
};
struct UpdateOldGroupScoreCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.UpdateOldGroupScoreCommand"};
    int score = 0;
    int eventId = 0;
    ARGS(score, eventId)
    void Execute(CommandContext& game, Player& player) const;
};
struct UpdateOldPersonalScoreCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.UpdateOldPersonalScoreCommand"};
    int score = 0;
    int id = 0;
    ARGS(score, id)
    void Execute(CommandContext& game, Player& player) const;
};

// Grants the rewards of a goal; each goal only once.
struct TransferTournamentGoalRewardsCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.TransferTournamentGoalRewardsCommand"};
    std::vector<Reward> rewards;
    const EventState& eventState;
    int goal = 0; // the score that was reached
    ARGS(("rewards", ArgText(rewards, ",")), goal)
    void Execute(CommandContext& game, Player& player) const;
};

struct InitPersistentTournamentCommand {
    static constexpr CommandName name{"Core.Commands.Events.InitPersistentTournamentCommand"};
    int tntKind = 0;
    ARGS(tntKind)
    void Execute(CommandContext&, Player& player) const { player.tournaments.GetOrAddPersistent(tntKind); }
};

// The place decides whether the player moves up or down a league.
struct FinishTournamentCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.FinishTournamentCommand"};
    int place = 0; // from 1
    const BundleEventMeta& eventMeta;
    ARGS(place)
    void Execute(CommandContext& game, Player& player) const;
};

struct InitLeagueNumCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.InitLeagueNumCommand"};
    const BundleEventMeta& eventMeta;
    ARGS(("event", eventMeta.id))
    void Execute(CommandContext&, Player& player) const {
        player.tournaments.GetOrAddPersistent(eventMeta.tournament.value().kind).leagueNum = 1;
    }
};

struct TransferPrizesCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.TransferPrizesCommand"};
    static constexpr bool staysOnDevice = true;
    std::vector<Prize> prizes;
    StatRewardType rewardType{};
    std::optional<int> rewardTier;
    ARGS()
    void Execute(CommandContext& game, Player& player) const;
};
