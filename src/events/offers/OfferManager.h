#pragma once
#include "events/offers/OwedPurchases.h"
#include "ui/events/UIEventManager.h"
#include "ui/tasks/UITask.h"

class EventButtonsPane;
class UITaskManager;
struct InAppProduct;
struct SimpleProduct;

// Shared by all offers: the recorded clicks, the purchases that are still owed, and the pay window, of which only one can be open.
class OfferManager : public UIEventSubscriber {
public:
    explicit OfferManager(App& app);
    static OfferManager& Of(const App& app);

    OfferClicks clicks;
    DuvadeOfferStorage personal;
    OwedPurchases owed;

    // Starts the purchase of what the player has tapped. While a pay window is open, no price in any offer reacts.
    void Buy(const InAppProduct& product, OfferClick click, const std::string& cause);
    bool IsPaying() const;
    void OnPayFailure(const std::string& productId, const std::string& reason);
    int PiggyCoinsAtClick(const SimpleProduct& paid);

    // Returns the oldest purchase of this event that is still to be handed over in the event's own popup.
    std::optional<OwedPurchase> FindOwed(OfferKind kind, int eventId);

    // Hands over purchases in town if their offer no longer has a button, while nothing else is shown. Also shows coins and packs that
    // were credited while no shop was open.
    void WatchTown(EventButtonsPane& buttons, UITaskManager& tasks);
    UITaskRef MaybeDeliverOwed();
    bool IsBehindPersonalButton(const OfferPlace& place) const;     // the button in town can still open this personal offer
    void OnUiEvent(const UIEvent& event) override;

private:
    // Seconds in town after which events and profile should have loaded. An offer without a button by then won't get one.
    static constexpr double longestWait = 10;
    bool HasButton(const OfferPlace& place) const;
    bool MayGetButton(const OfferPlace& place) const;
    bool MayFindPlace(const OwedPurchase& owed) const;
    bool IsNewInTown() const;
    App& app;
    std::vector<std::vector<Reward>> unseen;            // credited rewards that the player hasn't been shown yet
    Ref<EventButtonsPane> townButtons;
    double inTownSince = 0;
};
