#include "shop/PayTracking.h"
#include "foundation/Log.h"
#include "shop/Products.h"
#include "ui/App.h"
#include "ui/services/Reports.h"
#include "ui/services/Shop.h"

static const Log logger = Log::create<PayTrackingService>();

void PayTrackingService::OnUiEvent(const UIEvent& event) {
    if (auto* bought = event.As<BuyInAppEvent>(); bought && !bought->product.productReceipt.value_or("").empty())
        TrackStorePurchase(bought->product);
}

void PayTrackingService::CorrectWindowsPrice(SimpleProduct& sp) const {
    auto product = InAppProducts::productMap.find(sp.inAppProductId);
    sp.localizedPrice = product == InAppProducts::productMap.end() ? Decimal(0) : product->second->revenueInUsd;
    sp.isoCurrencyCode = "USD";
    if (auto price = app.Get<PayController>().GetPrice(sp.inAppProductId)) sp.priceRaw = price->title;
}

void PayTrackingService::TrackStorePurchase(SimpleProduct sp) {
    if (app.platform.isWsa) CorrectWindowsPrice(sp);
    auto& stats = app.Get<StatsModule>();
    stats.OnInAppPurchaseConfirmed(sp);
    if (sp.localizedPrice) stats.LogInAppPurchase(static_cast<float>(sp.localizedPrice->ToDouble()), sp.isoCurrencyCode.value_or(""));

    std::map<std::string, std::string> values{{"af_content_id", sp.inAppProductId}, {"af_quantity", "1"}};
    if (sp.localizedPrice) values["af_revenue"] = sp.localizedPrice->ToString();
    for (auto& [name, value] : {std::pair("af_currency", sp.isoCurrencyCode), {"order_id", sp.orderId}, {"af_receipt_id", sp.receiptId}})
        if (value) values[name] = *value;
    stats.SendAttributionEvent("af_purchase", values);
    logger.info(fmt::format("Tracked {}, {} {}", sp.inAppProductId, sp.localizedPrice ? sp.localizedPrice->ToString() : "no price",
                            sp.isoCurrencyCode.value_or("")));
}
