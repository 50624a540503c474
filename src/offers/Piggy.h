#pragma once
#include "commands/families/OfferCommands.h"
#include "events/core/EventProgressBtn.h"
#include "ui/adm/AdmPane.h"
#include "ui/effects/FlyGroup.h"
#include "ui/screens/CommonPopup.h"

// A piggy bank that collects three times the coins of every won level. Once it contains enough, the player can pay to open it.
namespace PiggyEvents {
inline constexpr int minCoinsToBuy = 3000, maxCoinsToBuy = TransferPiggyCoinsCommand::maxCoins;
}

// The pig. Its glass belly shows how full it is. It blinks now and then, and hops when a coin drops in or it is tapped.
class PiggyBankLook : public Component, public PointerClickHandler {
public:
    Ref<Image> coins, face;
    Ref<SceneObject> stuckCoin;     // shown once the pig is full
    Ref<RectTransform> fallingCoin; // falls into the slot
    FIELDS(coins, face, stuckCoin, fallingCoin)
    void Show(int count);
    void DropCoin();
    void OnPointerClick(PointerEvent&) override { Hop(); }
    void OnEnabled() override { BlinkLater(); }

private:
    void BlinkLater();
    void Hop();
    std::string look = "hungry";
};

class PiggyEventBtn : public EventProgressBtn {
public:
    static constexpr UseTemplate useTemplate{"PiggyEventBtn"};
    Ref<Label> coinsText;
    FIELDS_ON(EventProgressBtn, coinsText)
    void Init(App& newApp, const BundleEventMeta& meta);
    void SetWinScreenMode(const EventScores& scores) override;
    void RunWinAnim(const EventScores& scores) override;
    void OnUiEvent(const UIEvent& event) override;
    bool StandsOnTop() const override { return true; }

private:
    void UpdateCoins();
    void UpdateBtn();
};

class PiggyPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"PiggyPopup"};
    Ref<Btn> closeBtn, infoButton;
    Ref<BtnTextRich> buyBtn;
    Ref<Label> timerTxt, descriptionTxt, coinsCountTxt, minPriceTxt, maxPriceTxt;
    Ref<Slider> progressBar;
    Ref<FlyTextAnimator> flyText;
    Ref<PiggyBankLook> pig;
    FIELDS_ON(CommonPopup, closeBtn, infoButton, buyBtn, timerTxt, descriptionTxt, coinsCountTxt, minPriceTxt, maxPriceTxt, progressBar,
              flyText, pig)

    PiggyPopup& Init(App& newApp, const BundleEventMeta& meta);
    void OnUpdate() override;
    void OnUiEvent(const UIEvent& event) override;
    void OnGui() override;
    void Show(Callback onComplete = {}) override;
    void Hide(Callback onComplete = {}) override;

protected:
    void BeforeFirstShow() override;

private:
    void ShowCoins();
    void UpdatePriceText();
    void UpdateTimer();
    void OnBuyClicked();
    App* app = nullptr;
    BundleEventMeta event;
    AdmPane admPane;
    int coinsCount = 0; // the amount that is shown, and sold
    bool isPriceReady = false;
    std::string guiCoins; // text field of the developer pane
};

class PiggyTutorial : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"PiggyTutorial"};
    Ref<Btn> closeBtn, okBtn;
    FIELDS_ON(CommonPopup, closeBtn, okBtn)
    PiggyTutorial& Init();
};
