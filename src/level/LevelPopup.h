#pragma once
#include "level/BoosterPanel.h"
#include "level/TasksPanel.h"
#include "ui/screens/CommonPopup.h"
#include "ui/widgets/Panes.h"
#include "ui/widgets/SmallViews.h"

// Shows on a material's picture how much of it the player has for the house under repair. Hidden if the house doesn't need any.
struct HouseNeed : Component {
    Ref<Label> count;
    Ref<SceneObject> plate, done; // `done` replaces the plate if the last win has completed the amount
    FIELDS(count, plate, done)
    void Init(const App& app, ItemId material, int wonNow = 0);
};

// Shows how hard a level is. It is below the ribbon, and the other parts of the popup must make room for it.
struct HardnessPlate : Component {
    float raisesRibbon = 0;
    // Each entry lowers the parts above height x by y. Only the first entry that applies counts, so the largest x comes first.
    std::vector<Vec2> lowers;
    FIELDS(raisesRibbon, lowers)
};

// The popup before a level: its goals, the boosters to take along, and the materials that it can bring for the town.
class LevelPopup : public CommonPopup {
public:
    // levelNumber is the level's number within the building. hardness says how hard the level is. title is the building's name.
    Ref<Label> levelNumber, hardness, title;
    Ref<TasksPanel> taskPanel;
    Ref<BoosterPanel> boosterPanel;
    std::vector<Ref<Image>> materials;
    std::vector<Ref<HouseNeed>> needs;   // one on each material
    Ref<SceneObject> crown;              // visible if a win at the first attempt gives a crown in a live event
    Ref<SceneObject> startIcon, tooltip; // the chest of an event, and the text that a tap on it shows
    Optional<ComixPane> tutor;           // speaks before the first level that is started in the town
    Ref<Btn> playBtn, closeBtn;
    FIELDS_ON(CommonPopup, levelNumber, hardness, title, taskPanel, boosterPanel, materials, needs, crown, startIcon, tooltip, tutor,
              playBtn, closeBtn)
    Listeners<> onPlay; // called at the tap, before the popup has closed

    void Show(Callback onComplete = {}) override;

protected:
    void Fill(App& newApp, int newBuildingId, std::shared_ptr<const LevelStructure> newLevel); // newLevel null: the building's level
    virtual void OnCloseClicked() { HideAndClose(); }
    void OnPlayClicked();
    App* app = nullptr;
    std::shared_ptr<const LevelStructure> level;

private:
    void MakeRoomForHardness();
    void ShowChests();
    int buildingId = 0, sagaLoop = 0;
};

// The popup with which the player can try a lost level again. The board is still there.
class RetryMatch3Popup : public LevelPopup {
public:
    static constexpr UseTemplate useTemplate{"RetryMatch3Popup"};
    Ref<LivesPane> livesPane; // the lives that are left after the defeat
    FIELDS_ON(LevelPopup, livesPane)
    RetryMatch3Popup& Init(App& newApp, int buildingId, std::shared_ptr<const LevelStructure> level = nullptr);
    void SayThatNoMoveWasLeft(); // shown in place of the level's number

protected:
    void OnCloseClicked() override;
};
