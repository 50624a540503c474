#pragma once
#include "commands/families/Purchases.h"
#include "ui/events/UIEventManager.h"

struct App;

// Tells analytics and advertising of each payment that came with a store's receipt.
class PayTrackingService : public UIEventSubscriber {
public:
    explicit PayTrackingService(App& app) : app(app) { Subscribe(); }
    void OnUiEvent(const UIEvent& event) override;
    void TrackStorePurchase(SimpleProduct sp);

private:
    void CorrectWindowsPrice(SimpleProduct& sp) const;              // the Windows store tells no price that can be compared
    App& app;
};
