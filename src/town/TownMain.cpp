#include "town/TownMain.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/TownCommands.h"
#include "match3/board/GameStatistics.h"
#include "ui/App.h"
#include "ui/screens/Templates.h"
#include "ui/services/Developers.h"
#include "ui/services/Offers.h"
#include "ui/services/People.h"
#include "ui/services/Reports.h"
#include "ui/services/Rooms.h"
#include "ui/services/Shop.h"
#include "ui/widgets/TownBtn.h"

static const Log logger = Log::create<TownMain>();

void TownMain::OnCreated() {
    townManager = ResourcesHelper::FindFirstComponentBehaviourOnScene<TownManager>();
    if (!townManager) throw InvalidOperationError("TownManager is not found on scene");
    ShowTownScene(false);
}
void TownMain::OnDestroyed() {
    if (app) app->Register(std::make_shared<TownScreen>());
}
void TownMain::ShowTownScene(bool show) {
    townManager->object->SetActive(show);
    object->SetActive(show);
}

// ---- set-up

Pending<> TownMain::LoadResources(App& newApp) {
    logger.info("LoadResources");
    app = &newApp;
    CompletionSource<> done;
    townManager->InitAppAndUpdateBuildingStates(*app, [done]() mutable { done.Set(); });
    return done.Get();
}

Pending<> TownMain::InitAndShow(App& newApp, const TownOpenConfig& config) {
    logger.info("InitAndShow");
    app = &newApp;
    openConfig = config;
    app->Register<TownScreen>(*this);
    ShowTownScene(true);
    InitTaskManager();
    app->Get<WoodenLivesModule>().UpdateActiveState(ServerTime::GetUtcNow());
    InitTownManager();
    InitButtons();
    PlaceCamera();
    PreloadSomeLevels();
    CompletionSource<> done;
    townManager->InitBuildingsAndRegions([done]() mutable { done.Set(); });
    checkAutoTasks = true;
    ShowUI(false, false); // the buttons stay hidden until nothing more opens by itself
    app->Get<IgSocialModule>().MaybeCreateShortcutOrSubscribeBot();
    return done.Get();
}

void TownMain::InitTaskManager() {
    taskManager.onStartQueue.Add(this, [this](auto&) { ShowUI(false); });
    taskManager.onSwitchTask.Add(this, [this](auto&, auto&) { ShowUI(false); });
    taskManager.onEndQueue.Add(this, [this](auto&) {
        if (!checkAutoTasks) ShowUI(true); // otherwise the buttons appear once nothing more opens by itself
    });
}
void TownMain::ShowUI(bool show, bool anim) {
    if (activityStopped && show) return; // the player is leaving the town
    isUiShown = show;
    if (admBg) admBg->SetActive(isAdmExpanded && isUiShown);
    moveOffScreenGroup->Show(show, anim);
    moveOffScreenGroup->object->GetOrAdd<CanvasGroup>().interactable = show; // so that two quick taps open only one thing
    townManager->SetInteractable(show);
    townManager->ShowArrowToNextBuilding(show); // hidden with the buttons: a lesson may point to something else
}

void TownMain::InitButtons() {
    livesPane->Init(*app);
    livesPane->onClick.Add(this, [this] {
        // The developer overlay would cover the popup.
        if (!isAdmExpanded) taskManager.Enqueue(livesPane->InitTemplateOnClick());
    });
    coinsPane->Init(*app, app->Get<Shop>().HasBank());
    coinsPane->onClick.Add(this, [this] { taskManager.EnqueueNullable(app->Get<Shop>().MaybeOpenBank(*app, coinsPane.get())); });
    fullScreenBtn->Init(*app);
    settingsBtn->onClick.Add(this, [this] { taskManager.EnqueueNullable(app->Get<ProfilePopups>().CreateSettings(*app)); });
    playBtn->onClick.Add(this, [this] { townManager->FocusAndClickOnFirstBrokenBuilding(); });
    trainBtn->onClick.Add(this, [this] { OnTrainBtn("trainBtnClick"); });
    trainBtn->object->SetActive(IsTravelingAvailable());
    ShowRoomDecorBtn();
    roomDecorBtn->onClick.Add(this, [this] { OpenRoomList(); });

    auto& console = app->Get<DevConsole>();
    isAdm = app->Get<AdmModule>().IsAdm();
    admBtn->object->SetActive(isAdm);
    admBtn->onClick.Add(this, [this, &console] {
        // This button stays visible while all others are hidden, so it can also be tapped while the town is busy.
        if (!taskManager.IsBusy()) console.Open(*app, taskManager, [this] { UpdateTown(); }, [this] { UpdateTownFull(); });
    });
    console.AddCheatPane(*app, *transform);

    // An error in another feature's buttons must not keep the town from opening.
    auto& liveEvents = app->Get<LiveEventsInfo>();
    TryToOpen([&] { liveEvents.AddWheelBtn(*app, taskManager, *eventRightButtonsPane); });
    eventHub = liveEvents.AddHub(*app, *this, taskManager, *eventLeftButtonsPane, *eventRightButtonsPane, false);
    TryToOpen([&] { app->Get<DuvadeModule>().InitTownMain(*eventRightButtonsPane, taskManager); });
}

void TownMain::ShowRoomDecorBtn() {
    if (!RoomDecors::IsFirstRoomAvailable(app->player())) return roomDecorBtn->object->SetActive(false);
    if (roomDecorBtn->object->IsActive()) return roomDecorBtn->UpdateState();
    roomDecorBtn->object->SetActive(true);
    roomDecorBtn->Init(*app);
}
void TownMain::OpenRoomList() {
    tutorialShade->UnShadeIfAny();
    taskManager.EnqueueNullable(app->Get<Rooms>().CreateRoomList(*app));
}

void TownMain::InitTownManager() {
    townManager->Init(*app);
    comix.emplace(*app, *townManager);
    townManager->onLockedBuildingClick.Add(this, [this](auto& building) { taskManager.Enqueue(OnLockedBuildingTask(building.id)); });
    townManager->onBrokenBuildingClick.Add(this, [this](auto& building) { taskManager.Enqueue(OnBrokenBuildingTask(building.id)); });
    townManager->onAvailableBuildingClick.Add(
        this, [this](auto& building) { taskManager.EnqueueNullable(OnAvailableBuildingTask(building.id)); });
    townManager->onPointOfInterestClick.Add(this, [this](auto& point) {
        if (point.id == PointOfInterestId::train) OnTrainBtn("trainObjClick");
    });
}

// Moves the camera to the house where the player continues, before the town is visible. After a win, that house's popup opens by itself.
void TownMain::PlaceCamera() {
    const Player& player = app->player();
    auto& played = openConfig.lastLevelStats;
    int buildingId = played && played->start.buildingId ? *played->start.buildingId
                                                        : player.buildings.GetBuildingWithMaxAssignedLevelId(townManager->townId).id;
    if (auto next = townManager->GetBuildingToOpenPopupAfterWin(buildingId)) buildingId = next->id;
    townManager->lastBuildingId = buildingId;
    const bool isForComix = player.CampaignProgress() == 1; // the town's first story begins here, and mustn't move the camera
    if (townManager->Buildings().contains(buildingId)) townManager->CameraToBuildingTask(buildingId, true, isForComix)->StartTask();
}

// Loads the player's next level and the levels that houses already have, so that the first tap on a house doesn't have to wait.
void TownMain::PreloadSomeLevels() {
    const Player& player = app->player();
    for (int levelNum : player.buildings.GetWithAlreadyAssignedLevels()) app->levels->GetLevelStructure(levelNum);
    app->levels->GetLevelStructure(player.levels.NextLevelNumber());
}

void TownMain::StopTownActivity() {
    checkAutoTasks = false;
    activityStopped = true;
}
void TownMain::UpdateTown() {
    for (auto& pane : {eventLeftButtonsPane, eventRightButtonsPane}) pane->UpdateButtonStates();
    trainBtn->object->SetActive(IsTravelingAvailable());
    ShowRoomDecorBtn();
    if (eventHub) eventHub->UpdateFromAdm();
    townManager->InitBuildingsAndRegions({});
    checkAutoTasks = true;
}

void TownMain::UpdateTownFull() {
    skippedTasks.clear();
    app->Get<SessionHints>() = {};
    UpdateTown();
}

// ---- the other town

bool TownMain::IsTravelingAvailable() const {
    const PlayerBuilding* last = app ? app->player().buildings.GetMaxAvailable(app->player().ActiveTownId()) : nullptr;
    return last && last->id > 5;
}
void TownMain::OnTrainBtn(const std::string& buttonId) {
    if (!IsTravelingAvailable() || activityStopped) return;
    Travel(townManager->townId == TownInfos::firstTownId ? TownInfos::secondTownId : TownInfos::firstTownId);
    app->Get<StatsModule>().TrackClickEvent(buttonId, 1);
}
void TownMain::Travel(int townId) {
    StopTownActivity();
    app->commands->ExecuteOrFail(SetActiveTownCommand{townId});
    app->flow->GoToTownByTrain();
}
