#pragma once
#include "engine/ui/ScrollView.h"
#include "shop/BankSlots.h"
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Panes.h"
#include "ui/widgets/SmallViews.h"

// A stall in the harbour that sells coins for real money. At first it shows two packs, three heaps of coins and a button for the whole
// list. If NoLivesPopup or BuyBoostersPopup has opened it, it closes after a purchase.
class BankPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"BankPopup"};
    Ref<MoveOffScreenGroup> moveOffScreenGroup; // parts at the edge of the screen
    Ref<Btn> closeBtn;
    Ref<BankUserCoinsIcon> coinsIcon;
    Ref<CoinsPane> coinsPane;
    float slotInitDelay = 0.075f; // seconds between the appearance of two slots
    Ref<SceneObject> loading;     // covers the goods while the store's window is open
    // ring: the spinner of `loading`. row: the shelves for a wide window. pairs: the shelves for an upright window.
    Ref<RectTransform> ring, row, pairs;
    Ref<RectTransform> storeContent; // `row` or `pairs`, whichever is shown
    Ref<Animator> stall;             // the trigger "bought" makes the gull hop
    FIELDS_ON(CommonPopup, moveOffScreenGroup, closeBtn, coinsIcon, coinsPane, slotInitDelay, loading, ring, row, pairs, stall)

    static bool CanOpen(const App& app);
    static BankPopup* MaybeOpen(App& app, const Component* from); // null if CanOpen is false
    BankPopup& Init(App& newApp, const Component* from);

    void Show(Callback onComplete = {}) override;
    void HideAndClose(Callback onComplete = {}) override;
    void OnUiEvent(const UIEvent& event) override;
    void OnUpdate() override;

protected:
    void BeforeFirstShow() override;

private:
    void ShowGoods(); // also called when a wide window becomes upright, or the reverse
    void InitBankContent(size_t packs, size_t coins, bool displayNextButton);
    void NextButtonClicked();
    void CreateSlot(RectTransform& parent, const BankIap& iap, size_t number, float delay);
    void FlyCoins(const std::string& productId, int coins);

    App* app = nullptr;
    Ref<const Component> fromUi;
    std::string cause; // the screen that opened the bank, for reports of purchases
    bool showsAll = false, closes = false;
};
