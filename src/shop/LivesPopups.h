#pragma once
#include "ui/screens/CommonPopup.h"
#include "ui/widgets/Panes.h"

class TextId0;
class TextId1;
struct ExtraPanelProvider;

// What the three popups about lives share: the active town's hearts, what explains wooden ones, and a panel beside them.
class LivesPopup : public CommonPopup {
public:
    Ref<Btn> infoBtn, closeBtn;
    Ref<RectTransform> extraRightPanelContainer;
    FIELDS_ON(CommonPopup, infoBtn, closeBtn, extraRightPanelContainer)

protected:
    void Fill(App& newApp, ExtraPanelProvider* extraPanelProvider);
    void BeforeFirstShow() override;
    virtual bool UpdateValues() = 0;                    // each second; false: there is nothing left to count
    std::string HeartLook(const std::string& look) const;
    void SetHeader(Label& label, const TextId0& common, const TextId1& wooden) const;
    PlayerLives::TimeContext Lives() const;
    App* app = nullptr;

private:
    void Refresh();
};

// Some lives are left.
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

// All lives are there, or they are unlimited for a time.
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

// No life is left: wait, or refill them for coins. It closes with the first life that comes back.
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
