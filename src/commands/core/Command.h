#pragma once
#include "commands/core/CommandContext.h"

// Every change to the player is made by a command: a small record of its arguments that defines whether it may run, what it does
// and what the journal notes about it.
//
//     struct SetActiveTownCommand {
//         static constexpr CommandName name{"Core.Commands.Town.SetActiveTownCommand"};
//         int townId = 0;
//         ARGS(townId)
//         bool Validate(const CommandContext& game) const;                // can be omitted if the command may always run
//         void Execute(CommandContext& game, Player& player) const;
//     };
//     commands.ExecuteOrFail(SetActiveTownCommand{2});
//
// Only Execute can change the player, apart from PlayerProxy::AssignCohort. docs/command.md explains step by step how to add a
// command.

// The command's name in logs, in the journal and on the game server.
struct CommandName {
    std::string_view full;
    constexpr std::string_view Short() const { return full.substr(full.rfind('.') + 1); }
};

// Marks the commands of the older kind; see CommandsOldModule.h.
struct OldCommandName : CommandName {};

using CommandArgs = std::vector<std::pair<std::string, std::string>>;

template<class C> concept AnyKindOfCommand = requires(C command, CommandContext& game, Player& player) {
    { C::name } -> std::convertible_to<const CommandName&>;
    { command.Args() } -> std::same_as<CommandArgs>;
    command.Execute(game, player);
};
template<class C> concept IsOldCommand = AnyKindOfCommand<C> && std::same_as<decltype(C::name), const OldCommandName>;
template<class C> concept IsCommand = AnyKindOfCommand<C> && !IsOldCommand<C>;

// The arguments that the journal notes: ARGS(townId, ("value", text)), or ARGS() for none.
#define ARGS(...)                                                             \
    CommandArgs Args() const { return {FOR_EACH(ARG_TEXT, ~, __VA_ARGS__)}; }
#define ARG_TEXT(unused, item) IF_PAIR(item, ARG_NAMED, ARG_PLAIN)(item)
#define ARG_PLAIN(member) {#member, ArgText(member)},
#define ARG_NAMED(pair) ARG_NAMED_ pair
#define ARG_NAMED_(name, value) {name, ArgText(value)},

inline std::string ArgText(std::string text) { return text; }
inline std::string ArgText(bool value) { return value ? "True" : "False"; }
inline std::string ArgText(DateTime time) { return time.ToString(); }
template<std::integral T> std::string ArgText(T number) { return std::to_string(number); }
template<NamedEnum E> std::string ArgText(E value) { return EnumName(value); }
template<class T> std::string ArgText(const std::optional<T>& value) { return value ? ArgText(*value) : ""; }
std::string ArgText(const std::vector<Reward>& rewards, std::string_view separator = ", ");

// A string that can be a template argument. Commands that hardly differ except for their names are made from one template, which
// receives the name as an argument.
template<size_t N> struct FixedName {
    char text[N];
    constexpr FixedName(const char (&from)[N]) { std::ranges::copy(from, text); }
    constexpr operator std::string_view() const { return {text, N - 1}; }
};

// A command in the form that the runners and the journal use.
struct CommandRun {
    CommandName name;
    std::function<CommandArgs()> args;
    std::function<void(CommandContext&, Player&)> execute;
    bool needsSnapshot = false; // the journal entry includes the whole state, as a proof of purchases

    template<class C>
    explicit CommandRun(C& command)
        : name(command.name),
          args([&command] { return command.Args(); }),
          execute([&command](CommandContext& game, Player& player) { command.Execute(game, player); }),
          needsSnapshot(requires { C::needsSnapshot; }) {}
};
