#pragma once
#include "match3/screens/BoosterPanel.h"
#include "match3/screens/TasksPanel.h"
#include "ui/screens/CommonPopup.h"
#include "ui/widgets/Panes.h"
#include "ui/widgets/SmallViews.h"

// Stands on a material's picture: how much of it the house under repair has. Hidden when the house needs none.
struct HouseNeed : Component {
    Ref<Label> count;
    Ref<SceneObject> plate, done;                       // `done` takes the plate's place once the last win has brought all of it
    FIELDS(count, plate, done)
    void Init(const App& app, ItemId material, int wonNow = 0);
};

// How hard a level is: it hangs below the ribbon and needs room there.
struct HardnessPlate : Component {
    float raisesRibbon = 0;
    std::vector<Vec2> lowers;                           // whatever stands above x, by y; from the top down
    FIELDS(raisesRibbon, lowers)
};

// Before a level: what it asks for, which boosters to take along, and which materials it can bring for the town.
class LevelPopup : public CommonPopup {
public:
    Ref<Label> levelNumber, hardness, title;            // the building's own count; how hard it is; the building, on the ribbon
    Ref<TasksPanel> taskPanel;
    Ref<BoosterPanel> boosterPanel;
    std::vector<Ref<Image>> materials;
    std::vector<Ref<HouseNeed>> needs;                  // one on each material
    Ref<SceneObject> crown;                             // the level counts for the event of first tries
    Ref<SceneObject> startIcon, tooltip;                // of an event that gives a chest for the level, and what a tap on it tells
    Optional<ComixPane> tutor;                          // greets who plays from the town for the first time
    Ref<Btn> playBtn, closeBtn;
    FIELDS_ON(CommonPopup, levelNumber, hardness, title, taskPanel, boosterPanel, materials, needs, crown, startIcon, tooltip, tutor,
              playBtn, closeBtn)
    Listeners<> onPlay;                                 // called at the tap, before the popup has closed

    void Show(Callback onComplete = {}) override;

protected:
    void Fill(App& newApp, int newBuildingId, std::shared_ptr<const LevelStructure> newLevel);     // null: the building's own level
    virtual void OnCloseClicked() { HideAndClose(); }
    void OnPlayClicked();
    App* app = nullptr;
    std::shared_ptr<const LevelStructure> level;

private:
    void MakeRoomForHardness();
    void ShowChests();
    int buildingId = 0, sagaLoop = 0;
};

// The same after a lost game, still beside the board.
class RetryMatch3Popup : public LevelPopup {
public:
    static constexpr UseTemplate useTemplate{"RetryMatch3Popup"};
    Ref<LivesPane> livesPane;                           // what the defeat has left
    FIELDS_ON(LevelPopup, livesPane)
    RetryMatch3Popup& Init(App& newApp, int buildingId, std::shared_ptr<const LevelStructure> level = nullptr);
    void SayThatNoMoveWasLeft();                        // in place of the level's number

protected:
    void OnCloseClicked() override;
};
