#pragma once
#include "commands/core/Command.h"

// The three live events in which the player progresses by winning levels: first try, bracelet and level of the day.

// ---- first try: crowns for levels won at the first attempt

struct IncrementFirstTryScoreCommand {
    static constexpr CommandName name{"Core.Commands.Events.IncrementFirstTryScoreCommand"};
    int eventId = 0;
    int levelNum = 0;
    ARGS(eventId, levelNum)
    bool Validate(const CommandContext& game) const { return game.player().bundleEvents.Contains(eventId); }
    void Execute(CommandContext& game, Player& player) const;
};

// Records that a level was lost, so that winning it later earns no crown.
struct StoreFirstTryAttemptCommand {
    static constexpr CommandName name{"Core.Commands.Events.StoreFirstTryAttemptCommand"};
    int levelNum = 0;
    DateTime now;
    ARGS(levelNum, now)
    bool Validate(const CommandContext& game) const;
    void Execute(CommandContext& game, Player& player) const;
};

struct TransferFirstTryRewardCommand {
    static constexpr CommandName name{"Core.Commands.Events.TransferFirstTryRewardCommand"};
    int id = 0;
    std::vector<Reward> rewards;
    int activeStepIndex = 0; // 0 to 2
    ARGS(id, activeStepIndex, rewards)
    void Execute(CommandContext& game, Player& player) const;
};

// Stores the score up to which a screen has played its animation.
template<FixedName fullName, int FirstTryEventState::* shown> struct UpdateFirstTryShownCommand {
    static constexpr CommandName name{fullName};
    int id = 0;
    int score = 0;
    ARGS(id, score)
    void Execute(CommandContext&, Player& player) const { player.bundleEvents.Get(id).firsttry.*shown = score; }
};
using UpdateFirstTryOldScoreCommand =
    UpdateFirstTryShownCommand<"Core.Commands.Events.UpdateFirstTryOldScoreCommand", &FirstTryEventState::prevScore>;
using UpdateFirstTryOldScoreWinScreenCommand =
    UpdateFirstTryShownCommand<"Core.Commands.Events.UpdateFirstTryOldScoreWinScreenCommand", &FirstTryEventState::prevScoreForWinScreen>;

// ---- bracelet: gems, collected one colour after the other

struct UpdateBraceletScoreCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.UpdateBraceletScoreCommand"};
    int Id = 0;
    int Score = 0; // collected in the won level
    ARGS(("id", Id), ("score", Score))
    void Execute(CommandContext&, Player& player) const { player.bundleEvents.Get(Id).bracelet.score += Score; }
};

struct UpdateBraceletPrevScoreCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.UpdateBraceletPrevScoreCommand"};
    int Id = 0;
    ARGS(("id", Id))
    void Execute(CommandContext&, Player& player) const {
        BraceletEventState& bracelet = player.bundleEvents.Get(Id).bracelet;
        bracelet.prevScore = bracelet.score;
    }
};

struct TransferBraceletRewardCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.TransferBraceletRewardCommand"};
    int eventId = 0;
    std::vector<Reward> rewards; // for the completed gem, including those that the popup has drawn at random
    ARGS(eventId)
    void Execute(CommandContext& game, Player& player) const;
};

// ---- level of the day: one level a day with three attempts; days won in a row raise the reward

// Begins the day that `now` is in, unless it has begun already, or the prize of a won level hasn't been taken yet.
struct LevelOfTheDayUpdateCommand {
    static constexpr CommandName name{"Core.Commands.Events.LevelOfTheDayUpdateCommand"};
    int eventId = 0;
    DateTime now;
    ARGS(eventId, now)
    bool Validate(const CommandContext& game) const;
    void Execute(CommandContext& game, Player& player) const;
};

struct LevelOfTheDayFinishLevelCommand {
    static constexpr CommandName name{"Core.Commands.Events.LevelOfTheDayFinishLevelCommand"};
    static constexpr int maxAttempts = 3;
    int eventId = 0;
    bool success = false;
    ARGS(eventId, success)
    bool Validate(const CommandContext& game) const;
    void Execute(CommandContext& game, Player& player) const;
};

struct LevelOfTheDayTransferRewardCommand {
    static constexpr CommandName name{"Core.Commands.Events.LevelOfTheDayTransferRewardCommand"};
    int eventId = 0;
    std::vector<Reward> rewards;
    ARGS(eventId, rewards)
    bool Validate(const CommandContext& game) const;
    void Execute(CommandContext& game, Player& player) const;
};
