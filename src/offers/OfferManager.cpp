#include "offers/OfferManager.h"
#include "commands/families/Purchases.h"
#include "engine/Clock.h"
#include "engine/files/Files.h"
#include "events/core/EventKind.h"
#include "offers/Piggy.h"
#include "shop/BankPopup.h"
#include "shop/Products.h"
#include "ui/AppSignals.h"
#include "ui/rewards/RewardScreens.h"
#include "ui/services/Reports.h"
#include "ui/services/Shop.h"
#include "ui/tasks/UITaskManager.h"
#include "ui/widgets/TownBtn.h"

OfferManager::OfferManager(App& app) : clicks(Files::DataFolder()), personal(Files::DataFolder()), owed(app, clicks, personal), app(app) {
    Subscribe();
    app.Get<AppSignals>().onPlayerInitializedSignal.Add(this, [this] {
        clicks.Load();
        personal.Load();
    });
}

// ---- buying

bool OfferManager::IsPaying() const { return app.Get<PayController>().IsBuying(); } // also true during a purchase in the bank
void OfferManager::Buy(const InAppProduct& product, OfferClick click, const std::string& cause) {
    if (IsPaying()) return;
    click.productId = product.productId;
    clicks.Note(std::move(click));
    app.Get<PayController>().BuyProductIdAsync(product, cause);
}

// If the reason is "Unknown", the payment may still arrive.
void OfferManager::OnPayFailure(const std::string& productId, const std::string& reason) {
    if (reason != "Unknown") clicks.ForgetUnpaid(productId);
}

// Returns how many coins the piggy bank contained when it was bought. Another purchase may have emptied it since then.
int OfferManager::PiggyCoinsAtClick(const SimpleProduct& paid) {
    const OfferClick* click = clicks.AssignClick({.productId = paid.inAppProductId, .orderId = paid.orderId, .receiptId = paid.receiptId});
    return click && !click->goods.empty() ? click->goods.front().amount : 0;
}

// ---- handing over

std::optional<OwedPurchase> OfferManager::FindOwed(OfferKind kind, int eventId) {
    if (app.player().inAppProducts.delayed.empty()) return std::nullopt;
    for (auto& one : owed.All())
        if (one.isPlaceFree && one.place.kind == kind && one.place.eventId == eventId) return one;
    return std::nullopt;
}

bool OfferManager::IsBehindPersonalButton(const OfferPlace& place) const {
    if (place.kind != OfferKind::personal || !app.Get<Shop>().HasBank()) return false;
    const auto offer = std::ranges::find(personal.OfferList(), place.offerId, &DuvadeOfferDto::offerId);
    return offer != personal.OfferList().end() && (offer->expires == 0 || offer->expires > ServerTime::GetUtcNow().ToUnixSeconds());
}
bool OfferManager::HasButton(const OfferPlace& place) const {
    if (!townButtons) return false;
    if (place.kind == OfferKind::personal) return IsBehindPersonalButton(place);
    return std::ranges::any_of(townButtons->Buttons(), [&](TownBtn* button) {
        const auto* ofEvent = dynamic_cast<const EventBtn*>(button);
        return ofEvent && ofEvent->Meta().id == place.eventId && button->object->IsActiveInTree();
    });
}
bool OfferManager::IsNewInTown() const { return Clock::Time() - inTownSince <= longestWait; }
bool OfferManager::MayGetButton(const OfferPlace& place) const {
    if (place.eventId == 0 || !app.Get<Shop>().HasBank() || !IsNewInTown()) return false;
    if (!app.game->events.loaded) return true;
    const BundleEventMeta* meta = app.game->events.GetBundleEventMeta(place.eventId);
    return meta && LiveEvents::IsActive(*meta, app.player(), ServerTime::GetUtcNow());
}
// Whether a purchase without a recorded click has to wait. To find its offer, the events must be loaded, and for an offer house
// also the player's profile.
bool OfferManager::MayFindPlace(const OwedPurchase& one) const {
    if (clicks.Of(one.paid) || !IsNewInTown()) return false;
    return !app.game->events.loaded || (one.place.kind == OfferKind::house && !app.Get<UserAnalyticsManager>().GetCachedPlayerInfo());
}

void OfferManager::WatchTown(EventButtonsPane& buttons, UITaskManager& tasks) {
    townButtons = &buttons;
    inTownSince = Clock::Time();
    buttons.InvokeRepeating(0.5f, 0.5f, [this, &tasks] {
        if (!tasks.IsBusy()) tasks.EnqueueNullable(MaybeDeliverOwed());
    });
}
void OfferManager::OnUiEvent(const UIEvent& event) {
    const auto* bought = event.As<BuyInAppEvent>();
    if (!bought || !bought->rewards) return;
    const bool isFromPig = bought->inAppProductId == InAppProducts::zqPiggyFor3.productId;
    const bool isSeen = isFromPig ? World::FindFirst<PiggyEventBtn>() != nullptr : World::FindFirst<BankPopup>() != nullptr;
    if (!isSeen) unseen.push_back(*bought->rewards);
}
UITaskRef OfferManager::MaybeDeliverOwed() {
    auto show = [this](std::vector<Reward> goods, std::vector<Reward> later = {}) -> UITaskRef {
        auto& screen =
            Templates::Create<SimpleRewardsScreen>().Init(app, std::move(goods), std::nullopt).For(TextId::segmentOffer_purchase2);
        screen.later = std::move(later);
        return screen;
    };
    if (!unseen.empty()) {
        std::vector<Reward> goods = std::move(unseen.front());
        unseen.erase(unseen.begin());
        return show(std::move(goods));
    }
    if (app.player().inAppProducts.delayed.empty()) return {};
    for (auto& one : owed.All()) {
        if (one.isPlaceFree ? HasButton(one.place) || MayGetButton(one.place) : MayFindPlace(one)) continue;
        if (!owed.CompletePurchase(one)) continue;
        const std::vector<Reward> gift = owed.GiftBoxOf(one);
        // The gift for buying everything in an offer. It gets its own screen here, because the offer can't be opened any more.
        if (!gift.empty()) unseen.push_back(gift);
        return show(one.goods, gift);
    }
    return {};
}
