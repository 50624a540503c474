#pragma once
#include "engine/draw/Canvas.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "shop/Products.h"
#include "ui/events/UIEventManager.h"
#include "ui/widgets/Btn.h"

// The contents of the bank's shelves.

// A place on a shelf. After a delay, it grows to its full size. It can be tapped once that has happened and its price is known.
class BankSlotBase : public UIEventComponent {
public:
    Ref<CanvasGroup> group;
    FIELDS(group)

protected:
    void Initialize(float delay, float duration);
    void UpdateInteractable() { group->interactable = tweenInFinished && priceReady; }
    bool priceReady = true;

private:
    bool tweenInFinished = false;
};

// One reward in a slot: its picture, and how many.
class BankRewardItem : public Component {
public:
    Ref<Image> Icon;
    Ref<Label> Cost;
    FIELDS(Icon, Cost)
};

// Something to buy: a pack with its name and boosters, or a heap of coins. Its first reward is the coins.
class BankIapSlot : public BankSlotBase {
public:
    Optional<Label> title;
    Ref<Image> icon;
    std::vector<Ref<BankRewardItem>> rewardsItems;
    Ref<Btn> btnBuy;
    Ref<Label> price;
    FIELDS_ON(BankSlotBase, title, icon, rewardsItems, btnBuy, price)

    void Initialize(App& newApp, const BankIap& iap, const std::string& picture, float delay, float duration, const std::string& newCause);
    const BankIap& Slot() const { return *slot; }
    void OnUiEvent(const UIEvent& event) override;

private:
    void OnBuyClicked();
    void UpdatePriceText();
    App* app = nullptr;
    const BankIap* slot = nullptr;
    std::string cause;
};

// The button that shows the whole list.
class BankButtonNextSlot : public BankSlotBase {
public:
    Ref<Btn> btnNext;
    FIELDS_ON(BankSlotBase, btnNext)
    void Initialize(float delay, float duration, std::function<void()> nextButtonClicked);
};

// The fifth tap on the bank's coin, and each one after it, buys the store's test product.
class BankUserCoinsIcon : public Component, public PointerClickHandler {
public:
    void Init(App& app) { game = &app; }
    void OnPointerClick(PointerEvent& event) override;

private:
    App* game = nullptr;
    int clickCountdown = 5;
};
