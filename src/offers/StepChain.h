#pragma once
#include "offers/OwedPurchases.h"
#include "offers/StepLadders.h"
#include "player/gamedata/BundleEventMeta.h"

class OfferManager;

// The logic of the live events gem fever and gem river: a chain of steps, each free or for sale. Their popups draw the chain as a
// rope and as a river. Only the player's currentLevel decides which step is next.
class StepChain {
public:
    StepChain(App& app, const BundleEventMeta& meta);
    const std::vector<OfferStepReward>& Steps() const { return GemFeverGemRiverRewards::Steps(event.tpe); }
    int CurrentLevel() const;
    bool IsComplete() const { return CurrentLevel() >= static_cast<int>(Steps().size()); }
    bool IsOver() const; // the event has ended, even if steps are left

    // Call when the player taps the current step. Takes a free step and returns true. For any other step, starts the purchase,
    // unless a pay window is already open.
    bool Press();
    // Returns the purchase of the current step if the player has paid, but hasn't received the goods yet.
    std::optional<OwedPurchase> Owed() const;
    bool CompletePurchase(const OwedPurchase& paid); // gives the goods to the player; false if they were given before
    void ReceiveForFree();                           // takes the current step without paying; only for developers

private:
    OfferPlace Place() const;
    void ReportActivation(const std::string& productId) const;
    App& app;
    BundleEventMeta event;
    OfferKind kind;
};
