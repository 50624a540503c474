#pragma once
#include "engine/JsonValue.h"
#include "player/rewards/Rewards.h"

// A personal offer, made outside for this player: as the service sends it, and as it is kept.

struct DuvadeOfferBundleDto {
    std::string bundleId;
    std::string productId;                             // of the store
    std::optional<int> discount;                       // percent
    OrderedMap<std::string, JsonValue> items;          // counts by item id; seconds for unlimited lives
    bool bought = false;                               // and handed over
    FIELDS(bundleId, productId, discount, items, bought)
};

struct DuvadeOfferDto {
    std::string offerId;
    OrderedMap<std::string, JsonValue> offerName, description;             // by language; what is no text counts as missing
    int64_t created = 0;                               // Unix seconds
    int64_t expires = 0;                               // Unix seconds; 0: until its moment comes again
    std::vector<DuvadeOfferBundleDto> bundles;
    std::string marker;                                // the gameplay moment that brought it; set here
    std::optional<bool> fake;                          // made in the developers' console
    int showCount = 0;
    std::optional<bool> ignoreSent;
    std::optional<std::string> testStatus;
    FIELDS(offerId, offerName, description, created, expires, bundles, marker, fake, showCount, ignoreSent, testStatus)

    bool IsFake() const { return fake.value_or(false); }
    const DuvadeOfferBundleDto* FindBundle(const std::string& bundleId) const;
};

// Which bundle was bought, for reports.
struct DuvadeBundleIapDto {
    std::string productId, offerId, bundleId;
    FIELDS(productId, offerId, bundleId)
};

namespace DuvadeTools {

// What a bundle brings. Throws an ArgumentError that names the first entry which is no reward.
std::vector<Reward> PrepareBundleItems(const OrderedMap<std::string, JsonValue>& items);

// Why an offer can't be shown or sold; empty: it can. `isSold`: the store has such a product for personal offers.
std::string FindFault(const DuvadeOfferDto& offer, const std::function<bool(const std::string& productId)>& isSold);

}
