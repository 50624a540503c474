#pragma once
#include "devconsole/StatsAdm.h"
#include "foundation/OneBooleanFile.h"
#include "player/state/Items.h"

// The console's tab for everything about the player.
class AdmMainTab : public AdmTab {
public:
    AdmMainTab(App& app, HideAdm hideAdm);
    std::string GetName() const override { return "Main"; }
    void OnGuiTab() override;

private:
    void GuiContentSource();
    void GuiCoins();
    void GuiLives();
    void GuiItems();
    void GuiCampaign();
    void GuiMaterials();
    void GuiDailyGift();
    void GuiRooms();
    void GuiPlayer();
    void GuiReset();
    void GuiTowns();
    void GuiTracking();
    void GuiBuildInfo();
    void SwitchToTown(int townId);
    const Player& player() const { return app.player(); }

    IntField nextLevelField{{}, 50}, firstPurchaseProgressField{"First purchase progress"};
    OneBooleanFile useZeroPlayer;
    AdmSection woodenLives;
    StatsAdm statsAdm;
    bool materialsOpened = false, showAbTests = false, showAnalytics = false;
    enum class Reset { no, asked, done } reset = Reset::no;
};
