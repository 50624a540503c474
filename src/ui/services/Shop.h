#pragma once
#include <optional>
#include <string>
#include "engine/Listeners.h"
#include "foundation/GameEnums.h"
#include "player/state/Items.h"

class CommonPopup;
class Component;
struct App;
struct InAppProduct;

struct Shop { // by default there is no shop
    virtual ~Shop() = default;
    virtual bool HasBank() const { return false; }
    virtual CommonPopup* MaybeOpenBank(App&, const Component* /*from*/) { return nullptr; }
    virtual CommonPopup* CreateBuyBoosters(App&, ItemId, const std::string& /*offerId*/, const std::string& /*descriptionTextId*/) {
        return nullptr;
    }
};

struct LivesPopups { // popups that are filled and ready to be queued; null if there is no popup
    virtual ~LivesPopups() = default;
    virtual CommonPopup* CreateMaxLives(App&) { return nullptr; }
    virtual CommonPopup* CreateNoLives(App&) { return nullptr; }
    virtual CommonPopup* CreateCommonLives(App&) { return nullptr; }
};

// The price that this player pays for a product of the platform's store.
struct StorePrice {
    std::string currency; // ISO code, or the name of a social network's own currency
    std::string value;
    std::string title; // text for buttons
};

// The only way to buy something with real money. The purchased goods arrive as a BuyInAppEvent.
struct PayController {
    virtual ~PayController() = default;
    Listeners<> onPayWindowClosed; // raised when a purchase was delivered, failed or cancelled
    virtual bool HasStore() const { return false; }
    virtual void TryInitialize() {}
    virtual bool IsInitialized() const { return false; }
    virtual std::optional<StorePrice> GetPrice(const std::string& /*productId*/) const { return {}; } // empty while it isn't known
    virtual void BuyProductIdAsync(const InAppProduct&, const std::string& /*cause*/) {}
    virtual bool IsBuying() const { return false; } // true until onPayWindowClosed; meanwhile nothing else can be bought
    virtual bool IsSupportPayWindowCloseCallback() const { return false; }
    virtual void MaybeRestoreFullscreen() {}
};
