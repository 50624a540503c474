#pragma once
#include "player/state/Lives.h"
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Panes.h"

class TextId0;
class TextId1;
struct ExtraPanelProvider;

// The common part of the three popups about lives: the active town's hearts, a button that explains wooden ones, and a panel at the
// side.
class LivesPopup : public CommonPopup {
public:
    Ref<Btn> infoBtn, closeBtn;
    Ref<RectTransform> extraRightPanelContainer;
    FIELDS_ON(CommonPopup, infoBtn, closeBtn, extraRightPanelContainer)

protected:
    void Fill(App& newApp, ExtraPanelProvider* extraPanelProvider);
    void BeforeFirstShow() override;
    virtual bool UpdateValues() = 0; // called every second; false: nothing is left to count, close the popup
    std::string HeartLook(const std::string& look) const;
    void SetHeader(Label& label, const TextId0& common, const TextId1& wooden) const;
    PlayerLives::TimeContext Lives() const;
    App* app = nullptr;

private:
    void Refresh();
};

// Shown if some lives are left.
class CommonLivesPopup : public LivesPopup {
public:
    static constexpr UseTemplate useTemplate{"CommonLivesPopup"};
    Ref<Image> heartIcon;
    Ref<Label> headerTxt, timerTxt, livesCountTxt;
    Ref<Btn> okBtn;
    FIELDS_ON(LivesPopup, heartIcon, headerTxt, timerTxt, livesCountTxt, okBtn)
    CommonLivesPopup& Init(App& newApp, ExtraPanelProvider* extraPanelProvider);

protected:
    bool UpdateValues() override;
};

// Shown if the player has all lives, or unlimited ones for a time.
class MaxLivesPopup : public LivesPopup {
public:
    static constexpr UseTemplate useTemplate{"MaxLivesPopup"};
    Ref<Image> heartIcon;
    Ref<Label> headerTxt, infinityHeaderTxt, timerTxt;
    Ref<Btn> okBtn;
    FIELDS_ON(LivesPopup, heartIcon, headerTxt, infinityHeaderTxt, timerTxt, okBtn)
    MaxLivesPopup& Init(App& newApp, ExtraPanelProvider* extraPanelProvider);

protected:
    void BeforeFirstShow() override;
    bool UpdateValues() override;

private:
    bool isUnlimited = false;
};

// Shown if no life is left: the player can wait for the next one, or refill all lives for coins. It closes as soon as there is a life.
class NoLivesPopup : public LivesPopup {
public:
    static constexpr UseTemplate useTemplate{"NoLivesPopup"};
    static constexpr const char* offerId = "live1ShopOffer";
    Ref<Image> heartIcon;
    Ref<Label> headerTxt, timeToNextTxt, priceTxt;
    Ref<Btn> replenishBtn;
    Ref<CoinsPane> coinsPane;
    FIELDS_ON(LivesPopup, heartIcon, headerTxt, timeToNextTxt, priceTxt, replenishBtn, coinsPane)
    NoLivesPopup& Init(App& newApp, ExtraPanelProvider* extraPanelProvider);

protected:
    bool UpdateValues() override;

private:
    void BuyLives();
};
