#pragma once
#include "commands/core/CommandsModule.h"
#include "commands/core/CommandsOldModule.h"
#include "engine/SplitMix.h"

// The commands of a simulated day, and the shop and live events that exist in it.

struct DayEvents : LiveEvents { // one event of each kind, always running
    DayEvents();
};

class DayShop : public Catalogue {
public:
    const InAppProduct* GetProduct(const std::string& productId) const override;
    const std::vector<Reward>* GetBankPack(const std::string& productId) const override;
    bool IsPiggyBank(const std::string& productId) const override { return productId == "piggy"; }
};

class DayPlays {
public:
    DayPlays(CommandContext& game, CommandsModule& commands, CommandsOldModule& commandsOld, SplitMix& random)
        : game(game),
          commands(commands),
          commandsOld(commandsOld),
          random(random) {}

    // Runs a random command that is possible now. Returns its name.
    std::string_view PlayAny();

    int Pick(int first, int last) { return random.NextInt(first, last + 1); }
    bool Toss() { return Pick(0, 1) == 1; }
    std::vector<Reward> Gift();
    const BundleEventMeta& Event(EvtType type) const { return *game.events.GetBundleEventMeta(static_cast<int>(type)); }
    const Player& player() const { return game.player(); }
    DateTime Now() const { return game.clock.UtcNow(); }

    // Returns the command's name, or an empty one if it refuses to run.
    template<class C> std::string_view Run(C command) {
        bool ran = false;
        if constexpr (IsOldCommand<C>) ran = commandsOld.TryExecute(command);
        else ran = commands.CheckAndExecute(command);
        return ran ? command.name.Short() : std::string_view();
    }

private:
    CommandContext& game;
    CommandsModule& commands;
    CommandsOldModule& commandsOld;
    SplitMix& random;
};
