#pragma once
#include <set>
#include "offers/DuvadeOfferStorage.h"
#include "offers/OfferClicks.h"

struct App;
struct BundleEventMeta;
struct SegmentOfferRow;

// A purchase in an offer that is paid for, but not handed over: the player hasn't received the goods yet. The player's own list decides
// what is owed; see OfferClicks.h.
struct OwedPurchase {
    InAppDelayedDto paid;
    OfferPlace place;
    // True if the part of the offer that was bought (a window, a step or a bundle) isn't marked as taken yet. Then the offer's
    // own popup can give the goods to the player.
    bool isPlaceFree = false;
    std::vector<Reward> goods;
    std::string segment;
};

// Gives the player the goods of all kinds of offers, paid or free, and stores what was taken. It shows nothing on the screen. A
// "house" is the event segmentOffer, drawn as a house with a window for each product.
class OwedPurchases {
public:
    OwedPurchases(App& app, OfferClicks& clicks, DuvadeOfferStorage& personal) : app(app), clicks(clicks), personal(personal) {}

    std::vector<OwedPurchase> All(); // oldest first; purchases that match no offer stay in the player's list
    // Credits the goods, marks the window or step as taken, and ends the purchase. All this is stored in one save, before
    // anything is shown. Returns false if the purchase is no longer owed.
    bool CompletePurchase(const OwedPurchase& owed);
    // If this purchase has opened the last window of a house, returns the contents of the house's gift box, which are already
    // credited.
    std::vector<Reward> GiftBoxOf(const OwedPurchase& handedOver) const;

    // Whether the player can still take this part of an offer: the next step of a chain, a closed window of a house, or an unsold
    // bundle. `segment` is only needed for a house: the id of the SegmentOfferRow that it showed.
    bool IsFree(const OfferPlace& place, const std::string& segment = "") const;
    // Gives the player the goods of a step or window that costs nothing. Returns false if it was already taken.
    bool TakeGift(const OfferPlace& place, const std::vector<Reward>& goods, const std::string& segment = "");
    // Credits the gift box of a house whose windows are all open, and so ends the event. False: there is no box to take.
    bool TakeGiftBox(int eventId);

private:
    // The row of windows that the house shows; null: the event no longer exists, or the row isn't known yet.
    const SegmentOfferRow* RowOf(int eventId, const std::string& segment) const;
    bool IsFull(int eventId, const std::string& segment) const;
    void FinishHouse(int eventId, const std::string& segment);
    void Take(const OfferPlace& place, const std::string& segment);
    void MarkBoughtBundles();
    void Grant(OfferKind kind, const std::vector<Reward>& goods);
    struct Origin {
        OfferPlace place;
        std::vector<Reward> goods;
        std::string segment;
    };
    std::optional<Origin> Find(const InAppDelayedDto& paid);
    // Returns all offers that contain the product: personal offers, and offers of all loaded events, even of past ones. If it
    // finds none, it looks for the product in the steps of "gem fever", even if no such event is loaded.
    std::vector<Origin> FindSellers(const std::string& productId) const;
    void AddWindows(const BundleEventMeta& house, const std::string& productId, std::vector<Origin>& sellers) const;
    App& app;
    OfferClicks& clicks;
    DuvadeOfferStorage& personal;
    std::set<std::string> unknown; // products for which a warning was logged
};
