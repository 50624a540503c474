#pragma once
#include "level/Match3MainUI.h"
#include "match3/board/BoardContext.h"
#include "ui/App.h"
#include "ui/screens/CommonPopup.h"
#include "ui/services/Offers.h"
#include "ui/services/Reports.h"

// Passes the board's reports on to analytics and offers.
class BoardReportsBridge : public BoardReports {
public:
    explicit BoardReportsBridge(App& app) : app(app) {}
    void BoosterSpent(BoosterId id) override { app.Get<StatsModule>().OnItemSpend(EnumName(id), 1); }
    void TrickSpent(TrickId id) override { app.Get<StatsModule>().OnItemSpend(EnumName(id), 1); }
    void LevelWon(const GameStatistics&) override { app.Get<StatsModule>().OnLevelWin(); }
    void LevelLost(const GameStatistics&) override { app.Get<StatsModule>().OnLevelLoss(); }
    void Inventory() override { app.Get<StatsModule>().OnInventory(); }
    void OfferMoment(const std::string& marker) override {
        // LevelPopup has already reported "startGame" to the offers module, before the level was loaded. The board repeats it
        // after the level's tutorial, or immediately if there is none. Only then is the offer shown.
        if (marker != "startGame") return app.Get<DuvadeModule>().TrackGameplayMarker(marker);
        if (auto* ui = UiManager::GetUI<Match3MainUI>()) ui->taskManager.EnqueueNullable(app.Get<DuvadeModule>().CreateOfferPopup(marker));
    }

private:
    App& app;
};
