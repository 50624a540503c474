#include "analytics/UserAnalyticsManagerImpl.h"
#include "ui/App.h"
#include "ui/Feature.h"

Feature AnalyticsFeature() {
    return {.registerServices = [](App& app) { app.Register<UserAnalyticsManager>(std::make_shared<UserAnalyticsManagerImpl>(app)); }};
}
