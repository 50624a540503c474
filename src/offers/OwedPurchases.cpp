#include "offers/OwedPurchases.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Bonuses.h"
#include "commands/families/OfferCommands.h"
#include "commands/families/Purchases.h"
#include "foundation/CollectionUtils.h"
#include "foundation/EvtType.h"
#include "foundation/Log.h"
#include "offers/SegmentRows.h"
#include "offers/StepLadders.h"
#include "shop/Products.h"
#include "ui/App.h"

static const Log logger = Log::create<OwedPurchases>();

static EvtType ChainOf(OfferKind kind) { return kind == OfferKind::gemRiver ? EvtType::gemRiver : EvtType::gemFever; }
static const OfferStepEventState& ChainState(const EventState& state, OfferKind kind) {
    return kind == OfferKind::gemRiver ? state.gemRiver : state.gemFever;
}

// ---- places in an offer: steps and windows

// Returns the row of products that an offer house sells, one in each of its windows. Once the player has taken a product, the
// house keeps its row. Before that, it has the row with the id `segment` or, if there is none, the row that fits the player's
// profile.
const SegmentOfferRow* OwedPurchases::RowOf(int eventId, const std::string& segment) const {
    const BundleEventMeta* meta = app.game->events.GetBundleEventMeta(eventId);
    const std::string kept = clicks.SegmentOf(eventId);
    return meta ? SegmentRows::For(app, *meta, kept.empty() ? segment : kept) : nullptr;
}

bool OwedPurchases::IsFree(const OfferPlace& place, const std::string& segment) const {
    if (place.kind == OfferKind::personal) {
        const DuvadeOfferDto* offer = personal.Find(place.offerId);
        const DuvadeOfferBundleDto* bundle = offer ? offer->FindBundle(place.bundleId) : nullptr;
        return bundle && !bundle->bought;
    }
    const EventState* state = app.player().bundleEvents.GetOrNull(place.eventId);
    if (!state || state->finished) return false;
    if (place.kind != OfferKind::house) return ChainState(*state, place.kind).currentLevel == place.index;
    const SegmentOfferRow* row = RowOf(place.eventId, segment);
    // The player may have tapped this window while the house showed another row, with more products.
    if (place.index < 0 || (row && place.index >= static_cast<int>(row->products.size()))) return false;
    const auto& bought = state->segmentOffer.boughtProducts;
    return !Contains(bought, place.index);
}

bool OwedPurchases::IsFull(int eventId, const std::string& segment) const {
    const SegmentOfferRow* row = RowOf(eventId, segment);
    const EventState* state = app.player().bundleEvents.GetOrNull(eventId);
    if (!row || !state || state->finished) return false;
    const auto& bought = state->segmentOffer.boughtProducts;
    for (int window = 0; window < static_cast<int>(row->products.size()); ++window)
        if (!Contains(bought, window)) return false;
    return true;
}
void OwedPurchases::FinishHouse(int eventId, const std::string& segment) {
    const SegmentOfferRow& row = *RowOf(eventId, segment);
    if (!row.soldOutRewards.empty())
        app.commands->ExecuteOrFail(TransferRewardsCommand(row.soldOutRewards, StatRewardType::SegmentOfferPopupSoldOut));
    app.commands->ExecuteOrFail(FinishSegmentOfferCommand{eventId});
}
bool OwedPurchases::TakeGiftBox(int eventId) {
    if (!IsFull(eventId, "")) return false;
    app.changes->InOneSave([&] { FinishHouse(eventId, ""); });
    return true;
}

std::vector<Reward> OwedPurchases::GiftBoxOf(const OwedPurchase& handedOver) const {
    const OfferPlace& place = handedOver.place;
    if (!handedOver.isPlaceFree || place.kind != OfferKind::house || !app.player().bundleEvents.Get(place.eventId).finished) return {};
    const SegmentOfferRow* row = RowOf(place.eventId, handedOver.segment);
    return row ? row->soldOutRewards : std::vector<Reward>();
}

void OwedPurchases::Take(const OfferPlace& place, const std::string& segment) {
    CommandsModule& commands = *app.commands;
    switch (place.kind) {
    case OfferKind::gemFever: commands.ExecuteOrFail(IncrementGemFeverLevelCommand{place.eventId}); break;
    case OfferKind::gemRiver: commands.ExecuteOrFail(IncrementGemRiverLevelCommand{place.eventId}); break;
    case OfferKind::house:
        commands.ExecuteOrFail(SegmentOfferBoughtProductCommand{place.eventId, place.index});
        clicks.KeepSegment(place.eventId, segment);
        if (IsFull(place.eventId, segment)) FinishHouse(place.eventId, segment);
        break;
    default: break; // a personal offer is changed later, by MarkBoughtBundles
    }
}

void OwedPurchases::Grant(OfferKind kind, const std::vector<Reward>& goods) {
    switch (kind) {
    case OfferKind::gemFever: app.commands->ExecuteOrFail(ApplyGemFeverRewardCommand{goods}); break;
    case OfferKind::gemRiver: app.commands->ExecuteOrFail(ApplyGemRiverRewardCommand{goods}); break;
    default:
        app.commands->ExecuteOrFail(
            TransferRewardsCommand(goods, kind == OfferKind::house ? StatRewardType::SegmentOfferPopup : StatRewardType::duvadeOffer));
    }
}

bool OwedPurchases::TakeGift(const OfferPlace& place, const std::vector<Reward>& goods, const std::string& segment) {
    if (!IsFree(place, segment)) return false;
    app.changes->InOneSave([&] {
        Take(place, segment);
        Grant(place.kind, goods);
    });
    return true;
}

// ---- owed purchases

std::vector<OwedPurchases::Origin> OwedPurchases::FindSellers(const std::string& productId) const {
    std::vector<Origin> sellers;
    auto addStep = [&](OfferKind chain, int eventId) {
        const int step = GemFeverGemRiverRewards::GetStepIndexByInApp(ChainOf(chain), productId);
        if (step < 0) return;
        sellers.push_back(
            {{.kind = chain, .eventId = eventId, .index = step}, GemFeverGemRiverRewards::GetStep(ChainOf(chain), step).All(), ""});
    };
    static const std::vector<BundleEventMeta> none;
    for (const BundleEventMeta& meta : app.game->events.loaded ? *app.game->events.loaded : none) {
        for (OfferKind chain : {OfferKind::gemFever, OfferKind::gemRiver})
            if (meta.tpe == ChainOf(chain)) addStep(chain, meta.id);
        if (meta.tpe == EvtType::segmentOffer && meta.segmentOffer) AddWindows(meta, productId, sellers);
    }
    for (auto& offer : personal.OfferList())
        for (auto& bundle : offer.bundles)
            if (bundle.productId == productId)
                sellers.push_back({{.kind = OfferKind::personal, .offerId = offer.offerId, .bundleId = bundle.bundleId},
                                   DuvadeTools::PrepareBundleItems(bundle.items),
                                   ""});
    if (sellers.empty()) addStep(OfferKind::gemFever, 0);
    return sellers;
}

void OwedPurchases::AddWindows(const BundleEventMeta& house, const std::string& productId, std::vector<Origin>& sellers) const {
    const SegmentOfferRow* own = SegmentRows::For(app, house, clicks.SegmentOf(house.id));
    for (auto& row : house.segmentOffer->rows)
        for (int window = 0; window < static_cast<int>(row.products.size()); ++window) {
            const SegmentOfferProduct& product = row.products[window];
            if (!product.iap || product.iap->productId != productId || product.rewards.empty()) continue;
            sellers.push_back({{.kind = OfferKind::house, .eventId = &row == own ? house.id : 0, .index = window},
                               product.rewards,
                               row.MakeRowFilterString()});
        }
}

std::optional<OwedPurchases::Origin> OwedPurchases::Find(const InAppDelayedDto& paid) {
    if (const OfferClick* click = clicks.AssignClick(paid)) return Origin{click->place, click->goods, click->segment};
    // The purchase was made on another device, or the file of clicks is lost. So the purchase is assigned to an offer that sells
    // the product now, or otherwise to any offer that has sold it.
    std::vector<Origin> sellers = FindSellers(paid.productId);
    if (sellers.empty()) {
        if (unknown.insert(paid.productId).second) logger.warn("A purchase waits, because no offer is known that sells " + paid.productId);
        return std::nullopt;
    }
    auto rank = [&](const Origin& seller) {
        return (IsFree(seller.place) ? 0 : 2) + (paid.uiContext == EnumName(seller.place.kind) ? 0 : 1);
    };
    return *std::ranges::min_element(sellers, {}, rank);
}

std::vector<OwedPurchase> OwedPurchases::All() {
    std::vector<OwedPurchase> all;
    MarkBoughtBundles();
    for (auto& paid : app.player().inAppProducts.delayed)
        if (auto origin = Find(paid))
            all.push_back({paid, origin->place, IsFree(origin->place, origin->segment), origin->goods, origin->segment});
    return all;
}

// Marks a personal offer's bundle as bought once its goods were handed over. If the game is killed in between, the next
// call marks the bundle.
void OwedPurchases::MarkBoughtBundles() {
    clicks.RemoveHandedOver(app.player().inAppProducts, [this](const OfferPlace& place) {
        if (place.kind == OfferKind::personal) personal.MarkBought(place.offerId, place.bundleId);
    });
}

bool OwedPurchases::CompletePurchase(const OwedPurchase& owed) {
    const auto& list = app.player().inAppProducts.delayed;
    if (!Contains(list, owed.paid.purchaseId, &InAppDelayedDto::purchaseId)) return false;
    const bool wasPressed = clicks.Of(owed.paid);
    clicks.Remember(owed.paid, {.place = owed.place, .goods = owed.goods, .segment = owed.segment});
    app.changes->InOneSave([&] {
        app.commands->ExecuteOrFail(MarkInAppProcessedCommand{owed.paid.productId, owed.paid.purchaseId});
        Grant(owed.place.kind, owed.goods);
        if (IsFree(owed.place, owed.segment)) Take(owed.place, owed.segment);
    });
    MarkBoughtBundles();
    const bool isPersonal = owed.place.kind == OfferKind::personal;
    if (isPersonal && wasPressed) return true; // the goods were already reported when the payment arrived
    const SimpleProduct product{.inAppProductId = owed.paid.productId,
                                .cause = owed.paid.uiContext,
                                .isoCurrencyCode = owed.paid.isoCurrencyCode,
                                .localizedPrice = owed.paid.localizedPrice,
                                .priceRaw = owed.paid.priceRaw,
                                .orderId = owed.paid.orderId,
                                .receiptId = owed.paid.receiptId};
    const DuvadeBundleIapDto bundle{owed.paid.productId, owed.place.offerId, owed.place.bundleId};
    app.game->reports.OnInAppPurchaseItems({.product = product,
                                            .levelNum = app.player().CampaignProgress(),
                                            .items = &owed.goods,
                                            .offer = isPersonal ? &bundle : nullptr,
                                            .isOffer = !isPersonal,
                                            .offerSegment = owed.segment});
    return true;
}
