#pragma once
#include "match3/screens/LevelPopup.h"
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
    Ref<LivesPane> livesPane;
    Ref<CoinsPane> coinsPane;
    Ref<Btn> playBtn;
    Ref<Label> levelTxt;
    Ref<Image> logo;
    FIELDS(livesPane, coinsPane, playBtn, levelTxt, logo)

    void Init(App& newApp);
    bool OpenBuildingAvailablePopup(int buildingId);    // false: there is no further level

    UITaskManager taskManager{*this};

private:
    App* app = nullptr;
};
