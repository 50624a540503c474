#pragma once
#include "commands/core/Command.h"

// What buying changes, with real money or with coins.

// One delivered purchase of the platform's store or of a web shop.
struct SimpleProduct {
    std::string inAppProductId;
    std::optional<std::string> cause;                  // where in the game it was started
    std::optional<std::string> isoCurrencyCode;
    std::optional<Decimal> localizedPrice;             // in that currency
    std::optional<std::string> priceRaw;               // as the store wrote it
    std::optional<std::string> productReceipt;
    std::optional<std::string> orderId;
    std::optional<std::string> receiptId;
    std::optional<JsonValue> fbPayResult;              // of a payment through a social network
};

struct BuyInAppEvent : UIEvent {
    std::string inAppProductId;
    std::optional<std::vector<Reward>> rewards;        // what was credited at once
    SimpleProduct product;
    std::optional<InAppDelayedDto> delayedDto;         // what an offer's screen pays out later
};

// Credits a purchase, or parks it for the offer that sold it. The store has been paid: this never refuses, and changes nothing
// when the same purchase comes again.
struct InAppPurchaseCommand {
    static constexpr CommandName name{"Core.Commands.Commands.InAppPurchaseCommand"};
    static constexpr bool needsSnapshot = true;
    SimpleProduct sp;
    ARGS(("sp", std::string("Core.AppModule.Purchasing.SimpleProduct")))
    void Execute(CommandContext& game, Player& player) const;
    static int GeneratePurchaseId();                   // not negative; a mere tag
};

// A parked purchase is being handed over. It comes first in its save: what isn't owed any more fails here.
struct MarkInAppProcessedCommand {
    static constexpr CommandName name{"Core.Commands.Commands.MarkInAppProcessedCommand"};
    std::string productId;
    int purchaseId = 0;
    ARGS(productId)
    void Execute(CommandContext& game, Player& player) const;
};

// Lives, boosters and tricks for coins.
struct BuyShopOfferCommand {
    static constexpr CommandName name{"Core.Commands.Commands.BuyShopOfferCommand"};
    std::string offerId;
    std::string cause;
    ARGS(offerId, cause)
    bool Validate(const CommandContext& game) const;
    void Execute(CommandContext& game, Player& player) const;
    std::string ToString() const { return fmt::format("{}, OfferId: {}", name.Short(), offerId); }
};
