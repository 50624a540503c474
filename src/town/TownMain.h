#pragma once
#include "town/RoomDecorBtn.h"
#include "town/buildings/BuildingPopups.h"
#include "town/scene/TownManager.h"
#include "town/story/TownComix.h"
#include "town/story/TutorialShade.h"
#include "ui/adm/AdmBg.h"
#include "ui/services/Flow.h"
#include "ui/services/LiveEventsInfo.h"
#include "ui/services/Town.h"
#include "ui/tasks/UITaskManager.h"
#include "ui/widgets/Panes.h"
#include "ui/widgets/TownBtn.h"

// Hints that are shown once per start of the game, however often the player comes to town.
struct SessionHints {
    bool wayToRoomsWasShown = false;
    bool lifeWasLost = false; // the game was last closed in the middle of a level, which cost a life; the player hasn't been told yet
};

// The town's screen: counters and buttons over the map, the popups that open by a tap on a house, and those that open by themselves. Only
// one thing is open at a time: while the queue is busy, the buttons are hidden and the houses take no taps.
class TownMain : public Component, public TownScreen {
public:
    static constexpr UseTemplate useTemplate{"TownMain"};
    Ref<MoveOffScreenGroup> moveOffScreenGroup;
    Ref<FlyTextAnimator> flyText;
    Ref<LivesPane> livesPane;
    Ref<CoinsPane> coinsPane;
    Ref<FullScreenBtn> fullScreenBtn;
    Ref<Btn> settingsBtn, playBtn, trainBtn, admBtn;
    Ref<RoomDecorBtn> roomDecorBtn;
    Ref<EventButtonsPane> eventLeftButtonsPane, eventRightButtonsPane;
    Ref<TutorialShade> tutorialShade;
    FIELDS(moveOffScreenGroup, flyText, livesPane, coinsPane, fullScreenBtn, settingsBtn, playBtn, trainBtn, admBtn, roomDecorBtn,
           eventLeftButtonsPane, eventRightButtonsPane, tutorialShade)

    Pending<> LoadResources(App& newApp);                                  // done when all houses have loaded; the town stays hidden
    Pending<> InitAndShow(App& newApp, const TownOpenConfig& config = {}); // shows the town; done when all houses have loaded
    void StopTownActivity();                                               // call when the player leaves the town: nothing more opens
    void UpdateTown(); // call when something outside the town has changed the player's state
    // Like UpdateTown, but for when another player may have been loaded. Things that are shown only once may appear again.
    void UpdateTownFull();

    void OpenBuildingAvailablePopup(int buildingId) override { taskManager.EnqueueNullable(OnAvailableBuildingTask(buildingId)); }
    void CreateAndStartFlyText(const FlyText& data) override { flyText->PlayFlyTextAnim(data); }
    bool IsQuiet() const override { return !IsBusy(); }
    void RecheckTasks() override { checkAutoTasks = !activityStopped; }

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;
    void OnGui() override;

    TownManager& Manager() const { return *townManager; }
    bool IsBusy() const { return taskManager.IsBusy() || checkAutoTasks || activityStopped; } // something is open, or may still open
    UITaskManager taskManager{*this};

private:
    // ---- TownMain.cpp
    void ShowTownScene(bool show);
    void ShowUI(bool show, bool anim = true);
    void InitTaskManager();
    void InitButtons();
    void ShowRoomDecorBtn();
    void OpenRoomList();
    void InitTownManager();
    void PlaceCamera();
    void PreloadSomeLevels();
    bool IsTravelingAvailable() const;
    void OnTrainBtn(const std::string& buttonId);
    void Travel(int townId);

    // ---- TownBuildings.cpp: popups and restoration of houses
    UITaskRef OnLockedBuildingTask(int buildingId);
    UITaskRef OnBrokenBuildingTask(int buildingId);
    UITaskRef OnAvailableBuildingTask(int buildingId);
    void RestoreBuilding(int buildingId);

    // ---- TownAutoTasks.cpp: popups and stories that open by themselves
    struct AutoTask;
    static const std::vector<AutoTask>& AutoTasks();
    void RunAutoTasksLoop();
    UITaskRef MakeTask(const AutoTask& maker);
    bool MayTellStories() const;
    UITaskRef MaybeShowComixTask();
    UITaskRef MaybeShowDailyGift();
    UITaskRef MaybeOpenConfigTask();
    UITaskRef MaybeShowNoLives();
    UITaskRef MaybeShowWoodenLivesPopup();
    UITaskRef MaybeShowRoomDecorTutorialTask();
    UITaskRef MaybeShowFirstTutorialTask();
    UITaskRef MaybeShowTownIntroTutorialTask();
    UITaskRef MaybeShowNextTownComixTask();
    UITaskRef MaybeShowBackToFirstTownComixTask();
    UITaskRef MaybeOpenRegionTask();
    UITaskRef MaybeShowBrokenHouseComixTask();
    UITaskRef MaybeOpenGiftLink();
    UITaskRef MaybeOpenDuvadeOffer();
    UITaskRef MaybeOpenOwedOffer();
    UITaskRef MaybeOpenEventPopup();
    UITaskRef MaybeOpenHousePopupAfterWinTask();
    UITaskRef MaybeShowAppUpdateRewardTask();
    UITaskRef MaybeShowAppRateUsTask();
    UITaskRef MaybeShowPlayerReturnTask();
    UITaskRef MaybeShowLoginRewardTask();

    App* app = nullptr;
    Ref<TownManager> townManager;
    std::optional<TownComix> comix;
    Ref<EventHub> eventHub;
    TownOpenConfig openConfig;
    bool checkAutoTasks = false, activityStopped = false;
    bool isUiShown = true;
    bool maybeOpenHousePopupAfterWin = true; // false as soon as something more important was shown
    // Tasks that don't run again: they have failed, or appear only once and were shown already. UpdateTownFull clears the list.
    std::vector<const AutoTask*> skippedTasks;

    bool isAdm = false, isAdmExpanded = false; // whether the player may open the developer overlay; whether it is open
    Ref<AdmBg> admBg;
    GUIScale guiScale = GUIScale::Default;
};
