#pragma once
#include "engine/Device.h"
#include "engine/json/JsonValue.h"
#include "ui/App.h"

struct SimpleProduct;

// In some web builds (see IsSupported), a script of the surrounding page counts all purchases, and on "qv" also wins of levels 10 and 23.
struct PageAnalytics {
    virtual ~PageAnalytics() = default;
    virtual void Send(const std::string& event, const JsonValue& parameters) { Device::NotifyPage(event, parameters.ToText()); }
};

namespace JsGoogleAnalytics {

bool IsSupported(const App& app);
void TrackLevelUp(const App& app, int levelNum);
void TrackPurchase(const App& app, const SimpleProduct& sp);

}
