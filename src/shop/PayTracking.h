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
    void CorrectWindowsPrice(SimpleProduct& sp) const;              // the Windows store reports no price that can be compared
    App& app;
};
