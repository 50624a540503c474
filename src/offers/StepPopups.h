#pragma once
#include <deque>
#include "engine/ui/ScrollView.h"
#include "offers/StepChain.h"
#include "offers/StepTab.h"
#include "ui/adm/AdmPane.h"
#include "ui/screens/CommonPopup.h"
#include "ui/widgets/TownBtn.h"

// The common part of the popups of gem fever and gem river. Both show a chain of offers, which the player takes one after the
// other. An offer is stored as taken before the popup shows it. The next one can't be taken before all tabs have appeared, or
// while goods of the last one are still flying.
class StepOfferPopup : public CommonPopup {
public:
    Ref<Btn> closeBtn;
    Ref<Label> timerTxt;
    Ref<RectTransform> offersParent;
    FIELDS_ON(CommonPopup, closeBtn, timerTxt, offersParent)
    void OnUpdate() override;
    void OnUiEvent(const UIEvent& event) override;
    void OnGui() override;

protected:
    void Fill(App& newApp, const BundleEventMeta& meta);
    void BeforeFirstShow() override;
    StepTab& AddTab(std::string_view path, Vec2 place);
    virtual bool MakeNext() = 0; // adds the next tab while the popup opens; false: there are no more
    virtual void MoveOn() = 0;   // moves the remaining tabs up, then calls OpenNextOffer
    void OpenNextOffer();
    virtual std::string GetPastText() const { return ""; } // shown instead of the time left when the event has ended
    App* app = nullptr;
    std::optional<StepChain> chain;
    std::deque<Ref<StepTab>> tabs; // the current one first
    double lastAppearsAt = 0;      // the time at which the newest tab will have its full size

private:
    void OnBuyClicked();
    void ShowReceived();
    void UpdateTimer();
    BundleEventMeta event;
    AdmPane admPane;
    bool allAppeared = false, isReceiveAnim = false;
};

// Cards on a rope that leaves the screen on the right.
class GemFeverPopup : public StepOfferPopup {
public:
    static constexpr UseTemplate useTemplate{"GemFeverScreen"};
    Ref<ScrollView> scrollView;
    FIELDS_ON(StepOfferPopup, scrollView)
    GemFeverPopup& Init(App& newApp, const BundleEventMeta& meta);

protected:
    bool MakeNext() override;
    void MoveOn() override;

private:
    void FitContent();
};

// Cards on the stones of a river, whose water reaches as far as the last card.
class GemRiverPopup : public StepOfferPopup {
public:
    static constexpr UseTemplate useTemplate{"GemRiverScreen"};
    std::vector<Ref<RectTransform>> offerPoints;
    std::vector<Ref<SceneObject>> arrows; // the first arrow leads to the second stone
    Ref<Image> upperWater, lowerWater;
    FIELDS_ON(StepOfferPopup, ("stone", offerPoints), ("arrow", arrows), upperWater, lowerWater)
    GemRiverPopup& Init(App& newApp, const BundleEventMeta& meta);

protected:
    bool MakeNext() override;
    void MoveOn() override;
    std::string GetPastText() const override;

private:
    Vec2 PlaceOf(size_t stone) const;
    void ShowRiver(float seconds);
    float riverShown = 0; // how far the water reaches along the river, from 0 to 1
};

// The button in town that opens gem fever or gem river. Its templates are GemFeverEventBtn and GemRiverEventBtn.
class StepOfferBtn : public EventBtn {
public:
    void Init(App& newApp, const BundleEventMeta& meta);

private:
    void UpdateBtn();
};
