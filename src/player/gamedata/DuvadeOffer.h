#pragma once
#include "engine/json/JsonValue.h"
#include "player/rewards/Rewards.h"

// A personal offer, made for this player by an outside service. It is saved in the form in which the service sends it.

struct DuvadeOfferBundleDto {
    std::string bundleId;
    std::string productId;                    // the product's id in the store
    std::optional<int> discount;              // percent
    OrderedMap<std::string, JsonValue> items; // item id → count, or seconds for unlimited lives
    bool bought = false;                      // whether the bundle is paid for and its goods are credited
    FIELDS(bundleId, productId, discount, items, bought)
};

struct DuvadeOfferDto {
    std::string offerId;
    OrderedMap<std::string, JsonValue> offerName, description; // by language; a value that isn't text counts as missing
    int64_t created = 0;                                       // Unix seconds
    int64_t expires = 0;                                       // Unix seconds; 0: the offer ends when its `marker` occurs again
    std::vector<DuvadeOfferBundleDto> bundles;
    std::string marker;       // the gameplay moment for which the offer was sent; set by the game
    std::optional<bool> fake; // whether the offer was made in the developer console
    int showCount = 0;
    std::optional<bool> ignoreSent;
    std::optional<std::string> testStatus;
    FIELDS(offerId, offerName, description, created, expires, bundles, marker, fake, showCount, ignoreSent, testStatus)

    bool IsFake() const { return fake.value_or(false); }
    const DuvadeOfferBundleDto* FindBundle(const std::string& bundleId) const;
};

// Identifies the bundle that was bought, for reports.
struct DuvadeBundleIapDto {
    std::string productId, offerId, bundleId;
    FIELDS(productId, offerId, bundleId)
};

namespace DuvadeTools {

// Returns the rewards of a bundle. Throws an ArgumentError that names the first entry that isn't a valid reward.
std::vector<Reward> PrepareBundleItems(const OrderedMap<std::string, JsonValue>& items);

// Returns why an offer can't be shown or sold; empty if it can. `isSold` tells whether the store has the product for personal offers.
std::string FindFault(const DuvadeOfferDto& offer, const std::function<bool(const std::string& productId)>& isSold);

}
