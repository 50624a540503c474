#include "analytics/UserAnalyticsManagerImpl.h"
#include "ui/App.h"
#include "ui/Feature.h"

Feature AnalyticsFeature() {
    return {.plugIn = [](App& app) { app.Plug<UserAnalyticsManager>(std::make_shared<UserAnalyticsManagerImpl>(app)); }};
}
