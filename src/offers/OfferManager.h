#pragma once
#include "offers/OwedPurchases.h"
#include "ui/events/UIEventManager.h"
#include "ui/tasks/UITask.h"

class EventButtonsPane;
class UITaskManager;
struct InAppProduct;
struct SimpleProduct;

// Shared by all offers. Remembers which goods an offer showed when the player tapped it, and which paid goods the player hasn't
// received yet. Starts purchases, one at a time.
class OfferManager : public UIEventSubscriber {
public:
    explicit OfferManager(App& app);
    static OfferManager& Of(const App& app);

    OfferClicks clicks;
    DuvadeOfferStorage personal;
    OwedPurchases owed;

    // Starts the purchase of the product that the player has tapped. Does nothing while another purchase is in progress.
    void Buy(const InAppProduct& product, OfferClick click, const std::string& cause);
    bool IsPaying() const;
    void OnPayFailure(const std::string& productId, const std::string& reason);
    int PiggyCoinsAtClick(const SimpleProduct& paid);

    // Returns the oldest paid purchase of this event that the player hasn't received yet. The event's own popup delivers it.
    std::optional<OwedPurchase> FindOwed(OfferKind kind, int eventId);

    // While nothing else is shown in town, gives the player the goods of paid offers that no longer have a button there. Also
    // shows coins and packs that were credited while no shop was open.
    void WatchTown(EventButtonsPane& buttons, UITaskManager& tasks);
    UITaskRef MaybeDeliverOwed();
    bool IsBehindPersonalButton(const OfferPlace& place) const; // the button in town can still open this personal offer
    void OnUiEvent(const UIEvent& event) override;

private:
    // Seconds in town after which events and profile should have loaded. An offer without a button by then won't get one.
    static constexpr double longestWait = 10;
    bool HasButton(const OfferPlace& place) const;
    bool MayGetButton(const OfferPlace& place) const;
    bool MayFindPlace(const OwedPurchase& owed) const;
    bool IsNewInTown() const;
    App& app;
    std::vector<std::vector<Reward>> unseen; // credited rewards that the player hasn't been shown yet
    Ref<EventButtonsPane> townButtons;
    double inTownSince = 0;
};
