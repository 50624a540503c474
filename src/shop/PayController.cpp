#include "shop/PayController.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Purchases.h"
#include "commands/sync/SyncProgressManager.h"
#include "engine/draw/Screen.h"
#include "foundation/Log.h"
#include "shop/Products.h"
#include "ui/App.h"
#include "ui/events/UIEventManager.h"
#include "ui/events/UIEvents.h"
#include "ui/services/Offers.h"
#include "ui/services/People.h"

static const Log logger = Log::create<PayControllerImpl>();

// ---- opening the store

void PayControllerImpl::TryInitialize() {
    if (std::exchange(initStarted, true)) return;
    app.Get<OutsideServices>().WhenReady([self = Ref(this)] {
        if (!self) return;
        logger.info("Initializing with " + self->payService->Describe());
        self->payService->Initialize(*self, InAppProducts::products);
    });
}
void PayControllerImpl::OnInitialized() {
    logger.info("Initialized");
    MaybeBuyProductIdAsync();
    UIEventManager::OnEvent(PricesLoadedEvent());
}
void PayControllerImpl::OnInitFailed(const std::string& reason) {
    initStarted = false; // the next popup tries to open the store again
    if (buyProductIdOnInit) Refuse(*std::exchange(buyProductIdOnInit, {}), reason);
    else OnPayWindowClosed();
}

// ---- buying

void PayControllerImpl::BuyProductIdAsync(const InAppProduct& iap, const std::string& cause) {
    const Request request{&iap, cause};
    if (running == iap.productId) return; // a second tap on the same product
    if (!running.empty()) return Refuse(request, "ExistingPurchasePending");
    if (!HasStore()) return Refuse(request, EnumName(StoreFailure::Unavailable));
    const auto older = std::exchange(buyProductIdOnInit, request);
    if (older && older->iap != &iap) Refuse(*older, "Replaced");
    if (IsInitialized()) MaybeBuyProductIdAsync();
    else TryInitialize(); // opening the store may have failed earlier, so this tries again
}

void PayControllerImpl::MaybeBuyProductIdAsync() {
    if (!buyProductIdOnInit) return;
    const Request request = *std::exchange(buyProductIdOnInit, {});
    needRestoreFullScreen = needRestoreFullScreen || Screen::IsFullScreen();
    if (needRestoreFullScreen) Screen::SetFullScreen(false);
    running = request.iap->productId;
    causes[running] = request.cause;
    ++runningNumber;
    Invoke(longestAnswer, [this, number = runningNumber] { OnAnswered(number); });
    payService->BuyProductIdAsync(running, runningNumber);
    if (IsSupportPayWindowCloseCallback()) return;
    running.clear(); // this store doesn't report the end of a purchase, so the next one may begin
    onPayWindowClosed.InvokeAll(Describe());
}

void PayControllerImpl::Refuse(const Request& request, const std::string& reason) {
    app.Get<DuvadeModule>().OnPayFailure(request.iap->productId, reason);
    if (running.empty() && !buyProductIdOnInit) OnPayWindowClosed();
}

// Ends the purchase with the number `request`, unless it has already ended. If its goods arrive later, ProcessEnginePurchase
// still credits them.
void PayControllerImpl::OnAnswered(int request) {
    if (running.empty() || request != runningNumber) return;
    running.clear();
    OnPayWindowClosed();
}
void PayControllerImpl::OnPayFailure(const std::string& productId, const std::string& failureReason, int request) {
    OnAnswered(request);
    app.Get<DuvadeModule>().OnPayFailure(productId, failureReason);
}
void PayControllerImpl::OnPayWindowClosed() {
    MaybeRestoreFullscreen();
    onPayWindowClosed.InvokeAll(Describe());
}
// Popups call this when they close. If a payment is still running, full screen isn't restored until the payment has ended.
void PayControllerImpl::MaybeRestoreFullscreen() {
    if (running.empty() && std::exchange(needRestoreFullScreen, false)) Screen::SetFullScreen(true);
}

// ---- deliveries

void PayControllerImpl::ProcessEnginePurchase(const StoreDelivery& delivery) {
    const std::string& productId = delivery.product.id;
    OnAnswered(delivery.request);
    auto cause = causes.find(productId);
    ProcessPurchase({
        .inAppProductId = productId,
        .cause = cause == causes.end() ? std::nullopt : std::optional(cause->second),
        .isoCurrencyCode = delivery.product.isoCurrencyCode,
        .localizedPrice = delivery.product.localizedPrice,
        .productReceipt = delivery.receipt,
        .receiptId = delivery.transactionId,
    });
}

// If the goods can't be credited, the purchase isn't confirmed: a later version may know how to credit them.
void PayControllerImpl::ProcessPurchase(const SimpleProduct& sp) {
    try {
        app.commands->ExecuteOrFail(InAppPurchaseCommand{sp});
        logger.info("ProcessPurchase succeed");
    } catch (const std::exception& error) {
        return logger.error(fmt::format("ProcessPurchase fail, productId: {} ({})", sp.inAppProductId, error.what()));
    }
    if (sp.receiptId) Start(ConfirmWhenSafe(*sp.receiptId));
}

Task<> PayControllerImpl::ConfirmWhenSafe(std::string transactionId) {
    const int state = app.changes->LatestState(), offered = app.sync ? app.sync->LatestState() : 0;
    while (!app.changes->IsSafe(state) || (app.sync && !app.sync->IsSafe(offered))) co_await Seconds(0.25f);
    payService->Confirm(transactionId);
}
