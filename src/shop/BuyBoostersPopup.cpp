#include "shop/BuyBoostersPopup.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Purchases.h"
#include "player/gamedata/Boosters.h"
#include "ui/App.h"
#include "ui/helpers/SceneHelpers.h"
#include "ui/nls/LocalizedText.h"
#include "ui/services/Shop.h"

BuyBoostersPopup& BuyBoostersPopup::Init(App& newApp, ItemId itemId, const std::string& newOfferId, const std::string& descriptionTextId) {
    app = &newApp;
    offerId = newOfferId;
    const ItemMeta& item = ItemMetas::Get(itemId);
    const ShopOfferMeta* offer = app->model->shopOffers.GetMetaById(offerId);
    if (!offer || offer->rewards.empty()) throw InvalidOperationError("The shop offer doesn't exist or has no rewards: " + offerId);
    LocalizedText::Of(*header).Initialize(item.title);
    LocalizedText::Of(*description).Initialize(descriptionTextId);
    boosterImage->sprite = FindLargeIcon(BoosterHelper::MaybeGetBoosterAlternativeIconPath(itemId));
    amountTxt->SetText("+" + std::to_string(offer->rewards.front().Count));
    price->SetText(std::to_string(offer->price.Count));
    coinsPane->Init(*app, false);
    coinsPane->ShowPrice(*buyBtn, offer->price.Count);
    buyBtn->onClick.Add(this, [this] { BuyClicked(); });
    for (Btn* button : {closeBtn.get(), blackVeil.get()}) button->onClick.Add(this, [this] { HideAndClose(); });
    Initialized();
    return *this;
}

void BuyBoostersPopup::BuyClicked() {
    if (IsFinishingOrFinished()) return;
    if (app->commands->CheckAndExecute(BuyShopOfferCommand{offerId, "AddBoosters"})) return HideAndClose();
    coinsPane->ShowShortage();
    if (CommonPopup* bank = app->Get<Shop>().MaybeOpenBank(*app, this)) GoIn(*bank);
}
