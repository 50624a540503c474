#include "shop/PayServices.h"
#include "commands/sync/SyncProgressManager.h"
#include "engine/json/JsonRecord.h"
#include "foundation/Log.h"
#include "foundation/http/Requests.h"
#include "shop/Products.h"
#include "ui/App.h"
#include "ui/nls/NLS.h"

static const Log logger = Log::create<EnginePayService>();

// ---- prices

std::string PriceUtils::IsoCurrencyToSymbol(const std::string& code) {
    static const std::map<std::string, std::string> symbols{{"USD", "$"}, {"CAD", "$"}, {"AUD", "$"}, {"HKD", "$"},
                                                            {"SGD", "$"}, {"EUR", "€"}, {"GBP", "£"}, {"JPY", "¥"}};
    auto found = symbols.find(code);
    return found == symbols.end() ? code : found->second;
}
std::string PriceUtils::Format(const std::string& currency, const std::string& value) {
    if (currency.empty()) return value;
    const std::string symbol = IsoCurrencyToSymbol(currency);
    const bool isBehind = currency == "OK" || currency == "руб." || currency == "ФМ";
    return isBehind ? value + " " + symbol : symbol + " " + value;
}
StorePrice PriceUtils::Price(const std::string& isoCurrencyCode, const Decimal& price) {
    std::string value = price.ToString(isoCurrencyCode == "RUB" ? 0 : 2);
    if (value.ends_with(".00")) value.resize(value.size() - 3);
    std::ranges::replace(value, '.', NLS::Culture().decimalSign);
    return {isoCurrencyCode, value, Format(isoCurrencyCode, value)};
}

// ---- the platform's store

void EnginePayService::Initialize(PayControllerForService& controller, const std::vector<const InAppProduct*>& all) {
    pc = &controller;
    iaps = all;
    try {
        store->Open(iaps, *this);
    } catch (const std::exception& error) {
        logger.error(std::string("Cannot initialize: ") + error.what());
        pc->OnInitFailed(EnumName(StoreFailure::Unavailable));
    }
}
void EnginePayService::OnStoreOpened() {
    logger.info("OnInitialized");
    isOpen = true;
    for (auto* iap : iaps) {
        const StoreProduct* product = store->GetProduct(iap->productId);
        if (iap == &InAppProducts::zqTest) continue; // no warnings: the test product is free, or not for sale
        if (!product) logger.warn("No product in store: " + iap->productId);
        else if (product->localizedPrice == Decimal(0)) logger.warn("No localizedPrice for " + iap->productId);
    }
    pc->OnInitialized();
}
void EnginePayService::OnStoreFailed(StoreFailure reason) {
    logger.info("OnInitializeFailed reason:" + EnumName(reason));
    pc->OnInitFailed(EnumName(reason));
}

std::optional<StorePrice> EnginePayService::GetPrice(const std::string& productId) const {
    const StoreProduct* product = isOpen ? store->GetProduct(productId) : nullptr;
    if (!product || product->localizedPrice == Decimal(0)) return {};
    return PriceUtils::Price(product->isoCurrencyCode, product->localizedPrice);
}

void EnginePayService::BuyProductIdAsync(const std::string& productId, int request) {
    if (!store->GetProduct(productId)) {
        logger.error("BuyProductID: FAIL. Not purchasing product, either is not found or is not available for purchase. Id: " + productId);
        return pc->OnPayFailure(productId, EnumName(StoreFailure::Unavailable), request);
    }
    logger.info("Purchasing product asynchronously: '" + productId + "'");
    store->Buy(productId, request);
}
void EnginePayService::OnPurchaseFailed(const std::string& productId, StoreFailure reason, int request) {
    pc->OnPayFailure(productId, EnumName(reason), request);
    const std::string line = fmt::format("OnPurchaseFailed: FAIL. Product: '{}', PurchaseFailureReason: {}", productId, EnumName(reason));
    if (reason == StoreFailure::Unknown || reason == StoreFailure::Cancelled) logger.info(line);
    else logger.error(line);
}

// ---- a social network

struct ProductDto {
    std::string id;
    std::optional<std::string> priceTitle, priceCurrency, priceValue;
    FIELDS(id, priceTitle, priceCurrency, priceValue)
};
struct GetPricesResp {
    std::vector<ProductDto> items;
    FIELDS(items)
};
JSON_RECORD(GetPricesResp)

void CommonPayService::Initialize(PayControllerForService& controller, const std::vector<const InAppProduct*>&) {
    pc = &controller;
    Start(ReadPrices());
}
Task<> CommonPayService::ReadPrices() {
    const std::string url = fmt::format("{}/{}-prices", app.sync->syncService.GetBaseUrl(), app.platform.platform);
    const auto answer = co_await Requests::ExecuteJson<GetPricesResp>([url] { return Requests::MakeGet(url, 30); });
    if (answer.IsLeft()) co_return pc->OnInitFailed(EnumName(StoreFailure::Unavailable));
    for (auto& [id, title, currency, value] : answer.GetRight().items) {
        const std::string unit = currency.value_or(""), amount = value.value_or("");
        std::string text = title.value_or("");
        if (text.empty() && !amount.empty()) text = PriceUtils::Format(unit, amount);
        const bool isZero = !amount.empty() && amount.find_first_not_of("0.,") == std::string::npos;
        if (!text.empty() && !isZero) prices[id] = {unit, amount, text}; // a product without a price isn't for sale
    }
    isOpen = true;
    pc->OnInitialized();
}
std::optional<StorePrice> CommonPayService::GetPrice(const std::string& productId) const {
    auto found = prices.find(productId);
    return found == prices.end() ? std::nullopt : std::optional(found->second);
}
