#pragma once
#include <string>
#include "engine/Task.h"
#include "ui/tasks/UITask.h"

class CommonPopup;
class EventButtonsPane;
struct App;
struct DuvadeBundleIapDto;
struct DuvadeOfferDto;
struct InAppProduct;
struct SimpleProduct;

// Personal offers, chosen by a server. Screens report certain moments to this module as markers: "startGame", "endGame", "preDefeat",
// "roomDecorNoCoupons" …
struct DuvadeModule {
    virtual ~DuvadeModule() = default;
    virtual void TrackGameplayMarker(const std::string& /*marker*/) {}
    virtual Pending<> TrackGameplayMarkerAsync(std::string /*marker*/) { return Pending<>::Done(); } // always completes, never fails
    virtual CommonPopup* CreateOfferPopup(const std::string& /*marker*/) { return nullptr; }         // null: no offer now
    virtual void SendIgnoreResponseIfWasOffer(const std::string& /*marker*/) {}
    virtual void InitTownMain(EventButtonsPane& /*right*/, UITaskManager&) {}
    virtual void AddOffer(const DuvadeOfferDto&) {} // from a server's reply, already validated
    virtual void SetTestStatus(const std::optional<std::string>& /*status*/) {}
    virtual const DuvadeBundleIapDto* OnPaySuccess(const SimpleProduct&, int /*purchaseId*/, const InAppProduct&) { return nullptr; }
    // Called for every kind of offer. After the reason "Unknown" the payment may still arrive.
    virtual void OnPayFailure(const std::string& /*productId*/, const std::string& /*reason*/) {}
};

// Offers that the player has paid for but not received yet.
struct PaidOffers {
    virtual ~PaidOffers() = default;
    virtual UITaskRef MaybeDeliverOwed(App&) { return {}; }
    virtual int PiggyCoinsAtClick(const App&, const SimpleProduct&) { return 0; }
};
