#pragma once
#include "events/offers/OwedPurchases.h"
#include "ui/events/UIEventManager.h"
#include "ui/tasks/UITask.h"

class EventButtonsPane;
class UITaskManager;
struct InAppProduct;
struct SimpleProduct;

// What all offers of one game share: what was pressed, what is owed, and the one pay window.
class OffersDesk : public UIEventSubscriber {
public:
    explicit OffersDesk(App& app);
    static OffersDesk& Of(const App& app);

    OfferClicks clicks;
    DuvadeOfferStorage personal;
    OwedPurchases owed;

    // Asks the store for what was pressed. While a pay window is open, no price of any offer reacts.
    void Buy(const InAppProduct& product, OfferClick click, const std::string& cause);
    bool IsPaying() const;
    void OnPayFailure(const std::string& productId, const std::string& reason);
    int PiggyCoinsAtClick(const SimpleProduct& paid);

    // The oldest purchase of this event that waits to be handed over in the event's own popup.
    std::optional<OwedPurchase> OwedAt(OfferKind kind, int eventId);

    // Purchases whose offer has no button any more are handed over in town, while nothing else is shown. Coins and packs that
    // were credited while no shop was open are told of there, too.
    void WatchTown(EventButtonsPane& buttons, UITaskManager& tasks);
    UITaskRef OwedInTown();
    bool IsBehindPersonalButton(const OfferPlace& place) const;     // the personal offer is still there
    void OnUiEvent(const UIEvent& event) override;

private:
    // Seconds in town in which events and profile should be loaded. Offers without a button by then get none.
    static constexpr double longestWait = 10;
    bool HasButton(const OfferPlace& place) const;
    bool MayGetButton(const OfferPlace& place) const;
    bool MayFindPlace(const OwedPurchase& owed) const;
    bool IsNewInTown() const;
    App& app;
    std::vector<std::vector<Reward>> unseen;            // what the player has and doesn't know of
    Ref<EventButtonsPane> townButtons;
    double inTownSince = 0;
};
