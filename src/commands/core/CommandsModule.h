#pragma once
#include "commands/core/PlayerChanges.h"

// Runs commands: asks whether one may run, notes in the journal what it changed, logs and saves.
class CommandsModule {
public:
    CommandsModule(CommandContext& game, PlayerChanges& changes) : game(game), changes(changes) {}

    template<IsCommand C> bool Validate(const C& command) const {
        if constexpr (requires { command.Validate(game); }) return command.Validate(game);
        else return true;
    }

    // False: the command refused, and nothing has happened. What Execute throws comes through.
    template<class C> requires IsCommand<std::remove_cvref_t<C>> bool CheckAndExecute(C&& command) {
        if (!Validate(command)) return false;
        Run(CommandRun(command), Describe(command));
        return true;
    }

    // For commands whose refusal would be a mistake of the caller.
    template<class C> requires IsCommand<std::remove_cvref_t<C>> void ExecuteOrFail(C&& command) {
        if (!CheckAndExecute(command)) throw InvalidOperationError(fmt::format("Command {} validation failed", Describe(command)));
    }

private:
    template<class C> static std::string Describe(const C& command) {
        if constexpr (requires { command.ToString(); }) return command.ToString();
        else return std::string(command.name.full);
    }
    void Run(const CommandRun& command, const std::string& description);

    CommandContext& game;
    PlayerChanges& changes;
};
