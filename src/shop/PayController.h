#pragma once
#include "engine/Owner.h"
#include "shop/PayServices.h"

// Starts the platform's store once, buys one product at a time, and credits each purchase when the store delivers it.
//
// A purchase is confirmed to the store only after the credited goods have been saved. Until then the store may deliver it again,
// but it is credited only once, because the player's state records which deliveries were credited.
class PayControllerImpl : public PayController, public PayControllerForService, public Owner {
public:
    static constexpr float longestAnswer = 60; // seconds to wait for the store's reply; after that the next purchase can begin

    PayControllerImpl(App& app, std::unique_ptr<PayService> payService) : app(app), payService(std::move(payService)) {}
    std::string Describe() const override { return "PayController"; }

    bool HasStore() const override { return payService->HasStore(); }
    void TryInitialize() override;
    bool IsInitialized() const override { return payService->IsInitialized(); }
    std::optional<StorePrice> GetPrice(const std::string& productId) const override { return payService->GetPrice(productId); }
    void BuyProductIdAsync(const InAppProduct& iap, const std::string& cause) override;
    bool IsBuying() const override { return !running.empty() || buyProductIdOnInit; }
    bool IsSupportPayWindowCloseCallback() const override { return payService->IsSupportPayWindowCloseCallback(); }
    void MaybeRestoreFullscreen() override;

    void OnInitialized() override;
    void OnInitFailed(const std::string& reason) override;
    void ProcessEnginePurchase(const StoreDelivery& delivery) override;
    void ProcessPurchase(const SimpleProduct& sp) override;
    void OnPayFailure(const std::string& productId, const std::string& failureReason, int request) override;

private:
    struct Request {
        const InAppProduct* iap;
        std::string cause;
    };
    void MaybeBuyProductIdAsync();
    void Refuse(const Request& request, const std::string& reason);
    void OnAnswered(int request);
    void OnPayWindowClosed();
    Task<> ConfirmWhenSafe(std::string transactionId);

    App& app;
    std::unique_ptr<PayService> payService;
    bool initStarted = false;
    std::optional<Request> buyProductIdOnInit; // the purchase to begin once the store has opened; only the latest one is kept
    std::string running;                       // the product that is being bought; empty: none
    int runningNumber = 0;                     // counts the purchases, to recognise late replies to earlier ones
    std::map<std::string, std::string> causes; // for each product, the cause of its latest purchase since the game's start
    bool needRestoreFullScreen = false;
};
