#include "commands/families/Purchases.h"
#include "engine/GlobalRandom.h"

int InAppPurchaseCommand::GeneratePurchaseId() {
    auto random = static_cast<uint32_t>(GlobalRandom().NextInt(INT32_MIN, INT32_MAX));
    return static_cast<int>((random ^ static_cast<uint32_t>(Device::LocalTicks())) & 0x7fffffff);
}

static InAppDelayedDto Park(const SimpleProduct& sp, int purchaseId) {
    return {purchaseId, sp.inAppProductId, sp.orderId, sp.receiptId, sp.cause, sp.isoCurrencyCode, sp.localizedPrice, sp.priceRaw};
}

void InAppPurchaseCommand::Execute(CommandContext& game, Player& player) const {
    const std::string& productId = sp.inAppProductId;
    int purchaseId = GeneratePurchaseId();
    const InAppProduct* product = game.catalogue.GetProduct(productId);
    if (!product) throw InvalidOperationError("No InAppProduct with id: " + productId);

    const std::vector<Reward>* pack = product->bank ? game.catalogue.GetBankPack(productId) : nullptr;
    if (product->bank && !pack) throw InvalidOperationError("InAppProduct bank reward template not found: " + productId);
    if (!product->delayed && !pack && !game.catalogue.IsPiggyBank(productId))
        throw InvalidOperationError("Cannot properly handle iap " + productId);
    if (!player.inAppProducts.NoteCredited(sp.receiptId.value_or(""))) return; // a store may deliver a purchase several times

    InAppPurchaseReport report{.product = sp, .levelNum = player.CampaignProgress()};
    BuyInAppEvent bought;
    if (product->delayed) {
        bought.delayedDto = player.inAppProducts.delayed.emplace_back(Park(sp, purchaseId));
        if (game.catalogue.IsPersonalOffer(productId)) report.offer = game.catalogue.OnPaySuccess(sp, purchaseId, *product);
    } else if (pack) {
        bought.rewards = *pack;
    } else {
        // If the payment arrives late, the piggy bank may have been bought and emptied since. Then the player gets the
        // promised coins, and those collected since stay in the bank.
        const int promised = game.catalogue.PiggyCoinsAtClick(sp);
        int& inPig = player.piggyBank.coins;
        bought.rewards = {ItemReward::Coins(inPig < promised ? promised : std::exchange(inPig, 0))};
    }

    if (bought.rewards) {
        RewardHelper::ApplyRewards(player, game.reports, *bought.rewards, StatRewardType::inAppPurchase);
        report.items = &*bought.rewards;
        game.reports.OnInAppPurchaseItems(report);
    }
    if (product->delayed) game.reports.OnInAppPurchasePayment(report);
    else game.reports.OnInAppPurchase(report);
    // A purchase with a store's receipt is only confirmed after the receipt has been checked.
    if (sp.productReceipt.value_or("").empty()) game.reports.OnInAppPurchaseConfirmed(sp);
    bought.inAppProductId = productId;
    bought.product = sp;
    game.playerListener.OnEvent(bought);
    if (player.tracking.firstPurchaseProgress == 0) player.tracking.firstPurchaseProgress = player.CampaignProgress();
}

void MarkInAppProcessedCommand::Execute(CommandContext&, Player& player) const {
    auto& delayed = player.inAppProducts.delayed;
    auto parked = std::ranges::find_if(
        delayed, [&](const InAppDelayedDto& one) { return one.productId == productId && one.purchaseId == purchaseId; });
    if (parked == delayed.end()) throw InvalidOperationError("Unprocessed iap not found: " + productId);
    delayed.erase(parked);
}

bool BuyShopOfferCommand::Validate(const CommandContext& game) const {
    const ShopOfferMeta* offer = game.tables.shopOffers.GetMetaById(offerId);
    return offer && game.player().items.GetItemCount(offer->price.ItemId) >= offer->price.Count;
}

void BuyShopOfferCommand::Execute(CommandContext& game, Player& player) const {
    const ShopOfferMeta& offer = *game.tables.shopOffers.GetMetaById(offerId);
    std::vector<OldReward> rewards = {{RewardType::Item, offer.price.ItemId, -offer.price.Count}};
    Reports::Items bought;
    for (const OldReward& reward : offer.rewards) {
        bought[reward.Id] += reward.Count;
        rewards.push_back(reward);
    }
    RewardHelper::ApplyRewardsOld(player, game.reports, rewards, std::nullopt);
    game.reports.OnVirtualCurrencyPurchase(offerId, bought, {{offer.price.ItemId, offer.price.Count}}, cause);
}
