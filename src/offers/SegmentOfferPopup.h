#pragma once
#include "events/core/EventProgressBtn.h"
#include "offers/OwedPurchases.h"
#include "ui/adm/AdmPane.h"
#include "ui/screens/CommonPopup.h"

// A popup that shows a house with two or three shuttered windows. Each window opens when the player buys its goods. When all
// goods are bought, the gift box on the doorstep opens, too.

class SegmentOfferHouseWindow : public Component {
public:
    Ref<BtnTextRich> buyBtn;
    Ref<SceneObject> saleBadge, saleVkBadge;
    Ref<Label> saleTxt;
    Ref<RectTransform> boards; // parent of the wooden boards that show the goods
    Ref<Animator> animator;    // parameter "open": 0 shut, 1 opening, 2 open
    FIELDS(buyBtn, saleBadge, saleVkBadge, saleTxt, boards, animator)
    void Init(const App& newApp, const SegmentOfferProduct& newProduct, bool isVkSale);
    void UpdatePriceText();
    void SetCanBuy(bool canBuy) { buyBtn->SetInteractable(!product->iap || (canBuy && isPriceReady)); }
    void OpenClose(bool open, bool animated) {
        isOpen = open;
        animator->SetInt("open", !open ? 0 : animated ? 1 : 2);
    }
    bool IsOpen() const { return isOpen; }

    // Returns the rewards to show on each wooden board. Coins have their own board; each of the other boards shows one or two
    // rewards. There are at most four boards, and rewards beyond that aren't shown.
    static std::vector<std::vector<Reward>> GroupRewardsToBoards(std::vector<Reward> rewards);

private:
    const App* app = nullptr;
    const SegmentOfferProduct* product = nullptr;
    bool isPriceReady = false, isOpen = false;
};

class SegmentOfferPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"SegmentOfferPopup"};
    static constexpr float windowOpenAnimDuration = 1.5f, boxOpenAnimDuration = 2; // seconds, until the goods are shown
    Ref<Btn> closeBtn;
    Ref<Label> timer, tip;
    Ref<SceneObject> pack2, pack3; // pack2 is shown if the offer has two windows, pack3 if it has three
    Ref<SceneObject> saleVkBadge;  // shown during a sale in the network vk; each window has one, too
    Ref<Animator> giftBox;         // parameter "open": 0 shut, 1 opening, 2 open
    FIELDS_ON(CommonPopup, closeBtn, timer, tip, pack2, pack3, saleVkBadge, giftBox)

    SegmentOfferPopup& Init(App& newApp, const BundleEventMeta& meta, const SegmentOfferRow& newRow);
    void Show(Callback onComplete = {}) override;
    void OnUpdate() override;
    void OnUiEvent(const UIEvent& event) override;
    void OnGui() override;

protected:
    void BeforeFirstShow() override;
    void SetInteractable(bool interactable) override { CommonPopup::SetInteractable(interactable && !isGiving); }

private:
    OfferPlace Place(int window) const { return {.kind = OfferKind::house, .eventId = event.id, .index = window}; }
    bool IsTaken(int window) const;
    bool IsSoldOut() const;
    void RestoreWindowsState();
    void OnBuyClick(int window);
    void ShowTaken(int window, const std::vector<Reward>& goods);
    void OpenGiftBox();
    void SetGiving(bool value);
    void UpdateTimer();
    App* app = nullptr;
    BundleEventMeta event;
    SegmentOfferRow row;
    AdmPane admPane;
    std::vector<SegmentOfferHouseWindow*> windows;
    bool isGiving = false, isShown = false;
};

class SegmentOfferEventBtn : public EventBtn {
public:
    static constexpr UseTemplate useTemplate{"SegmentOfferEventBtn", {"SegmentOfferEventBtnVkSale"}};
    void Init(App& newApp, const BundleEventMeta& meta);
    void UpdateState() override;

private:
    void UpdateBtn();
};
