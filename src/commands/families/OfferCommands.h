#pragma once
#include "commands/families/Bonuses.h"
#include "foundation/CollectionUtils.h"

// Commands for offers that are live events. The offers' screens run them when the player has received a product. The rewards of the
// two chains of offers are granted by ApplyGemFeverRewardCommand and ApplyGemRiverRewardCommand.

struct SegmentOfferBoughtProductCommand {
    static constexpr CommandName name{"Core.Commands.Events.SegmentOfferBoughtProductCommand"};
    int eventId = 0;
    int productIdx = 0;
    ARGS(eventId, productIdx)
    void Execute(CommandContext&, Player& player) const {
        std::vector<int>& bought = player.bundleEvents.Get(eventId).segmentOffer.boughtProducts;
        if (Contains(bought, productIdx)) throw InvalidOperationError(fmt::format("Already bought product idx: {}", productIdx));
        bought.push_back(productIdx);
    }
};

struct FinishSegmentOfferCommand {
    static constexpr CommandName name{"Core.Commands.Events.FinishSegmentOfferCommand"};
    int eventId = 0;
    ARGS(eventId)
    void Execute(CommandContext&, Player& player) const {
        EventState& state = player.bundleEvents.Get(eventId);
        if (state.finished) throw InvalidOperationError(fmt::format("Already finished segmentOffer id: {}", eventId));
        state.finished = true;
    }
};

// Records that the player has received the current step of a chain of offers.
template<FixedName fullName, OfferStepEventState EventState::* chain> struct IncrementOfferLevelCommand {
    static constexpr CommandName name{fullName};
    int eventId = 0;
    ARGS(eventId)
    bool Validate(const CommandContext& game) const { return game.player().bundleEvents.Contains(eventId); }
    void Execute(CommandContext&, Player& player) const { ++(player.bundleEvents.Get(eventId).*chain).currentLevel; }
};
using IncrementGemFeverLevelCommand =
    IncrementOfferLevelCommand<"Core.Commands.Events.IncrementGemFeverLevelCommand", &EventState::gemFever>;
using IncrementGemRiverLevelCommand =
    IncrementOfferLevelCommand<"Core.Commands.Events.IncrementGemRiverLevelCommand", &EventState::gemRiver>;

// Adds coins to the piggy bank after a won level. The player gets them only by paying for the piggy bank.
struct TransferPiggyCoinsCommand {
    static constexpr CommandName name{"Core.Commands.Commands.TransferPiggyCoinsCommand"};
    static constexpr int maxCoins = 5000;
    int amount = 0;
    ARGS(amount)
    void Execute(CommandContext&, Player& player) const { player.piggyBank.coins = std::min(maxCoins, player.piggyBank.coins + amount); }
};
