#include "shop/BankPopup.h"
#include "commands/core/PlayerChanges.h"
#include "commands/families/Purchases.h"
#include "engine/Clock.h"
#include "engine/draw/Screen.h"
#include "shop/BuyBoostersPopup.h"
#include "shop/LivesPopups.h"
#include "ui/App.h"
#include "ui/events/UIEvents.h"
#include "ui/services/Reports.h"
#include "ui/services/Shop.h"

bool BankPopup::CanOpen(const App& app) {
    return app.Get<PayController>().HasStore() && (!app.platform.isIg || app.platform.isIgBankAvailable);
}
BankPopup* BankPopup::MaybeOpen(App& app, const Component* from) {
    return CanOpen(app) ? &Templates::Create<BankPopup>().Init(app, from) : nullptr;
}

BankPopup& BankPopup::Init(App& newApp, const Component* from) {
    app = &newApp;
    auto& pay = app->Get<PayController>();
    loading->SetActive(pay.IsBuying()); // a payment may still be running since an earlier visit to the bank
    pay.TryInitialize();
    coinsIcon->Init(*app);
    coinsPane->Init(*app, false);
    fromUi = from;
    if (from) cause = from->Type().name;
    for (Btn* button : {closeBtn.get(), blackVeil.get()}) button->onClick.Add(this, [this] { HideAndClose(); });
    ShowGoods();
    app->changes->Save(true, true);
    pay.onPayWindowClosed.Add(this, [this] { loading->SetActive(false); });
    Initialized();
    return *this;
}
void BankPopup::BeforeFirstShow() {
    CommonPopup::BeforeFirstShow();
    app->Get<StatsModule>().OnBankShow(cause);
}
void BankPopup::Show(Callback onComplete) {
    CommonPopup::Show(std::move(onComplete));
    moveOffScreenGroup->ShowAnimated(true);
}

// ---- the shelves: tall packs, then columns of two

void BankPopup::CreateSlot(RectTransform& parent, const BankIap& iap, size_t number, float delay) {
    const bool isPack = iap.packIcon.has_value();
    Templates::Create<BankIapSlot>(isPack ? "BankPackSlot" : "BankCoinSlot", Templates::Under(parent))
        .Initialize(*app, iap,
                    fmt::format("{}-{}", isPack ? "pack" : "coin-heap", isPack ? *iap.packIcon + 1 : static_cast<int>(number) + 1), delay,
                    scaleTweenDuration, cause);
}

void BankPopup::ShowGoods() {
    if (showsAll) InitBankContent(BankIaps::packs.size(), BankIaps::coins.size(), false);
    else InitBankContent(2, 3, true);
}

void BankPopup::InitBankContent(size_t packs, size_t coins, bool displayNextButton) {
    if (storeContent)
        for (Transform* slot : storeContent->Children()) slot->object->Destroy();
    storeContent = Screen::IsLandscape() ? row : pairs;
    for (auto& shelves : {row, pairs}) shelves->Parent()->object->SetActive(shelves == storeContent);
    const bool isUpright = storeContent == pairs;
    RectTransform* two = nullptr; // shared by two slots: a column or, in an upright window, a row
    auto place = [&](size_t number) -> RectTransform& {
        if (number % 2 == 0) two = &Templates::Create<RectTransform>(isUpright ? "BankRow" : "BankColumn", Templates::Under(*storeContent));
        return *two;
    };
    float delay = 0;
    for (size_t i = 0; i < packs; ++i) CreateSlot(isUpright ? place(i) : *storeContent, BankIaps::packs[i], i, delay += slotInitDelay);
    for (size_t i = 0; i < coins; ++i) CreateSlot(place(i), BankIaps::coins[i], i, delay += slotInitDelay);
    if (!displayNextButton) return;
    Templates::Create<BankButtonNextSlot>("BankButtonNextSlot", Templates::Under(place(coins)))
        .Initialize(delay + slotInitDelay, scaleTweenDuration, [this] { NextButtonClicked(); });
}

void BankPopup::NextButtonClicked() {
    showsAll = true;
    ShowGoods();
    app->Get<StatsModule>().OnBankMoreShow(cause);
}

// ---- events while it is open

void BankPopup::OnUiEvent(const UIEvent& event) {
    if (!app) return;
    if (event.Is<BankBuyClickedEvent>() && app->Get<PayController>().IsSupportPayWindowCloseCallback()) loading->SetActive(true);
    auto* bought = event.As<BuyInAppEvent>();
    if (!bought) return;
    if (dynamic_cast<const NoLivesPopup*>(fromUi.get()) || dynamic_cast<const BuyBoostersPopup*>(fromUi.get())) return HideAndClose();
    stall->SetTrigger("bought");
    if (bought->rewards && bought->rewards->front().IsCoins()) FlyCoins(bought->inAppProductId, bought->rewards->front().amount);
}

void BankPopup::FlyCoins(const std::string& productId, int coins) {
    for (auto* slot : object->GetAllInChildren<BankIapSlot>())
        if (slot->Slot().iapProduct->productId == productId) FlyOwnCoins(*app, coins, *slot->icon->transform);
}

void BankPopup::OnUpdate() {
    if (storeContent && !closes && Screen::IsLandscape() != (storeContent == row)) ShowGoods();
    if (loading->IsActive()) ring->Turn(-130 * Clock::FrameTime());
}

void BankPopup::HideAndClose(Callback onComplete) {
    if (closes && !onComplete) return;
    closes = true;
    SetInteractable(false);
    app->Get<PayController>().onPayWindowClosed.RemoveAll(this);
    app->Get<PayController>().MaybeRestoreFullscreen();
    auto close = [this, onComplete = std::move(onComplete)] {
        moveOffScreenGroup->Show(false, true);
        CommonPopup::HideAndClose(onComplete);
    };
    if (State() != UITaskState::running || storeContent->Children().empty()) return close();
    for (Transform* slot : storeContent->Children()) {
        Tweens::Kill(slot); // it may still be appearing
        Tweens::Scale(slot, 0, 0.3f).SetEase(Ease::InBack);
    }
    Invoke(0.3f, close); // the popup's own timer, because the slots may be replaced meanwhile
}
