#pragma once
#include "commands/core/RequirementChecks.h"
#include "match3/board/GameStatistics.h"

// What playing a campaign level changes.

// The level that a start record means, as the player remembers it.
ZqLevelLink GetLevelLink(const StartLevel& start);

// A level begins: a life and the chosen boosters are spent.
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

// A level has ended, however: won, lost or left.
struct FinishMatch3ZqCommand {
    static constexpr CommandName name{"Core.Commands.Match3.FinishMatch3ZqCommand"};
    const GameStatistics& stats;
    bool restoreLifeOnWin = false;                     // the level had cost one
    bool incrementAttempts = false;
    ARGS()
    void Execute(CommandContext& game, Player& player) const;
};

// The player left before the first move, or the board left none to make: the life comes back.
struct FinishMatch3NoMovesRestoreLifeCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.FinishMatch3NoMovesRestoreLifeCommand"};
    ARGS()
    void Execute(CommandContext&, Player& player) const {
        player.lives.ContextNow(player.ActiveTownId(), player.woodenLives.active).AddLives(1);
    }
};

// Pays for more moves. The board adds them, and the boosters that come along.
struct BuyExtraTurnsCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.BuyExtraTurnsCommand"};
    int continuedTimes = 0;                            // paid before in this game
    const RebuyMovesMeta& rebuyMoves;
    std::string cause;                                 // the screen that sells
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

// Changes nothing, since boosters open with the campaign's progress; the game server reads it in the journal's log.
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
    std::string lvl;                                   // the tutorial's name
    ARGS(lvl)
    void Execute(CommandContext& game, Player& player) const;
};
