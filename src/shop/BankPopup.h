#pragma once
#include "engine/ui/ScrollView.h"
#include "shop/BankSlots.h"
#include "ui/screens/CommonPopup.h"
#include "ui/widgets/Panes.h"
#include "ui/widgets/SmallViews.h"

// A stall in the harbour that sells coins for real money. It opens with two packs, three heaps and the way to the whole list.
// Who came because coins were short is sent back after a purchase.
class BankPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"BankPopup"};
    Ref<MoveOffScreenGroup> moveOffScreenGroup;         // what stands at the edge of the screen
    Ref<Btn> closeBtn;
    Ref<BankUserCoinsIcon> coinsIcon;
    Ref<CoinsPane> coinsPane;
    float slotInitDelay = 0.075f;                       // seconds from slot to slot
    Ref<SceneObject> loading;                           // over the goods while the store's window is open
    Ref<RectTransform> ring, row, pairs;                // of shelves: in a lying window, and in an upright one
    Ref<RectTransform> storeContent;                    // the one of them that is shown
    Ref<Animator> stall;                                // "bought": the gull hops
    FIELDS_ON(CommonPopup, moveOffScreenGroup, closeBtn, coinsIcon, coinsPane, slotInitDelay, loading, ring, row, pairs, stall)

    static bool CanOpen(const App& app);
    static BankPopup* MaybeOpen(App& app, const Component* from);              // null: nothing is sold here
    BankPopup& Init(App& newApp, const Component* from);

    void Show(Callback onComplete = {}) override;
    void HideAndClose(Callback onComplete = {}) override;
    void OnUiEvent(const UIEvent& event) override;
    void OnUpdate() override;

protected:
    void BeforeFirstShow() override;

private:
    void ShowGoods();                                   // also anew, when the window was turned
    void InitBankContent(size_t packs, size_t coins, bool displayNextButton);
    void NextButtonClicked();
    void CreateSlot(RectTransform& parent, const BankIap& iap, size_t number, float delay);
    void FlyCoins(const std::string& productId, int coins);

    App* app = nullptr;
    Ref<const Component> fromUi;
    std::string cause;                                  // of purchases: who opened it
    bool showsAll = false, closes = false;
};
