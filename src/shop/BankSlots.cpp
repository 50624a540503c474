#include "shop/BankSlots.h"
#include "foundation/text/StringUtils.h"
#include "ui/App.h"
#include "ui/events/UIEvents.h"
#include "ui/nls/LocalizedText.h"
#include "ui/services/Reports.h"
#include "ui/services/Shop.h"
#include "ui/sound/Sounds.h"

void BankSlotBase::Initialize(float delay, float duration) {
    group->interactable = false;
    transform->SetLocalScale(0);
    Tweens::Scale(transform, 1, duration).SetDelay(delay).SetEase(Ease::OutBack).KeepPace().OnComplete([this] {
        tweenInFinished = true;
        UpdateInteractable();
    });
}

// ---- something to buy

void BankIapSlot::Initialize(App& newApp, const BankIap& iap, const std::string& picture, float delay, float duration,
                             const std::string& newCause) {
    app = &newApp;
    slot = &iap;
    cause = newCause;
    if (title && iap.title) LocalizedText::Of(*title).Initialize(*iap.title);
    icon->sprite = ResourcesHelper::LoadSprite(picture);
    for (size_t i = 0; i < rewardsItems.size(); ++i) {
        BankRewardItem& cell = *rewardsItems[i];
        cell.object->SetActive(i < iap.rewards.size());
        if (i >= iap.rewards.size() || iap.rewards[i].type != RewardType::Item) continue;
        const Reward& reward = iap.rewards[i];
        cell.Icon->sprite =
            ResourcesHelper::LoadSprite(reward.IsCoins() ? "Sprites/Icons/coin_128" : ItemMetas::Get(reward.itemId).iconPath);
        cell.Cost->SetText(i == 0 ? StringUtils::GetGroupedString(std::to_string(reward.amount)) : "x" + std::to_string(reward.amount));
    }
    btnBuy->isCostly = true;
    btnBuy->onClick.Add(this, [this] { OnBuyClicked(); });
    BankSlotBase::Initialize(delay, duration);
    UpdatePriceText();
}

void BankIapSlot::UpdatePriceText() {
    const auto known = app->Get<PayController>().GetPrice(slot->iapProduct->productId);
    price->SetText(known ? known->title : "...");
    priceReady = known.has_value();
    UpdateInteractable();
}
void BankIapSlot::OnUiEvent(const UIEvent& event) {
    if (app && event.Is<PricesLoadedEvent>()) UpdatePriceText();
}

void BankIapSlot::OnBuyClicked() {
    UIEventManager::OnEvent(BankBuyClickedEvent());
    if (slot->packIcon) Sounds::PlayBuyPack();
    else Sounds::PlayBuyCoins();
    app->Get<PayController>().BuyProductIdAsync(*slot->iapProduct, cause);
    app->Get<StatsModule>().OnBankPurchaseClick(cause, slot->iapProduct->productId);
}

// ---- the button for the whole list, and the coin

void BankButtonNextSlot::Initialize(float delay, float duration, std::function<void()> nextButtonClicked) {
    btnNext->onClick.Add(this, std::move(nextButtonClicked));
    BankSlotBase::Initialize(delay, duration);
}

void BankUserCoinsIcon::OnPointerClick(PointerEvent&) {
    if (clickCountdown >= 2) --clickCountdown;
    else game->Get<PayController>().BuyProductIdAsync(InAppProducts::zqTest, "test");
}
