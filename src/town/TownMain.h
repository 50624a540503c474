#pragma once
#include "match3/board/GameStatistics.h"
#include "match3/screens/LevelPopup.h"
#include "ui/services/Flow.h"
#include "ui/services/LiveEvents.h"
#include "ui/tasks/UITaskManager.h"
#include "ui/widgets/Panes.h"

// The next level of a building.
class BuildingAvailablePopup : public LevelPopup {
public:
    static constexpr UseTemplate useTemplate{"BuildingAvailablePopup"};
    BuildingAvailablePopup& Init(App& newApp, int buildingId);
};

// The town's screen: lives, coins, and the way to the next level.
class TownMain : public Component {
public:
    int townId = 1;
    Ref<LivesPane> livesPane;
    Ref<CoinsPane> coinsPane;
    Ref<Btn> playBtn;
    Ref<Label> levelTxt;
    Ref<Image> logo;
    Ref<SceneObject> mila;
    Ref<Btn> admBtn;                                                // the developers' console
    FIELDS(townId, livesPane, coinsPane, playBtn, levelTxt, logo, mila, admBtn)

    void InitAndShow(App& newApp, const TownOpenConfig& config = {});
    bool OpenBuildingAvailablePopup(int buildingId);                // false: there is no further level
    void OnUpdate() override;

    UITaskManager taskManager{*this};

private:
    void ShowNextLevel();
    App* app = nullptr;
    bool offersLevel = false;                                       // one was just won: the next one presents itself
    Ref<EventHub> hub;
    bool opensByItself = true;                                      // what wants to be seen comes first, one after the other
};
