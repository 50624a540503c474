#pragma once
#include <optional>
#include <string>
#include "engine/Listeners.h"
#include "foundation/GameEnums.h"

class CommonPopup;
class Component;
struct App;
struct InAppProduct;

struct Shop {                                           // silent: there is none
    virtual ~Shop() = default;
    virtual bool HasBank() const { return false; }
    virtual CommonPopup* MaybeOpenBank(App&, const Component* /*from*/) { return nullptr; }
    virtual CommonPopup* CreateBuyBoosters(App&, ItemId, const std::string& /*offerId*/, const std::string& /*descriptionTextId*/) {
        return nullptr;
    }
};

struct LivesPopups {                                    // filled and ready for the queue; null: nobody offers them
    virtual ~LivesPopups() = default;
    virtual CommonPopup* CreateMaxLives(App&) { return nullptr; }
    virtual CommonPopup* CreateNoLives(App&) { return nullptr; }
    virtual CommonPopup* CreateCommonLives(App&) { return nullptr; }
};

// What a product of the platform's store costs this player.
struct StorePrice {
    std::string currency;                               // ISO code, or a social network's own
    std::string value;
    std::string title;                                  // as buttons show it
};

// The one way to buy with real money. What was bought arrives as a BuyInAppEvent.
struct PayController {
    virtual ~PayController() = default;
    Listeners<> onPayWindowClosed;                      // delivered, failed or cancelled: others can be bought again
    virtual bool HasStore() const { return false; }
    virtual void TryInitialize() {}
    virtual bool IsInitialized() const { return false; }
    virtual std::optional<StorePrice> GetPrice(const std::string& /*productId*/) const { return {}; }      // none: not known yet
    virtual void BuyProductIdAsync(const InAppProduct&, const std::string& /*cause*/) {}
    virtual bool IsBuying() const { return false; }     // until onPayWindowClosed nothing else is sold
    virtual bool IsSupportPayWindowCloseCallback() const { return false; }
    virtual void MaybeRestoreFullscreen() {}
};
