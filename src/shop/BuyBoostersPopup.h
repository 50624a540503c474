#pragma once
#include "player/state/Items.h"
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Panes.h"

// Sells some boosters or tricks of one kind for coins.
class BuyBoostersPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"BuyBoostersPopup"};
    Ref<Label> header, description, amountTxt, price;
    Ref<Btn> closeBtn, buyBtn;
    Ref<Image> boosterImage;
    Ref<CoinsPane> coinsPane;
    FIELDS_ON(CommonPopup, ("title", header), closeBtn, description, boosterImage, coinsPane, amountTxt, buyBtn, price)
    BuyBoostersPopup& Init(App& newApp, ItemId itemId, const std::string& newOfferId, const std::string& descriptionTextId);

private:
    void BuyClicked();
    App* app = nullptr;
    std::string offerId;
};
