#pragma once
#include "events/offers/OwedPurchases.h"
#include "events/offers/StepLadders.h"
#include "player/gamedata/BundleEventMeta.h"

class OffersDesk;

// One machine for gem fever and gem river. It knows no scene: the popups draw what it says, as a rope and as a river.
// The player's currentLevel alone decides what is next.
class StepChain {
public:
    StepChain(App& app, const BundleEventMeta& meta);
    const std::vector<OfferStepReward>& Steps() const { return GemFeverGemRiverRewards::Steps(event.tpe); }
    int CurrentLevel() const;
    bool IsComplete() const { return CurrentLevel() >= static_cast<int>(Steps().size()); }
    bool IsOver() const;                                // the event has ended

    // A tap on the current step. True: it was free, and is taken. Else the store is asked, unless a pay window is open.
    bool Press();
    std::optional<OwedPurchase> Owed() const;           // the current step is paid for
    bool HandOver(const OwedPurchase& paid);            // false: it wasn't owed any more
    void ReceiveForFree();                              // for developers

private:
    OfferPlace Place() const;
    void ReportActivation(const std::string& productId) const;
    App& app;
    BundleEventMeta event;
    OfferKind kind;
};
