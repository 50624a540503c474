#pragma once
#include "commands/core/RequirementChecks.h"
#include "match3/board/GameStatistics.h"

// Commands for playing a campaign level.

// Returns which level is started, in the form in which the player's state stores it.
ZqLevelLink GetLevelLink(const StartLevel& start);

// Starts a level: spends the chosen boosters, and a life if the level costs one.
struct StartMatch3Command {
    static constexpr OldCommandName name{"Core.Commands.Commands.StartMatch3Command"};
    ZqLevelLink levelLink;
    std::vector<BoosterId> selectedBoosters;
    bool removeLife = false;
    ARGS(removeLife)
    RequirementList GetPreconditionFuncs(const CommandContext& game) const;
    void Execute(CommandContext& game, Player& player) const;

    static bool IsCanStartLevel(const CommandContext& game, const std::vector<BoosterId>& selectedBoosters, bool removeLife);
};

// Stores the end of a level, whether it was won, lost or left.
struct FinishMatch3ZqCommand {
    static constexpr CommandName name{"Core.Commands.Match3.FinishMatch3ZqCommand"};
    const GameStatistics& stats;
    bool restoreLifeOnWin = false; // true if the level took a life at its start
    bool incrementAttempts = false;
    ARGS()
    void Execute(CommandContext& game, Player& player) const;
};

// Gives the life back, because the player left before the first move or the board had no possible move.
struct FinishMatch3NoMovesRestoreLifeCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.FinishMatch3NoMovesRestoreLifeCommand"};
    ARGS()
    void Execute(CommandContext&, Player& player) const {
        player.lives.ContextNow(player.ActiveTownId(), player.woodenLives.active).AddLives(1);
    }
};

// Pays for extra moves and grants the rewards that come with them, except boosters. The board adds the moves and the boosters.
struct BuyExtraTurnsCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.BuyExtraTurnsCommand"};
    int continuedTimes = 0; // how often moves have already been bought in this level
    const RebuyMovesMeta& rebuyMoves;
    std::string cause; // the screen that sells the moves
    ARGS(continuedTimes,
         ("moves", fmt::format("[coins {}] [moves {}] [attempt {}]", rebuyMoves.coins, rebuyMoves.moves, rebuyMoves.attempt)), cause)
    RequirementList GetPreconditionFuncs(const CommandContext& game) const;
    void Execute(CommandContext& game, Player& player) const;
    std::string Serialize() const { return fmt::format("CommandName: {}, ContinuedTimes: {}", name.full, continuedTimes); }
};

struct UseTrickCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.UseTrickCommand"};
    TrickId trickId{};
    ARGS(trickId)
    RequirementList GetPreconditionFuncs(const CommandContext& game) const;
    void Execute(CommandContext& game, Player& player) const;
    std::string Serialize() const { return fmt::format("CommandName: {}, ConsumableTemplateId: {}", name.full, EnumName(trickId)); }
};

// Changes nothing, because the campaign's progress unlocks boosters. It only adds a line to the log.
struct UnlockBoosterCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.UnlockBoosterCommand"};
    BoosterId boosterId{};
    int winLevelNumber = 0;
    ARGS(boosterId, winLevelNumber)
    RequirementList GetPreconditionFuncs(const CommandContext& game) const;
    void Execute(CommandContext&, Player&) const {}
};

struct MarkLevelTutorAsPassedCommand {
    static constexpr CommandName name{"Core.Commands.Match3.MarkLevelTutorAsPassedCommand"};
    std::string lvl; // the tutorial's name
    ARGS(lvl)
    void Execute(CommandContext& game, Player& player) const;
};
