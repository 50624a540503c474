#pragma once
#include <set>
#include "events/offers/DuvadeOfferStorage.h"
#include "events/offers/OfferClicks.h"

struct App;
struct SegmentOfferRow;

// Something that was paid for in an offer and isn't handed over yet. The player's own list is the truth; see OfferClicks.h.
struct OwedPurchase {
    InAppDelayedDto paid;
    OfferPlace place;
    bool takesPlace = false;                            // its place in the offer is still free: the offer's own popup hands it over
    std::vector<Reward> goods;
    std::string segment;
};

// The rules of handing over, for all offers. They need no scene.
class OwedPurchases {
public:
    OwedPurchases(App& app, OfferClicks& clicks, DuvadeOfferStorage& personal) : app(app), clicks(clicks), personal(personal) {}

    std::vector<OwedPurchase> All();                    // oldest first; whatever nobody knows stays in the player's list
    // Goods, place and the end of the purchase in one save, before anything of it is shown. False: it isn't owed any more.
    bool HandOver(const OwedPurchase& owed);
    std::vector<Reward> GiftBoxOf(const OwedPurchase& handedOver) const;        // if it was the last window of a house: credited, too

    // Whether a place can still be taken: the next step of a chain, a closed window … `segment`: the row that was shown with a window.
    bool IsFree(const OfferPlace& place, const std::string& segment = "") const;
    // Takes a step or window that costs nothing. False: it was taken already.
    bool TakeGift(const OfferPlace& place, const std::vector<Reward>& goods, const std::string& segment = "");
    bool TakeGiftBox(int eventId);               // of a house whose windows are all open, if it stands there still; that ends the event

private:
    // The row whose windows count; null: the event has gone, or nobody knows yet.
    const SegmentOfferRow* RowOf(int eventId, const std::string& segment) const;
    bool IsFull(int eventId, const std::string& segment) const;
    void FinishHouse(int eventId, const std::string& segment);
    void Take(const OfferPlace& place, const std::string& segment);
    void FollowList();
    void Grant(OfferKind kind, const std::vector<Reward>& goods);
    struct Origin {
        OfferPlace place;
        std::vector<Reward> goods;
        std::string segment;
    };
    std::optional<Origin> Find(const InAppDelayedDto& paid);
    std::vector<Origin> WhoSells(const std::string& productId) const;             // offers of all events that are loaded, past ones too
    App& app;
    OfferClicks& clicks;
    DuvadeOfferStorage& personal;
    std::set<std::string> unknown;                      // products that were warned of
};
