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

// Personal offers, chosen from outside. Screens tell it their moments: "startGame", "endGame", "preDefeat", "roomDecorNoCoupons" …
struct DuvadeModule {
    virtual ~DuvadeModule() = default;
    virtual void TrackGameplayMarker(const std::string& /*marker*/) {}
    virtual Pending<> TrackGameplayMarkerAsync(std::string /*marker*/) { return Pending<>::Done(); } // always ends, never with an error
    virtual CommonPopup* CreateOfferPopup(const std::string& /*marker*/) { return nullptr; }               // null: nothing to show now
    virtual void SendIgnoreResponseIfWasOffer(const std::string& /*marker*/) {}
    virtual void InitTownMain(EventButtonsPane& /*right*/, UITaskManager&) {}
    virtual void AddOffer(const DuvadeOfferDto&) {}     // from a reply, already checked
    virtual void SetTestStatus(const std::optional<std::string>& /*status*/) {}
    virtual const DuvadeBundleIapDto* OnPaySuccess(const SimpleProduct&, int /*purchaseId*/, const InAppProduct&) { return nullptr; }
    // Told for every kind of offer; after "Unknown" the payment may still come.
    virtual void OnPayFailure(const std::string& /*productId*/, const std::string& /*reason*/) {}
};

// What was paid for in an offer and isn't handed over yet.
struct PaidOffers {
    virtual ~PaidOffers() = default;
    virtual UITaskRef OwedInTown(App&) { return {}; }
    virtual int PiggyCoinsAtClick(const App&, const SimpleProduct&) { return 0; }
};
