#pragma once
#include "commands/families/Purchases.h"
#include "ui/events/UIEventManager.h"

struct App;

// Reports each payment that has a store's receipt: to analytics, to the social network and to AttributionSdk.
class PayTrackingService : public UIEventSubscriber {
public:
    explicit PayTrackingService(App& app) : app(app) { Subscribe(); }
    void OnUiEvent(const UIEvent& event) override;
    void TrackStorePurchase(SimpleProduct sp);

private:
    // The Windows store reports no price that can be compared with others. This sets the product's revenue in US dollars instead.
    void CorrectWindowsPrice(SimpleProduct& sp) const;
    App& app;
};
