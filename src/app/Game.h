#pragma once
#include "app/Fsm.h"
#include "app/PlayerRights.h"
#include "commands/BoardBridge.h"
#include "commands/sync/SyncProgressManager.h"
#include "match3/board/GameCore.h"
#include "match3/board/LevelText.h"
#include "match3/screens/Match3Screens.h"
#include "player/state/PlayerSave.h"
#include "ui/App.h"
#include "ui/effects/FlyGroup.h"
#include "ui/sound/Sounds.h"

class AppStartScreen;

// The whole game, put together. Members stand in the order in which they need each other; there is no other wiring.
//
//     Game game;
//     game.Start();
//     while (Engine::Turn()) {}
class Game : public Notices, public LevelSource, public GameFlow, public Language {
public:
    Game();
    ~Game() override;
    void Start();

    // ---- what is told from below
    void OnEvent(const UIEvent& event) override { UIEventManager::OnEvent(event); }
    void OnSaveTrouble(SaveTrouble trouble, const std::string& reason) override;
    void SetLang(Lang lang) override;
    std::shared_ptr<const LevelStructure> GetLevelStructure(int levelNum) override;

    // ---- ways through the game
    void PlayLevel(StartLevel start) override;
    void GoToTown(std::shared_ptr<const GameStatistics> lastLevel) override;
    void StoreWonLevel() override { fsm.State().StoreWonLevel(); }
    void OnWinScreenClosed() override { fsm.State().OnWinScreenClosed(); }
    std::unique_ptr<GameCore> MakeLevel(const StartLevel& start);

    // ---- the player and what may change it
    PlatformImpl platform = PlatformImpl::DefaultInit();
    PlayerProxy playerProxy{*this};
    AdmModule adm{playerProxy};
    AbTestModule abTest{playerProxy};
    GameDataModel model;
    LiveEvents liveEvents;
    Catalogue catalogue;
    Reports reports;
    CommandContext context{playerProxy, model, liveEvents, catalogue, *this, reports, *this, platform};
    PlayerSave save;
    PlayerChanges changes{context, save};
    CommandsModule commands{context, changes};
    CommandsOldModule commandsOld{context, changes};
    HttpClient http;
    SyncProgressManager sync;
    std::optional<ResponsePayloadDto> serverPayload;    // of the start, until the player is ready for it

    // ---- screens
    FlyHub flyHub;
    LiveEventsInfo liveEventsInfo;
    App app{playerProxy, platform, flyHub, liveEventsInfo};
    Ref<AppStartScreen> startScreen;

    // ---- levels
    Match3Screens screens{app};
    BoardPlayerBridge boardPlayer;
    BoardCommandsBridge boardCommands;
    BoardSoundPlayer boardSounds;

    FSM fsm;

private:
    const CampaignLevel* FindLevel(int levelNum);       // null when there is none
    std::map<int, std::shared_ptr<const CampaignLevel>> levels;
};

// Drives the current state; it outlives all scenes.
struct GameLoop : Component {
    Game* game = nullptr;
    void OnUpdate() override { game->fsm.Update(); }
    void OnFixedUpdate() override { game->fsm.FixedUpdate(); }
};
