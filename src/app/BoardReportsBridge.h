#pragma once
#include "match3/board/BoardWorld.h"
#include "ui/App.h"

// The level being played reports in the board's own words; here analytics and offers hear of it.
class BoardReportsBridge : public BoardReports {
public:
    explicit BoardReportsBridge(App& app) : app(app) {}
    void BoosterSpent(BoosterId id) override { app.stats.OnItemSpend(EnumName(id), 1); }
    void TrickSpent(TrickId id) override { app.stats.OnItemSpend(EnumName(id), 1); }
    void LevelWon(const GameStatistics&) override { app.stats.OnLevelWin(); }
    void LevelLost(const GameStatistics&) override { app.stats.OnLevelLoss(); }
    void Inventory() override { app.stats.OnInventory(); }
    void OfferMoment(const std::string& marker) override { app.duvade.TrackGameplayMarker(marker); }

private:
    App& app;
};
