#include "analytics/JsGoogleAnalytics.h"
#include "commands/families/Purchases.h"
#include "foundation/Platform.h"

bool JsGoogleAnalytics::IsSupported(const App& app) { return app.platform.isQv || app.platform.isIg || app.platform.isFb; }

static void TrackEvent(const App& app, const char* name, const JsonValue& parameters) {
    if (JsGoogleAnalytics::IsSupported(app)) app.Get<PageAnalytics>().Send(name, parameters);
}
void JsGoogleAnalytics::TrackLevelUp(const App& app, int levelNum) {
    if (levelNum == 10 || levelNum == 23) TrackEvent(app, "level_up", JsonValue::Object({{"level", levelNum}}));
}
void JsGoogleAnalytics::TrackPurchase(const App& app, const SimpleProduct& sp) {
    auto text = [](const std::optional<std::string>& value) { return value ? JsonValue(*value) : JsonValue(); };
    TrackEvent(app, "purchase",
               JsonValue::Object({{"currency", text(sp.isoCurrencyCode)},
                                  {"transaction_id", text(sp.orderId)},
                                  {"value", sp.localizedPrice ? JsonValue(sp.localizedPrice->ToDouble()) : JsonValue()},
                                  {"items", JsonValue::Array({JsonValue::Object({{"item_id", sp.inAppProductId}})})}}));
}
