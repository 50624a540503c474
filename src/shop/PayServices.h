#pragma once
#include <map>
#include "engine/Owner.h"
#include "engine/Task.h"
#include "shop/Store.h"
#include "ui/services/Shop.h"

struct App;
struct SimpleProduct;

// The ways to pay on each platform.

namespace PriceUtils {
std::string IsoCurrencyToSymbol(const std::string& currencyCode);
std::string Format(const std::string& currency, const std::string& value);  // "€ 4.99", "99 руб."
StorePrice Price(const std::string& isoCurrencyCode, const Decimal& price); // uses the decimal mark of the game's language
}

// Receives the callbacks of a pay service.
struct PayControllerForService {
    virtual void OnInitialized() = 0; // the prices are known
    virtual void OnInitFailed(const std::string& reason) = 0;
    virtual void ProcessEnginePurchase(const StoreDelivery& delivery) = 0;
    virtual void ProcessPurchase(const SimpleProduct& sp) = 0; // for a purchase paid without the platform's store
    virtual void OnPayFailure(const std::string& productId, const std::string& failureReason, int request) = 0;

protected:
    ~PayControllerForService() = default;
};

struct PayService {
    virtual ~PayService() = default;
    virtual bool HasStore() const { return true; }
    virtual std::string Describe() const = 0; // the service's name in logs
    virtual void Initialize(PayControllerForService& pc, const std::vector<const InAppProduct*>& iaps) = 0;
    virtual bool IsInitialized() const = 0;
    virtual std::optional<StorePrice> GetPrice(const std::string& productId) const = 0;
    // The store's answer contains the same `request`.
    virtual void BuyProductIdAsync(const std::string& productId, int request) = 0;
    virtual void Confirm(const std::string& transactionId) = 0;
    virtual bool IsSupportPayWindowCloseCallback() const = 0;
};

// For platforms on which nothing is sold for real money.
struct StubPayService : PayService {
    bool HasStore() const override { return false; }
    std::string Describe() const override { return "StubPayService"; }
    void Initialize(PayControllerForService&, const std::vector<const InAppProduct*>&) override {}
    bool IsInitialized() const override { return false; }
    std::optional<StorePrice> GetPrice(const std::string&) const override { return {}; }
    void BuyProductIdAsync(const std::string&, int) override { throw InvalidOperationError("There is no store to buy from"); }
    void Confirm(const std::string&) override {}
    bool IsSupportPayWindowCloseCallback() const override { return false; }
};

class EnginePayService : public PayService, private StoreListener {
public:
    explicit EnginePayService(std::unique_ptr<PlatformStore> store) : store(std::move(store)) {}
    std::string Describe() const override { return "EnginePayService"; }
    void Initialize(PayControllerForService& controller, const std::vector<const InAppProduct*>& iaps) override;
    bool IsInitialized() const override { return isOpen; }
    std::optional<StorePrice> GetPrice(const std::string& productId) const override;
    void BuyProductIdAsync(const std::string& productId, int request) override;
    void Confirm(const std::string& transactionId) override { store->Confirm(transactionId); }
    bool IsSupportPayWindowCloseCallback() const override { return true; }

private:
    void OnStoreOpened() override;
    void OnStoreFailed(StoreFailure reason) override;
    void OnDelivered(const StoreDelivery& delivery) override { pc->ProcessEnginePurchase(delivery); }
    void OnPurchaseFailed(const std::string& productId, StoreFailure reason, int request) override;

    std::unique_ptr<PlatformStore> store;
    PayControllerForService* pc = nullptr;
    std::vector<const InAppProduct*> iaps;
    bool isOpen = false;
};

// The base class for payments through a social network. It reads the prices from the game server. For the platform "ok", the
// address ends with "/ok-prices", and the server returns:
// {"items": [{"id": "zensquarry.coins_for_1", "priceCurrency": "OK", "priceValue": "15"}]}
// After a payment, the next answer of the game server contains the goods, as a command. To get an answer immediately, call
// `app.changes->Save(true, true)`. Each network needs a derived class that starts the payments:
//
//     struct OkPayService : CommonPayService {
//         using CommonPayService::CommonPayService;
//         std::string Describe() const override { return "OkPayService"; }
//         void BuyProductIdAsync(const std::string& productId, int request) override { … }
//     };
class CommonPayService : public PayService, public Owner {
public:
    explicit CommonPayService(const App& app) : app(app) {}
    void Initialize(PayControllerForService& controller, const std::vector<const InAppProduct*>& iaps) override;
    bool IsInitialized() const override { return isOpen; }
    std::optional<StorePrice> GetPrice(const std::string& productId) const override;
    void Confirm(const std::string&) override {}
    bool IsSupportPayWindowCloseCallback() const override { return false; }

protected:
    const App& app;
    PayControllerForService* pc = nullptr;

private:
    Task<> ReadPrices();
    std::map<std::string, StorePrice> prices; // prices by product id
    bool isOpen = false;
};
