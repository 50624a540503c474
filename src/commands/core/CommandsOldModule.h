#pragma once
#include "commands/core/PlayerChanges.h"
#include "commands/core/RequirementChecks.h"

// Runs the older kind of command. Such a command lists its requirements instead of returning yes or no, so that a screen can show
// what is missing:
//
//     struct UseTrickCommand {
//         static constexpr OldCommandName name{"Core.Commands.Commands.UseTrickCommand"};
//         TrickId trickId{};
//         ARGS(trickId)
//         RequirementList GetPreconditionFuncs(const CommandContext& game) const;      // can be omitted if there are no requirements
//         void Execute(CommandContext& game, Player& player) const;
//     };
//     if (!commandsOld.TryExecute(UseTrickCommand{TrickId::hammer})) return;           // the player has no hammer
//
// A command may also have Serialize(), which returns its line in the log. If it has
// `static constexpr bool staysOnDevice = true`, the save after the command isn't sent to the game server.
class CommandsOldModule {
    template<class C>
    static constexpr bool CanBeRefused = requires(const C& command, const CommandContext& game) { command.GetPreconditionFuncs(game); };

public:
    CommandsOldModule(CommandContext& game, PlayerChanges& changes) : game(game), changes(changes) {}

    // Runs the command if its requirements are met. Otherwise logs what is missing and returns false, which the caller must check.
    template<class C> requires IsOldCommand<std::remove_cvref_t<C>> && CanBeRefused<std::remove_cvref_t<C>>
    [[nodiscard]] bool Execute(C&& command) {
        bool runs = CheckPreconditions(command);
        if (runs) Run(command);
        return runs;
    }
    template<class C> requires IsOldCommand<std::remove_cvref_t<C>> void Execute(C&& command) { Run(command); }
    // Like Execute, but logs nothing if a requirement isn't met.
    template<class C> requires IsOldCommand<std::remove_cvref_t<C>> bool TryExecute(C&& command) {
        bool runs = CheckFast(command);
        if (runs) Run(command);
        return runs;
    }
    template<IsOldCommand C> bool CheckPreconditions(const C& command) const {
        return ::CheckPreconditions(RequirementsOf(command), command.name);
    }

    // For screens: whether the command may run, and if not, why.
    template<IsOldCommand C> bool CheckFast(const C& command) const { return ::CheckFast(RequirementsOf(command)); }
    template<IsOldCommand C> std::vector<RequirementCheckResult> GetResults(const C& command) const {
        return ::GetResults(RequirementsOf(command));
    }

private:
    template<class C> RequirementList RequirementsOf(const C& command) const {
        if constexpr (CanBeRefused<C>) return command.GetPreconditionFuncs(game);
        else return {};
    }
    template<class C> void Run(C& command) {
        std::string text;
        if constexpr (requires { command.Serialize(); }) text = command.Serialize();
        else text = fmt::format("CommandName: {}", command.name.full);
        Run(CommandRun(command), text, !requires { C::staysOnDevice; });
    }
    void Run(const CommandRun& command, const std::string& text, bool syncToServer);

    CommandContext& game;
    PlayerChanges& changes;
};
