#include "app/Game.h"
#include "app/BackKey.h"
#include "app/Features.h"
#include "app/ShellPopups.h"
#include "app/StartScreens.h"
#include "app/States.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/draw/Window.h"
#include "engine/files/Files.h"
#include "engine/overlay/Gui.h"
#include "engine/scene/World.h"
#include "foundation/BuildInfo.h"
#include "foundation/GameSettings.h"
#include "foundation/Log.h"
#include "foundation/OneBooleanFile.h"
#include "foundation/Singletons.h"
#include "tutorial/TutorialEvents.h"
#include "tutorial/TutorialMatch3.h"
#include "ui/events/UIEvents.h"
#include "ui/helpers/RequiredContent.h"
#include "ui/nls/NLS.h"
#include "ui/services/Lessons.h"
#include "ui/services/LiveEventsInfo.h"
#include "ui/services/Town.h"
#include "ui/sound/Sounds.h"

static const Log logger = Log::create<Game>();

// Whether a popup or a screen, such as the start screen, waits for a tap. They are at the top of the scene.
static bool IsPopupOpen() {
    return std::ranges::any_of(World::Roots(), [](const Transform* root) {
        const auto* popup = root->object->Get<BasePopup>();
        return popup && popup->State() == UITaskState::running;
    });
}

Game::Game(StatsModule* listener)
    : stats(listener ? *listener : ownStats),
      save(Files::DataFolder(), *this),
      http(Files::DataFolder()),
      sync(platform, Files::DataFolder(), save, http),
      remoteContent(Files::DataFolder()),
      boardPlayer(context, [this] { return adm.IsAdm(); }),
      boardCommands(context, changes, commands, commandsOld, [this] { GoToTown(GameCore::Instance().Statistics); }) {
    platform.isDev = platform.isDev || AdmModule::isDeveloperRun;
    // `isEditor` also shows developers the sale (`vkSale`) that is only for players in one social network.
    platform.isEditor = platform.isEditor || AdmModule::isDeveloperRun;
    platform.isZqEditorOnly = platform.isZqEditorOnly || AdmModule::isEditorRun;
    Gui::SetDeveloper([this] { return platform.isZqEditorOnly || adm.IsAdm(); });
    Engine::HalveFrameRateWhile([this] {
        const bool waitsForMove = GameCore::IsMatch3() && GameCore::Instance().InputManager.IsInputAllowed();
        return waitsForMove || IsPopupOpen() || app.Get<TownScreen>().IsQuiet();
    });
    app.Register<AppSignals>(signals);
    app.Register<AdmModule>(adm);
    app.Register<AdmShell>(admShell);
    app.Register<AbTestModule>(abTest);
    app.Register<StatsModule>(stats);
    app.Register<ShellTasks>(std::make_shared<ShellPopups>());
    if (!listener) ownStats.SetApp(app);
    Features::RegisterServices(app);
    screens.wonRewards = [this] { return boardCommands.WonRewards(); };
    screens.startTutorial = [this](GameCore& core) {
        TutorialStartTriggerEvent::Fire(LessonStartTriggerEvent::levelStart);
        if (app.Get<TutorialModule>().IsBusy()) return;
        const CampaignLevel* level = levels.FindLesson(core.LevelStructure.LevelId);
        if (level) Templates::Create<TutorialMatch3>().Initialize(app, core, level->lesson, level->lessonTexts);
        else core.OnTutorialFinished();
    };
}
Game::~Game() {
    Gui::SetDeveloper({});
    Engine::HalveFrameRateWhile({});
    fsm.Stop();
}

void Game::Start() {
    const auto build = BuildInfo::Read();
    logger.info(fmt::format("Version {}, build {}", GameSettings::Get().version.ToString(),
                            build ? build->branchName + ":" + build->buildNum : "of a developer"));
    // Tells the social network's page that progress is also stored on the game server.
    if (platform.isSocialNetwork && sync.HasServer()) Device::NotifyPage("synced", "true");
    logger.info("StaticInit started");
    Singletons::Reset();
    Addrs::SetConnectionErrorPopup([](std::function<void()> onRetry) {
        MessagePopup::ShowNow("connection.error.title", "connection.error.text", "connection.error.retry_btn", std::move(onRetry));
    });
    Addrs::SetDamagedPopup([](std::function<void()> onRetry) {
        MessagePopup::ShowNow("saveNotice.unreadable.title", "connection.damaged", "connection.error.retry_btn", std::move(onRetry));
    });
    UiManager::Init();
    SceneObject& object = SceneObject::New("GameLoop");
    object.KeepAcrossScenes();
    auto& loop = object.Add<GameLoop>();
    loop.game = this;
    object.Add<BackKey>().game = this;
    Window::OnFocusChanged().Add(&loop,
                                 [this, &loop](bool hasFocus) { stats.OnAppActivity("focus", loop.hasFocus = hasFocus, loop.isPaused); });
    Window::OnPauseChanged().Add(&loop,
                                 [this, &loop](bool isPaused) { stats.OnAppActivity("pause", loop.hasFocus, loop.isPaused = isPaused); });
    if (platform.isRuSocial) NLS::SetLang(Lang::ru); // Russian until the player's own language is known
    else if (const Player* here = sync.LocalPlayer()) NLS::SetLang(here->lang);
    logger.info("App created");
    ShowLoadingScreen();
    fsm.Go<PlayerLoadingState>(*this);
}

// ---- calls from lower layers

void Game::OnSaveError(SaveError kind, const std::string&) {
    if (kind == SaveError::unreadable) hasDamagedSave = true; // OnPlayerLoaded reports it, unless the game server has the progress
    else MessagePopup::ShowNow("saveNotice.title", "saveNotice." + EnumName(kind), "universal.okBtn");
}
void Game::SetLang(Lang lang) {
    NLS::SetLang(lang);
    UIEventManager::OnEvent(UIEventChangeLang());
}

// ---- from screen to screen

void Game::OnPlayerLoaded(InitialLoadResult loaded) {
    if (hasDamagedSave && loaded.firstStart)
        MessagePopup::ShowNow("saveNotice.unreadable.title", "saveNotice.unreadable", "universal.okBtn");
    playerProxy.SetPlayer(std::move(loaded.player));
    changes.BeginJournal(sync.HasServer());
    sync.SetApp(context, commands, changes);
    sync.onLateAnswer = [this](const InitLoadData& data) {
        if (data.afterUpdate) {
            AppUpdateRewardPopup::SetAfterUpdate(*data.afterUpdate);
            app.Get<TownScreen>().RecheckTasks();
        }
        adm.Grant(data.developerTools);
    };
    sync.onOtherProgress = [] { MessagePopup::ShowNow("whichProgress.title", "whichProgress.another", "universal.okBtn"); };
    if (loaded.data) serverPayload = loaded.data->responsePayloadDto;
    adm.Grant(loaded.data ? loaded.data->developerTools : std::nullopt);
    abTest.OnPlayerLoaded();
    stats.UpdatePlayer();
    signals.PlayerInitializedInvoke();
}

// Shows the loading picture, with a warning for each switch that a developer may have forgotten.
void Game::ShowLoadingScreen(bool isByTrain) const {
    std::string warnings;
    if (OneBooleanFile(Files::DataFolder() + "/use-zero-player").Value()) warnings += "\nWARN: Using zero player";
    const BundleEventMetaMode events = app.Get<LiveEventsInfo>().GetBundleEventMetaMode();
    if (events != BundleEventMetaMode::prod)
        warnings += events == BundleEventMetaMode::dev ? "\nWARN: Using events-dev.json" : "\nWARN: Don't using events.json";
    if (remoteContent.GetMode() == RemoteContentManager::Mode::dev) warnings += "\nWARN: Using development content";
    using Style = AppLoadingScreen::Style;
    AppLoadingScreen::GetOrCreateAndShow(platform, isByTrain ? Style::TrainLoading : Style::AppLoading, warnings);
}
void Game::CloseStartScreens() {
    if (startScreen) startScreen->CloseRaw();
    startScreen = nullptr;
    AppLoadingScreen::Close();
}

// Ignores a second tap before the screen is covered, because the level of the first tap is already loading.
void Game::PlayLevel(StartLevel start) {
    if (!fsm.Get<ToMatch3LoaderState>() && !fsm.Get<SceneLoaderState>()) fsm.Go<ToMatch3LoaderState>(*this, std::move(start));
}
void Game::OpenLevelEditor() {
    if (!fsm.Get<SceneLoaderState>()) fsm.Go<SceneLoaderState>(*this, LevelEditorState::scene, std::make_unique<LevelEditorState>(*this));
}
void Game::GoToTown(std::shared_ptr<const GameStatistics> lastLevel) {
    if (fsm.Get<LevelEditorState>()) Sounds::SwitchMusic(Sounds::MusicTheme::mainTheme); // the editor has stopped the music
    fsm.Go<ToTownLoaderState>(*this, TownOpenConfig{.lastLevelStats = std::move(lastLevel)});
}

// Shows the picture of a train while the town loads. After a level, a curtain closes over the board instead, and the level's
// scene is removed behind it.
void Game::GoToTownByTrain() {
    using Transition = ToTownLoaderState::Transition;
    fsm.Go<ToTownLoaderState>(*this, TownOpenConfig{}, fsm.Get<Match3State>() ? Transition::curtain : Transition::train);
}
bool Game::IsLoading() const { return World::FindFirst<AppLoadingScreen>(); }
void Game::EnterRoom(const std::string& scene) {
    fsm.NextStateIf([](auto& state) { return dynamic_cast<const TownState*>(&state) != nullptr; },
                    [&] { return std::make_unique<ToRoomDecorState>(*this, scene); });
}
void Game::LeaveRoom(TownOpenConfig config) {
    fsm.NextStateIf([](auto& state) { return dynamic_cast<const RoomDecorGameState*>(&state) != nullptr; },
                    [&] { return std::make_unique<ToTownLoaderState>(*this, std::move(config)); });
}

std::unique_ptr<GameCore> Game::MakeLevel(const StartLevel& start) {
    BoardView* const views = World::FindFirst<BoardView>();
    if (start.reason == Match3GameReason::LevelEditor)
        return std::make_unique<GameCore>(BoardContext{.commands = &testPlay, .screens = &screens, .sounds = &boardSounds, .views = views},
                                          start, app.Get<AdmLevelEditor>().Levels());
    const BoardContext boardContext{.player = &boardPlayer,
                                    .commands = &boardCommands,
                                    .liveEvents = &boardEvents,
                                    .screens = &screens,
                                    .reports = &boardReports,
                                    .sounds = &boardSounds,
                                    .views = views};
    return std::make_unique<GameCore>(boardContext, start);
}

// ---- a test game from the level editor

void TestPlay::LeaveToEditor() {
    app.Get<AdmLevelEditor>().Open(app, GameCore::Instance().Started().level, GameCore::Instance().Statistics);
}
void TestPlay::PlayLevel(const LevelDto& level) { app.Get<AdmLevelEditor>().PlayLevel(app, level); }
