#include "offers/PersonalOffers.h"
#include "commands/families/Purchases.h"
#include "foundation/Log.h"
#include "offers/DuvadeOfferPopup.h"
#include "ui/services/Reports.h"
#include "ui/services/Shop.h"
#include "ui/tasks/UITaskManager.h"

static const Log logger = Log::create<DuvadeModule>();

PersonalOffers::PersonalOffers(App& app) : app(app) {
    Storage().onTestStatusChanged.Add(this, [this](const std::string& status) { this->app.Get<StatsModule>().OnDuvadeOfferTest(status); });
    Storage().onOfferIgnore.Add(this, [this](const DuvadeOfferDto& offer) { Respond(&offer, offer.offerId, "ignore", {}); });
}

// ---- moments in the game

void PersonalOffers::TrackGameplayMarker(const std::string& marker) {
    Storage().RemoveOneShotOffer(marker);
    app.Get<StatsModule>().TrackGameplayMarker(marker);
}
Pending<> PersonalOffers::TrackGameplayMarkerAsync(std::string marker) {
    const DuvadeOfferDto* there = Storage().TryGetOfferForShow(marker);
    const bool isFake = there && there->IsFake(); // an offer made in the console needs no reply from the service
    Storage().RemoveOneShotOffer(marker);
    const Pending<> report = app.Get<StatsModule>().TrackGameplayMarker(marker);
    return isFake ? Pending<>::Done() : report;
}

void PersonalOffers::SendIgnoreResponseIfWasOffer(const std::string& marker) {
    if (const DuvadeOfferDto* offer = Storage().TryGetOfferForShow(marker)) Respond(offer, offer->offerId, "ignore", {});
}
void PersonalOffers::AddOffer(const DuvadeOfferDto& offer) {
    Storage().AddOffer(offer);
    if (!offer.IsFake()) app.Get<StatsModule>().OnDuvadeOfferGet(offer);
}

void PersonalOffers::Respond(const DuvadeOfferDto* offer, const std::string& offerId, const std::string& response,
                             const std::optional<std::string>& bundleId) {
    if (offer && offer->IsFake())
        logger.info(fmt::format("Fake DuvadeOfferResponse offerResponse: {}, {}: {}", response, bundleId ? "bundleId" : "offerId",
                                bundleId.value_or(offerId)));
    else app.Get<StatsModule>().OnDuvadeOfferResponse(offerId, response, bundleId);
}

// ---- the popup

CommonPopup* PersonalOffers::CreateOfferPopup(const std::string& marker) {
    if (!app.Get<Shop>().HasBank()) return nullptr;
    DuvadeOfferDto* offer = Storage().TryGetOfferForShow(marker);
    return offer ? &CreateOfferPopup(*offer) : nullptr;
}
DuvadeOfferPopup& PersonalOffers::CreateOfferPopup(DuvadeOfferDto& offer) {
    DuvadeOfferDto shown = offer; // a copy, because IncreaseShowCount may move or remove stored offers
    Storage().IncreaseShowCount(offer);
    ++shown.showCount;
    auto& popup = Templates::Create<DuvadeOfferPopup>().Init(app, shown);
    popup.onFinish.Add(this, [this, shown] {
        Respond(&shown, shown.offerId, "dismiss", {});
        if (!shown.IsFake()) app.Get<StatsModule>().OnDuvadeOfferClose(shown.offerId);
    });
    return popup;
}

// ---- payments

const DuvadeBundleIapDto* PersonalOffers::OnPaySuccess(const SimpleProduct& paid, int purchaseId, const InAppProduct&) {
    const OfferClick* click = OfferManager::Of(app).clicks.Of(
        {.purchaseId = purchaseId, .productId = paid.inAppProductId, .orderId = paid.orderId, .receiptId = paid.receiptId});
    if (!click || click->place.kind != OfferKind::personal) return nullptr;
    paidBundle = {paid.inAppProductId, click->place.offerId, click->place.bundleId};
    Respond(Storage().Find(paidBundle.offerId), paidBundle.offerId, "purchase", paidBundle.bundleId);
    app.game->reports.OnInAppPurchaseItems(
        {.product = paid, .levelNum = app.player().CampaignProgress(), .items = &click->goods, .offer = &paidBundle});
    return &paidBundle;
}
void PersonalOffers::OnPayFailure(const std::string& productId, const std::string& reason) {
    OfferManager& manager = OfferManager::Of(app);
    if (const OfferClick* click = manager.clicks.Of({.productId = productId});
        click && click->transaction.empty() && click->place.kind == OfferKind::personal)
        Respond(Storage().Find(click->place.offerId), click->place.offerId, "clickNoPurchase", click->place.bundleId);
    manager.OnPayFailure(productId, reason);
}

// ---- the button in town; it opens owed purchases first

PersonalOffers::Found PersonalOffers::FindOfferToOpen() const {
    OfferManager& manager = OfferManager::Of(app);
    for (auto& paid : manager.owed.All())
        if (paid.isPlaceFree && manager.IsBehindPersonalButton(paid.place)) return {Storage().Find(paid.place.offerId), true};
    const int64_t now = ServerTime::GetUtcNow().ToUnixSeconds();
    for (auto& offer : Storage().OfferList())
        if (offer.showCount != 0 && offer.expires > now && std::ranges::any_of(offer.bundles, [](auto& bundle) { return !bundle.bought; }))
            return {Storage().Find(offer.offerId)};
    return {};
}
void PersonalOffers::InitTownMain(EventButtonsPane& right, UITaskManager& tasks) {
    eventButtonsPane = &right;
    eventBtn = nullptr;
    right.InvokeRepeating(0, 0.5f, [this, &tasks] { UpdateBtnVisibility(tasks); });
    OfferManager::Of(app).WatchTown(right, tasks);
}
void PersonalOffers::UpdateBtnVisibility(UITaskManager& tasks) {
    const Found found = app.Get<Shop>().HasBank() ? FindOfferToOpen() : Found();
    if (!found.offer) {
        if (eventBtn) eventBtn->object->SetActive(false);
        return;
    }
    if (!eventBtn) {
        eventBtn = &eventButtonsPane->CreateAndAddButton<DuvadeEventBtn>();
        eventBtn->Init(app);
        eventBtn->onClick.Add(this, [this, &tasks] {
            if (const Found now = FindOfferToOpen(); now.offer)
                tasks.EnqueueUniqueType([&]() -> DuvadeOfferPopup& { return CreateOfferPopup(*now.offer); });
        });
    }
    eventBtn->object->SetActive(true);
    eventBtn->SetOffer(*found.offer, found.isOwed);
}
