#include "app/States.h"
#include "app/Game.h"
#include "app/StartScreens.h"
#include "commands/core/MigrateCommand.h"
#include "commands/families/Bonuses.h"
#include "commands/families/EventLifecycle.h"
#include "commands/families/LevelPlay.h"
#include "engine/Clock.h"
#include "engine/Content.h"
#include "engine/scene/World.h"
#include "foundation/GameSettings.h"
#include "foundation/Log.h"
#include "foundation/Resources.h"
#include "match3/screens/WinScreen.h"
#include "town/TownMain.h"
#include "ui/screens/CurtainUI.h"
#include "ui/sound/Sounds.h"

static const Log logger = Log::create<BaseState>();

// ---- the start

// Whoever may go on without the update closes the popup; a blocked game stays there.
static Task<> AskToUpdate(InitUpdatePopupDto update) {
    CompletionSource<> closed;
    auto& popup = Templates::Create<AppUpdatePopup>().Init(update);
    popup.onFinish.Add([closed]() mutable { closed.Set(); });
    popup.StartTask();
    co_await closed.Get();
}

Task<> PlayerLoadingState::Load() {
    for (;;) {
        InitialLoad load = co_await game.sync.InitialLoadPlayer();
        if (auto* error = std::get_if<InitialLoadError>(&load)) {
            const std::string line = "Cannot initialize Player: " + error->message;
            if (error->isNetworkError) logger.warn(line);
            else logger.error(line);
        } else {
            auto& result = std::get<InitialLoadResult>(load);
            if (result.data && result.data->updatePopup) co_await AskToUpdate(*result.data->updatePopup);
            if (!result.player) {
                co_await Addrs::AskToRetry();
                game.sync.RetryInit();
                continue;
            }
            game.playerProxy.SetPlayer(std::move(result.player));
            game.changes.BeginJournal();
            game.sync.SetApp(game.context, game.commands, game.changes);
            if (result.data) game.serverPayload = result.data->responsePayloadDto;
            game.adm.Grant(result.data ? result.data->developerTools : std::nullopt);
            game.abTest.OnPlayerLoaded();
            break;
        }
        co_await Addrs::AskToRetry();
        game.sync.RetryInit();
    }
    co_await NextFrame();
    game.fsm.Go<AppInitState>(game);
}

void AppInitState::OnEnter() {
    const Player& player = game.playerProxy.Get();
    NLS::SetLang(player.lang);
    Sounds::SwitchMusic(Sounds::MusicTheme::mainTheme);
    Sounds::EnableSounds(!player.settings.soundsMuted);
    Sounds::EnableMusic(!player.settings.musicMuted);
    game.commandsOld.TryExecute(SetLastVisitTimeCommand{ServerTime::GetTimeUnixMillis()});
    if (player.curClientVer < GameSettings::Get().version) game.commands.ExecuteOrFail(MigrateCommand{player.curClientVer, GameSettings::Get().version});
    game.sync.ProcessResponsePayload(std::exchange(game.serverPayload, {}));
    game.commands.ExecuteOrFail(CleanEventsCommand());
    if (player.CampaignProgress() < 1) game.fsm.Go<StartScreenState>(game);
    else game.fsm.Go<InitialTownLoaderState>(game);
}

// Asks again as long as it takes: under a closed curtain there is nothing else to do.
static Task<> LoadScene(std::string name) {
    for (;;) {
        auto scene = Content::LoadScene(name);
        co_await scene.Done();
        if (scene.Status() == LoadStatus::succeeded) co_return;
        co_await Addrs::AskToRetry();
    }
}

Task<> InitialTownLoaderState::Load() {
    co_await LoadScene("Town");
    game.fsm.Go<StartScreenState>(game);
}

void StartScreenState::OnEnter() {
    Invoke(0.1f, [this] {
        if (game.playerProxy.Get().tracking.isAcceptedGDPR) ShowStartScreen();
        else Templates::Create<AppStartGDPRScreen>().InitAndShow(game.app, [this] { ShowStartScreen(); });
    });
}
void StartScreenState::ShowStartScreen() {
    game.startScreen = Templates::Create<AppStartScreen>();
    game.startScreen->InitAndShow([this] { OnPlayClicked(); });
}
void StartScreenState::OnPlayClicked() {
    if (game.playerProxy.Get().CampaignProgress() < 1) {
        if (auto first = game.GetLevelStructure(1)) return game.PlayLevel(StartLevel(first, 0, Match3GameReason::Common, {}, {}, {}, TownInfos::firstBuildingId));
        logger.error("There is no level 1");
        return game.GoToTown(nullptr);                  // whose scene a new player hasn't loaded yet
    }
    UiManager::GetOrCreateUi<BlackScreen>(game.app).Show();
    game.fsm.Go<TownState>(game, false);
}

// ---- behind the curtain

static void CloseStartScreens(Game& game) {
    if (game.startScreen) game.startScreen->CloseRaw();
    game.startScreen = nullptr;
    AppLoadingScreen::Close();
}
static Task<> CloseCurtain(Game& game, std::optional<int> withHintsForLevel) {
    UiManager::GetOrCreateUi<CurtainUI>(game.app).Initialize(withHintsForLevel);
    co_await Seconds(Constants::LoadWithCurtainFadeInDuration);
    CloseStartScreens(game);
}
static Task<> OpenCurtain() {
    CurtainUI* curtain = UiManager::GetUI<CurtainUI>();
    curtain->FadeOut();
    co_await Seconds(Constants::LoadWithCurtanFadeOutDuration);
    curtain->CloseUI();
}

Task<> ToMatch3LoaderState::Load() {
    co_await CloseCurtain(game, start.level->LevelId);
    co_await LoadScene("Match3Scene");
    std::unique_ptr<GameCore> core;
    try {
        core = game.MakeLevel(start);
    } catch (const std::exception& error) {             // nothing is lost yet: back to the map
        game.screens.Retire();
        logger.error(fmt::format("Level {} can't be built: {}", start.level->LevelId, error.what()));
    }
    if (!core) {
        game.fsm.Go<ToTownLoaderState>(game, nullptr);
        co_return;
    }
    // The curtain opens on a picture that moves smoothly, but never waits long for it.
    const double now = Clock::RealTime();
    co_await Seconds(1);
    co_await Until([now] { return Clock::SmoothFrameTime() < 0.1f || Clock::RealTime() > now + 5; });
    co_await OpenCurtain();
    game.fsm.Go<Match3State>(game, std::move(core));
}

Task<> ToTownLoaderState::Load() {
    co_await CloseCurtain(game, std::nullopt);
    co_await LoadScene("Town");
    World::FindFirst<TownMain>()->Init(game.app);
    co_await OpenCurtain();
    game.fsm.Go<TownState>(game, lastLevel && lastLevel->gameResultState == Match3GameResult::PlayerWin);
}

void TownState::OnEnter() {
    auto* town = World::FindFirst<TownMain>();
    if (auto* black = UiManager::GetUI<BlackScreen>()) {            // from the start screen
        black->FadeOut([this, town](BlackScreen::Action fadeOut) {
            CloseStartScreens(game);
            town->Init(game.app);
            fadeOut();
        });
    } else if (offersLevel) {
        town->OpenBuildingAvailablePopup(TownInfos::firstBuildingId);
    }
}

// ---- a level

void Match3State::OnEnter() {
    const StartLevel& start = core->Started();
    game.commandsOld.Execute(StartMatch3Command{GetLevelLink(start), start.boosters.Boosters, core->PledgeLifeOnLevelStart()});
    core->StartGame();
}
void Match3State::OnExit() { game.screens.Retire(); }

void Match3State::OnUiEvent(const UIEvent& event) {
    if (event.Is<ExitFromMatch3ConfirmedEvent>()) {
        core->GameFinishedPlayerExited();
        if (core->Started().reason == Match3GameReason::Common) ExecuteFinishCommand(true);
        LeaveLevel();
    } else if (event.Is<PredefeatCanceledEvent>() || event.Is<QuitLevelEvent>()) {
        PlayerLose();
    } else if (event.Is<RetryCanceledEvent>()) {
        ExecuteFinishCommand(false);
        LeaveLevel();
    }
}

void Match3State::PlayerLose() {
    if (!core->GameFinishedPlayerLose()) return;
    if (core->Started().reason == Match3GameReason::Common) ExecuteFinishCommand(true);
    core->OnPreDefeatCanceled();
}
void Match3State::LeaveLevel() { game.GoToTown(core->Statistics); }

void Match3State::ExecuteFinishCommand(bool incrementAttempts) {
    const FinishMatch3ZqCommand finish{core->GameStatistics, core->PledgeLifeOnLevelStart(), incrementAttempts};
    if (!game.commands.CheckAndExecute(finish)) logger.error("The end of the level could not be stored");
}

void Match3State::StoreWonLevel() {
    if (core->Started().reason != Match3GameReason::Common) return;
    const int levelNum = core->LevelStructure.LevelId;
    if (auto item = NewBoosterPopup::EarnedBy(levelNum)) NewBoosterPopup::Give(game.app, *item);
    for (auto& meta : game.model.boosters.GetAllMetas()) {
        if (meta.requiresLevel != levelNum) continue;
        if (!game.commandsOld.TryExecute(UnlockBoosterCommand{meta.boosterId, meta.requiresLevel}))
            logger.error(fmt::format("Can't unlock booster: id:{} requireLevel: {} just win level number: {}", EnumName(meta.boosterId), meta.requiresLevel, levelNum));
    }
    ExecuteFinishCommand(true);
}
void Match3State::OnWinScreenClosed() { LeaveLevel(); }
