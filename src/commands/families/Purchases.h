#pragma once
#include "commands/core/Command.h"

// Purchases with real money and with coins.

// One delivered purchase of the platform's store or of a web shop.
struct SimpleProduct {
    std::string inAppProductId;
    std::optional<std::string> cause; // where in the game the purchase was started
    std::optional<std::string> isoCurrencyCode;
    std::optional<Decimal> localizedPrice; // in the currency of isoCurrencyCode
    std::optional<std::string> priceRaw;   // the price as a text, formatted by the store
    std::optional<std::string> productReceipt;
    std::optional<std::string> orderId;
    std::optional<std::string> receiptId;
    std::optional<JsonValue> fbPayResult; // the result of a payment through a social network
};

struct BuyInAppEvent : UIEvent {
    std::string inAppProductId;
    std::optional<std::vector<Reward>> rewards; // the rewards that are credited immediately
    SimpleProduct product;
    std::optional<InAppDelayedDto> delayedDto; // a purchase that an offer's screen credits later
};

// Credits a purchase, or keeps it for the offer that sold it. The store has already been paid, so this is never refused. If the same
// purchase is delivered again, nothing changes.
struct InAppPurchaseCommand {
    static constexpr CommandName name{"Core.Commands.Commands.InAppPurchaseCommand"};
    static constexpr bool needsSnapshot = true;
    SimpleProduct sp;
    ARGS(("sp", std::string("Core.AppModule.Purchasing.SimpleProduct")))
    void Execute(CommandContext& game, Player& player) const;
    static int GeneratePurchaseId(); // random, not negative; distinguishes purchases of the same product
};

// Removes a purchase from the list of purchases that an offer still has to credit. Run it before the commands that credit the
// goods, and in the same save (PlayerChanges::InOneSave): it throws if the purchase isn't in the list any more, so that nothing
// is credited twice.
struct MarkInAppProcessedCommand {
    static constexpr CommandName name{"Core.Commands.Commands.MarkInAppProcessedCommand"};
    std::string productId;
    int purchaseId = 0;
    ARGS(productId)
    void Execute(CommandContext& game, Player& player) const;
};

// Buys lives, boosters or tricks for coins.
struct BuyShopOfferCommand {
    static constexpr CommandName name{"Core.Commands.Commands.BuyShopOfferCommand"};
    std::string offerId;
    std::string cause;
    ARGS(offerId, cause)
    bool Validate(const CommandContext& game) const;
    void Execute(CommandContext& game, Player& player) const;
    std::string ToString() const { return fmt::format("{}, OfferId: {}", name.Short(), offerId); }
};
