#pragma once
#include "commands/core/PlayerChanges.h"

// Runs commands: checks whether a command may run, notes its changes in the journal, logs it and saves.
class CommandsModule {
public:
    CommandsModule(CommandContext& game, PlayerChanges& changes) : game(game), changes(changes) {}

    template<IsCommand C> bool Validate(const C& command) const {
        if constexpr (requires { command.Validate(game); }) return command.Validate(game);
        else return true;
    }

    // Returns false if the command may not run; nothing has changed then. Exceptions from Execute reach the caller.
    template<class C> requires IsCommand<std::remove_cvref_t<C>> bool CheckAndExecute(C&& command) {
        if (!Validate(command)) return false;
        Run(CommandRun(command), Describe(command));
        return true;
    }

    // Throws if the command may not run. Use it if that can only happen through a mistake in our code.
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
