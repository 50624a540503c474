#pragma once
#include "engine/ui/ScrollView.h"
#include "offers/OwedPurchases.h"
#include "offers/StepTab.h"
#include "ui/screens/CommonPopup.h"
#include "ui/widgets/TownBtn.h"

// One bundle of a personal offer.
class DuvadeOfferPopupTile : public Component {
public:
    static constexpr UseTemplate useTemplate{"DuvadeOfferPopupTile"};
    Ref<Image> background, pile;
    Ref<SceneObject> salePane, moneyPane, activePane, boughtPane;
    Ref<Label> saleTxt, moneyTxt, boughtTxt;
    Ref<RectTransform> itemContainer; // parent of the items, which are created in code
    Ref<BtnTextRich> buyBtn;
    FIELDS(background, pile, salePane, moneyPane, activePane, boughtPane, saleTxt, moneyTxt, boughtTxt, itemContainer, buyBtn)
    // `isCrowded`: at least one tile of the offer shows its items in two rows.
    void Init(const App& newApp, const DuvadeOfferBundleDto& bundle, float pileSize, bool isCrowded);
    void SelectActiveOrBoughtPane(bool bought);
    void UpdatePriceField();
    void SetCanBuy(bool canBuy) { buyBtn->SetInteractable(canBuy && isPriceReady); }
    const std::string& BundleId() const { return bundleId; }

private:
    void ChooseLooks(int coins, const std::vector<Reward>& things);
    void PlacePile(float pileSize, bool isCrowded);
    void AddItems(const std::vector<Reward>& things, bool isCrowded);
    const App* app = nullptr;
    std::string bundleId, productId;
    bool hasDiscount = false, isPriceReady = false;
};

class DuvadeOfferPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"DuvadeOfferPopup"};
    Ref<Btn> closeBtn;
    Ref<Label> title, descriptionTxt, timerTxt;
    Ref<SceneObject> timerPane;
    Ref<RectTransform> tileContainer;
    Ref<ScrollView> scrollView;
    FIELDS_ON(CommonPopup, closeBtn, title, descriptionTxt, timerTxt, timerPane, tileContainer, scrollView)
    DuvadeOfferPopup& Init(App& newApp, const DuvadeOfferDto& newOffer);
    void Show(Callback onComplete = {}) override;
    void OnUpdate() override;
    void OnUiEvent(const UIEvent& event) override;

protected:
    void BeforeFirstShow() override;
    void ArrangeParts() override;

private:
    void FitTitle();
    void OnBuyClicked(const DuvadeOfferBundleDto& bundle);
    void PlayPaymentReceived(const OwedPurchase& paid);
    App* app = nullptr;
    DuvadeOfferDto offer; // a copy: another offer may replace the stored one while the popup is open
    std::vector<DuvadeOfferPopupTile*> tiles;
    bool isGiving = false, isShown = false;
};

class DuvadeEventBtn : public TownBtn {
public:
    static constexpr UseTemplate useTemplate{"DuvadeEventBtn"};
    Ref<SceneObject> tileContainer, exclamationMark; // tileContainer shows the time that is left
    FIELDS_ON(TownBtn, tileContainer, exclamationMark)
    void Init(App& newApp);
    void SetOffer(const DuvadeOfferDto& offer, bool isOwed);

protected:
    DateTime GetFinishTime() const override { return *finishTime; }
    void UpdateTimer() override {
        if (finishTime) TownBtn::UpdateTimer();
    }

private:
    std::optional<DateTime> finishTime;
};
