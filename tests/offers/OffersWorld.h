#pragma once
#include "commands/families/EventLifecycle.h"
#include "foundation/EvtType.h"
#include "offers/OwedPurchases.h"
#include "offers/SegmentRows.h"
#include "offers/StepLadders.h"
#include "tests/shop/ShopWorld.h"

constexpr int feverId = 9, riverId = 10, houseId = 6;

// The events gem fever, gem river and segment offer are running, and the store sells everything. A test can add personal offers.
struct OffersWorld : ShopWorld {
    struct Spending : UserAnalyticsManager {
        UserAnalyticsDto profile;
        const UserAnalyticsDto* GetCachedPlayerInfo() const override { return &profile; }
    } spending;

    OffersWorld() {
        app.commandsOld = &player.commandsOld;
        app.Register<UserAnalyticsManager>(spending);
        for (auto [id, type] : {std::pair(feverId, EvtType::gemFever), {riverId, EvtType::gemRiver}, {houseId, EvtType::segmentOffer}})
            Begin(id, type);
        Restart();
    }
    void Begin(int id, EvtType type) {
        const DateTime now = ServerTime::GetUtcNow();
        if (!player.events) player.events.emplace();
        BundleEventMeta& meta = player.events->emplace_back(
            BundleEventMeta{.id = id, .tpe = type, .name = EnumName(type), .start = now, .end = now + TimeSpan::FromDays(3)});
        if (type == EvtType::segmentOffer) {
            meta.durationMinutes = 24 * 60;
            meta.segmentOffer =
                SegmentOffer{{{.payer = SegmentOfferPayer::zero,
                               .products = {{nullptr, {}, {ItemReward(ItemId::hand, 1)}},
                                            {&InAppProducts::zqSo1, 50, {ItemReward::Coins(1100)}},
                                            {&InAppProducts::zqSo2, 50, {ItemReward::Coins(2200), ItemReward(ItemId::bomb, 1)}}},
                               .soldOutRewards = {ItemReward(ItemId::rainbow, 9)}}}};
        }
        player.commandsOld.Execute(ActivateBundleEventCommand{meta});
    }
    static DuvadeOfferDto Personal(const std::string& id = "basket") {
        DuvadeOfferDto offer{.offerId = id, .offerName = {{"en", "A basket"}}, .marker = "endGame"};
        for (auto [product, coins] : {std::pair(&InAppProducts::zqIo1, 3300), {&InAppProducts::zqIo4, 4400}})
            offer.bundles.push_back({.bundleId = std::to_string(coins),
                                     .productId = product->productId,
                                     .items = {{"coin", JsonValue(coins)}, {"pick", JsonValue(2)}}});
        return offer;
    }
    // Restarts the game: only what was saved in files is left.
    void Restart() {
        if (owed) player.Load(DeserializePlayer(player.platform, PlayerSave::ReadText((player.folder.path / "PlayerProgress").string())));
        owed.reset();
        clicks.emplace(player.folder.Text());
        personal.emplace(player.folder.Text());
        owed.emplace(app, *clicks, *personal);
    }
    // The store delivers what was paid for.
    void Deliver(const std::string& productId, const std::string& transaction, const std::string& cause = "") {
        player.commands.ExecuteOrFail(InAppPurchaseCommand{{.inAppProductId = productId, .cause = cause, .receiptId = transaction}});
    }
    const EventState& State(int id) const { return player.player().bundleEvents.Get(id); }

    std::optional<OfferClicks> clicks;
    std::optional<DuvadeOfferStorage> personal;
    std::optional<OwedPurchases> owed;
};
