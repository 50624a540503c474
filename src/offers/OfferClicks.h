#pragma once
#include <functional>
#include "player/rewards/Rewards.h"
#include "player/state/SmallStates.h"

// Remembers which offer the player tapped and what it contained. The store only knows products, so these records are needed to
// find the offer of a purchase, however late the payment arrives. Which purchases haven't been delivered yet is stored elsewhere,
// in the player's state.

// `house`: the event segmentOffer, drawn as a house with a window for each product.
enum class OfferKind { house, gemFever, gemRiver, personal, piggy };
ENUM_NAMES(OfferKind, house, gemFever, gemRiver, personal, piggy)

struct OfferPlace {
    OfferKind kind{};
    int eventId = 0;               // 0: a personal offer, or one that the player doesn't have at present
    int index = 0;                 // number of the window or step, from 0
    std::string offerId, bundleId; // only for a personal offer
    FIELDS(kind, eventId, index, offerId, bundleId)
    friend bool operator==(const OfferPlace&, const OfferPlace&) = default;
};

struct OfferClick {
    std::string productId;
    OfferPlace place;
    std::vector<Reward> goods; // the goods as they were shown when the player tapped
    std::string segment;       // only for `house`: id of the SegmentOfferRow that it showed
    std::string transaction;   // id of the payment for these goods; empty: not paid yet
};

class OfferClicks {
public:
    explicit OfferClicks(std::string dataFolder);
    void Load(); // reads the file again: the account may have changed

    void Note(OfferClick click);                     // call before starting the purchase
    void ForgetUnpaid(const std::string& productId); // call if the payment was cancelled, refused or never begun
    // Returns the click that a purchase belongs to: the one already assigned to this payment, else the product's newest unpaid one,
    // else the product's newest; null if there is none.
    const OfferClick* Of(const InAppDelayedDto& paid) const;
    const OfferClick* AssignClick(const InAppDelayedDto& paid);   // like Of, but also assigns the click to this payment
    void Remember(const InAppDelayedDto& paid, OfferClick found); // adds `found` as this payment's click, unless it has one
    // Removes the clicks whose purchases are paid and delivered. Calls `onDone` with the place of each removed click.
    void RemoveHandedOver(const PlayerInAppProducts& purchases, const std::function<void(const OfferPlace&)>& onDone);

    // Which products an offer house shows (a SegmentOfferRow) depends on the player's level and purchases. Once the player has
    // taken one of these products, the house keeps showing the same row. These functions return and store the row's id.
    std::string SegmentOf(int eventId) const; // empty: the player has taken nothing from this house yet
    void KeepSegment(int eventId, const std::string& segment);

private:
    void Save() const;
    const std::string path;
    std::vector<OfferClick> clicks; // oldest first
    std::vector<std::pair<int, std::string>> segments;
};
