#pragma once
#include "analytics/StatsModuleImpl.h"
#include "app/AdmShellImpl.h"
#include "app/BoardReportsBridge.h"
#include "app/CampaignLevels.h"
#include "app/Fsm.h"
#include "app/PlayerRights.h"
#include "app/RemoteContentManager.h"
#include "commands/BoardBridge.h"
#include "commands/sync/SyncProgressManager.h"
#include "engine/ui/Pointer.h"
#include "level/Match3Screens.h"
#include "level/view/BoardSoundPlayer.h"
#include "match3/board/GameCore.h"
#include "player/PlayerProxy.h"
#include "player/state/PlayerSave.h"
#include "shop/Products.h"
#include "town/TownScene.h"
#include "ui/App.h"
#include "ui/AppSignals.h"
#include "ui/effects/FlyGroup.h"
#include "ui/services/Flow.h"

class AppStartScreen;

// The board's commands while a designer tries out a level: nothing is stored, and every trick is free.
class TestPlay : public BoardCommands {
public:
    explicit TestPlay(App& app) : app(app) {}
    void LeaveToEditor() override;
    void PlayLevel(const LevelDto& level) override;

private:
    App& app;
};

// The whole game. Its members are declared in the order in which they need each other, and all connections between them are made here.
//
//     Game game;
//     game.Start();
//     while (Engine::RunIteration() && !game.startError) {}
class Game : public PlayerListener, public GameFlow, public Language {
public:
    explicit Game(StatsModule* stats = nullptr); // null: the game's own module is used
    ~Game() override;
    void Start();
    std::function<void()> ownStart; // runs on "play" instead of opening level 1 or the town; set it before Start()
    std::exception_ptr startError;  // set if the game can't start: the program can only report this error and exit

    // ---- calls from lower layers
    void OnEvent(const UIEvent& event) override { UIEventManager::OnEvent(event); }
    void OnSaveError(SaveError kind, const std::string& reason) override;
    void SetLang(Lang lang) override;

    // ---- from screen to screen
    void OnPlayerLoaded(InitialLoadResult loaded);
    void ShowLoadingScreen(bool isByTrain = false) const;
    void CloseStartScreens(); // call it when another screen covers them
    void PlayLevel(StartLevel start) override;
    void GoToTown(std::shared_ptr<const GameStatistics> lastLevel) override;
    void EnterRoom(const std::string& scene) override;
    void LeaveRoom(TownOpenConfig config) override;
    void GoToTownByTrain() override;
    bool IsLoading() const override;
    void OpenLevelEditor() override;
    void OnWinScreenClosed() override { fsm.State().OnWinScreenClosed(); }
    std::unique_ptr<GameCore> MakeLevel(const StartLevel& start);

    // ---- the player and what may change it
    PlatformImpl platform = PlatformImpl::DefaultInit();
    PlayerProxy playerProxy{*this};
    AdmModuleImpl adm{playerProxy};
    AbTestModuleImpl abTest{playerProxy};
    GameDataModel model;
    LiveEvents liveEvents;
    ShopCatalogue catalogue{app};
    StatsModuleImpl ownStats;
    StatsModule& stats;
    CommandContext context{playerProxy, model, liveEvents, catalogue, *this, stats, *this, platform};
    bool hasDamagedSave = false; // declared before `sync`, which reads the save
    PlayerSave save;
    PlayerChanges changes{context, save};
    CommandsModule commands{context, changes};
    CommandsOldModule commandsOld{context, changes};
    HttpClient http;
    SyncProgressManager sync;
    std::optional<ResponsePayloadDto> serverPayload; // from the server's first reply; kept until AppInitState uses it
    RemoteContentManager remoteContent;
    AppSignals signals;
    CampaignLevels levels;

    // ---- screens
    FlyHub flyHub;
    App app{.playerProxy = playerProxy,
            .platform = platform,
            .flyHub = flyHub,
            .model = &model,
            .game = &context,
            .changes = &changes,
            .commands = &commands,
            .commandsOld = &commandsOld,
            .sync = &sync,
            .levels = &levels,
            .flow = this};
    AdmShellImpl admShell{*this};
    TownSceneLoader townScenes{app};
    Ref<AppStartScreen> startScreen;

    // ---- levels
    Match3Screens screens{app};
    BoardPlayerBridge boardPlayer;
    BoardLiveEventsBridge boardEvents{context};
    BoardCommandsBridge boardCommands;
    BoardReportsBridge boardReports{app};
    TestPlay testPlay{app};
    BoardSoundPlayer boardSounds;

    FSM fsm;
};

// Updates the current state in every frame. It isn't destroyed when scenes change.
struct GameLoop : Component {
    Game* game = nullptr;
    bool hasFocus = true, isPaused = false;
    void OnUpdate() override {
        if (Pointer::WentDown()) game->sync.NotePress();
        game->fsm.Update();
    }
    void OnFixedUpdate() override { game->fsm.FixedUpdate(); }
};
