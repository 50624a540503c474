#pragma once
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/services/LiveEventsInfo.h"
#include "ui/widgets/Btn.h"
#include "ui/widgets/ExtraPanel.h"

// For a limited time the second town has its own lives, shown as wooden hearts. An A/B test decides which players get them; at present
// nobody does (AbTestModule::CanActivateWoodenLives).
class WoodenLives : public WoodenLivesModule, public ExtraPanelProvider {
public:
    static constexpr const char* endDateKey = "WoodenLives_EndDate"; // a preference, as an ISO date
    explicit WoodenLives(App& app);

    bool IsActive() const override { return isActive; }
    bool IsVisible() const override;
    bool CanShowPopup() const override;
    void UpdateActiveState(DateTime now) override; // call when the town opens
    CommonPopup* MaybeShowStartPopup(App& app) override;
    CommonPopup* CreateInfoScreen(App& app) override;
    ExtraPanelProvider* SidePanel() override { return this; }
    ExtraPanel* CreateExtraPanel(Transform& parent) override; // shows the lives of the town that the player isn't in

    DateTime EndDate() const { return endDate; }
    void SaveEndDate(DateTime date);
    void GuiAdm();

private:
    App& app;
    DateTime endDate;
    bool isActive = false;
    std::string endDateInput;
};

class WoodenLivesStartPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"WoodenLivesStartPopup"};
    Ref<Label> timerTxt;
    Ref<Btn> continueBtn, closeBtn;
    FIELDS_ON(CommonPopup, timerTxt, continueBtn, closeBtn)
    WoodenLivesStartPopup& Init(App& newApp, DateTime newEndDate);

protected:
    void BeforeFirstShow() override;

private:
    void UpdateTimer();
    App* app = nullptr;
    DateTime endDate;
};

// Explains the two kinds of lives: red hearts for the first town, wooden ones for the second.
class WoodenLivesInfoScreen : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"WoodenLivesInfoScreen"};
    Ref<Btn> selfBtn;
    FIELDS_ON(CommonPopup, selfBtn)
    WoodenLivesInfoScreen& Init();
};

// A panel beside the popups about lives. It shows how many lives the other town has, and takes the player to that town.
class WoodenLivesPanel : public ExtraPanel {
public:
    static constexpr UseTemplate useTemplate{"WoodenLivesPanel"};
    Ref<Label> descriptionTxt, livesCountTxt, timerForNextLiveTxt, testTimer;
    Ref<Image> heartIcon;
    Ref<SceneObject> infinityIcon;
    Ref<Btn> goBtn;
    FIELDS(descriptionTxt, livesCountTxt, timerForNextLiveTxt, testTimer, heartIcon, infinityIcon, goBtn)
    WoodenLivesPanel& Init(App& newApp, int newTownId, DateTime newEndDate);
    void PostInit() override;

private:
    void UpdateState();
    void Go();
    App* app = nullptr;
    int townId = 0;
    DateTime endDate;
};
