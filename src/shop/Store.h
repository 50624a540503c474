#pragma once
#include <vector>
#include "engine/Enums.h"
#include "player/gamedata/Records.h"

// The platform's store: an external service that takes the money and delivers the goods, perhaps twice, late or only after a
// restart. It calls the listener only later, never from inside one of the functions below.

enum class StoreFailure { Unknown, Cancelled, Declined, Unavailable };
ENUM_NAMES(StoreFailure, Unknown, Cancelled, Declined, Unavailable)

struct StoreProduct {
    std::string id, isoCurrencyCode;
    Decimal localizedPrice;
};
struct StoreDelivery {
    StoreProduct product;
    std::string transactionId, receipt;
    int request = 0; // the number that was passed to Buy; 0: bought before the last restart
};

struct StoreListener {
    virtual void OnStoreOpened() = 0;
    virtual void OnStoreFailed(StoreFailure reason) = 0;
    virtual void OnDelivered(const StoreDelivery& delivery) = 0;
    // After "Unknown" the purchase may still be delivered.
    virtual void OnPurchaseFailed(const std::string& productId, StoreFailure reason, int request) = 0;

protected:
    ~StoreListener() = default;
};

struct PlatformStore {
    virtual ~PlatformStore() = default;
    // If this throws, the next popup or purchase calls it again.
    virtual void Open(const std::vector<const InAppProduct*>& products, StoreListener& listener) = 0;
    virtual const StoreProduct* GetProduct(const std::string& productId) const = 0; // null: it isn't sold here
    // The listener's calls about this purchase contain the same `request`.
    virtual void Buy(const std::string& productId, int request) = 0;
    // Call when the goods are saved; until then they are delivered again.
    virtual void Confirm(const std::string& transactionId) = 0;
};
