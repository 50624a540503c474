#include "app/Game.h"
#include "app/LevelUnderWay.h"
#include "app/ShellPopups.h"
#include "app/StartScreens.h"
#include "app/States.h"
#include "app/Visits.h"
#include "commands/core/MigrateCommand.h"
#include "commands/families/Adm.h"
#include "commands/families/Settings.h"
#include "commands/families/TownCommands.h"
#include "foundation/GameSettings.h"
#include "foundation/Log.h"
#include "ui/helpers/RequiredContent.h"
#include "ui/screens/CurtainUI.h"
#include "ui/services/LiveEventsInfo.h"
#include "ui/services/People.h"
#include "ui/services/Reports.h"
#include "ui/sound/Sounds.h"

// The states of the game from the start of the program until the first level or the town appears.

static const Log logger = Log::create("Start");

// If one of these steps fails, there is nothing to play, and the loading picture would stay forever. So the error ends the program.
static Task<> NeededToStart(Game& game, Task<> step) {
    try {
        co_await std::move(step);
    } catch (const CancelledError&) {
    } catch (...) {
        game.startError = std::current_exception();
        throw;
    }
}
void PlayerLoadingState::OnEnter() { Start(NeededToStart(game, Load())); }
void InitialTownLoaderState::OnEnter() { Start(NeededToStart(game, Load())); }
void StartScreenState::OnEnter() { Start(NeededToStart(game, Open())); }

// ---- the player

// Waits until the popup is closed. A popup for a mandatory update closes only if the store's page can't be opened. Then Load asks the
// server again.
static Task<> AskToUpdate(const InitialLoadResult& load) {
    if (load.player) NLS::SetLang(load.player->lang);
    CompletionSource<> closed;
    auto& popup = Templates::Create<AppUpdatePopup>().Init(*load.data->updatePopup);
    popup.onFinish.Add([closed]() mutable { closed.Set(); });
    popup.StartTask();
    co_await closed.Get();
}

// Called if the file with the player's progress can neither be read nor renamed. A new game would overwrite this file, so the
// program waits here until the player wants to try again.
static Pending<> AskAboutStuckSave() {
    CompletionSource<> retry;
    MessagePopup::ShowNow("saveNotice.unreadable.title", "saveNotice.stuck", "connection.error.retry_btn",
                          [retry]() mutable { retry.Set(); });
    return retry.Get();
}

// Nothing is saved or sent until the player has chosen. If the player closes the game instead, the next start asks again.
static Task<> AskWhichProgress(Game& game, InitialLoadResult& load) {
    NLS::SetLang(load.player->lang);
    CompletionSource<bool> chosen;
    auto& popup = Templates::Create<WhichProgressPopup>();
    popup.Init(*load.player, *load.servers, [chosen](bool isDevices) mutable { chosen.Set(isDevices); });
    popup.StartTask();
    if (co_await chosen.Get()) game.sync.ChooseLocalPlayer(load);
    else game.sync.ChooseServerPlayer(load);
}

Task<> PlayerLoadingState::Load() {
    for (;;) {
        bool saveIsStuck = false;
        InitialLoad load = co_await game.sync.InitialLoadPlayer();
        // The popups below need the player's language before AppInitState sets it.
        if (const Player* here = game.sync.LocalPlayer()) NLS::SetLang(here->lang);
        if (auto* error = std::get_if<InitialLoadError>(&load)) {
            const std::string line = "Cannot initialize Player: " + error->message;
            if (error->isNetworkError) logger.warn(line);
            else logger.error(line);
            saveIsStuck = !error->isNetworkError && game.platform.isCanWorkWithoutServer;
        } else {
            auto& result = std::get<InitialLoadResult>(load);
            if (result.data && result.data->afterUpdate) AppUpdateRewardPopup::SetAfterUpdate(*result.data->afterUpdate);
            if (result.data && result.data->updatePopup) co_await AskToUpdate(result);
            if (result.servers) co_await AskWhichProgress(game, result);
            if (result.player) {
                game.OnPlayerLoaded(std::move(result));
                break;
            }
        }
        co_await (saveIsStuck ? AskAboutStuckSave() : Addrs::AskToRetry());
        game.sync.RetryInit();
    }
    co_await NextFrame();
    game.fsm.Go<AppInitState>(game);
}

void AppInitState::OnEnter() {
    const Player& player = game.playerProxy.Get();
    game.app.Get<StatsModule>().OnAppActivityLaunch();
    NLS::SetLang(player.lang);
    Sounds::SwitchMusic(Sounds::MusicTheme::mainTheme);
    Sounds::EnableSounds(!player.settings.soundsMuted);
    Sounds::EnableMusic(!player.settings.musicMuted && !game.platform.isZqEditorOnly);
    game.changes.InOneSave([&] {
        World::FindFirst<GameLoop>()->object->Add<Visits>().Begin(game.app);
        if (player.curClientVer < GameSettings::Get().version)
            game.commands.ExecuteOrFail(MigrateCommand{player.curClientVer, GameSettings::Get().version});
        const auto payload = std::exchange(game.serverPayload, {});
        game.app.Get<SocialUserModule>().Init(payload ? payload->social : std::nullopt);
        game.sync.ProcessResponsePayload(payload);
    });
    const auto life = LevelUnderWay::TakeLast(player);
    if (life == LevelUnderWay::Life::owed) game.boardCommands.RestorePledgedLife();
    game.app.Get<SessionHints>().lifeWasLost = life == LevelUnderWay::Life::lost && !game.context.Lives().IsMaxLivesOrUnlimited();
    if (player.CampaignProgress() < 1 || game.ownStart) game.fsm.Go<StartScreenState>(game);
    else game.fsm.Go<InitialTownLoaderState>(game);
}

Task<> InitialTownLoaderState::Load() {
    co_await game.townScenes.LoadSceneIfNotLoaded();
    co_await TownSceneHacks::FindTownMain().LoadResources(game.app);
    game.fsm.Go<StartScreenState>(game);
}

// ---- the start screen

Task<> StartScreenState::Open() {
    CompletionSource<> hasId;
    SetAdvertiserIdCommand::RequestAdvertiserId(game.context, game.commandsOld, [hasId]() mutable { hasId.Set(); });
    ReportInstallReferrer();
    auto wait = [](this auto, Pending<> answer) -> Task<> { co_await answer; };
    if (co_await WithTimeout(wait(hasId.Get()), backupTime)) co_await Seconds(delayTime);
    if (game.platform.isZqEditorOnly) {
        game.OpenLevelEditor();
        co_return;
    }
    if (!game.playerProxy.Get().tracking.isAcceptedGDPR && !game.platform.isIg) {
        CompletionSource<> accepted;
        Templates::Create<AppStartGDPRScreen>().InitAndShow(game.app, [accepted]() mutable { accepted.Set(); });
        co_await accepted.Get();
        // Requests the id again, because the first request was made before the player had consented.
        SetAdvertiserIdCommand::RequestAdvertiserId(game.context, game.commandsOld, [] {});
    }
    ShowStartScreen();
}

// If the game runs inside a social network, reports the link that led the player to it.
void StartScreenState::ReportInstallReferrer() {
    if (!game.platform.UserData) return;
    const JsUserDataDto& data = *game.platform.UserData;
    StatsModule& stats = game.app.Get<StatsModule>();
    if (game.platform.isFb && data.fb) stats.OnInstallReferrerFb(data.fb->referrer);
    else if (game.platform.isVk && data.vk) stats.OnInstallReferrerVk(data.vk->referrer, data.vk->hash);
    else if (game.platform.isOk && data.ok && !(data.ok->refplace + data.ok->custom_args).empty())
        stats.OnInstallReferrerOk(data.ok->refplace, data.ok->referer, data.ok->custom_args);
    else if (game.platform.isMm && data.mm) {
        auto text = [&](const char* key) {
            const JsonValue* value = data.mm->Find(key);
            return value && value->IsText() ? std::optional(value->Text()) : std::nullopt;
        };
        if (auto type = text("referer_type")) stats.OnInstallReferrerMm(*type, text("referer_id").value_or(""));
    }
}

void StartScreenState::ShowStartScreen() {
    game.startScreen = Templates::Create<AppStartScreen>();
    AppStartScreen::Callbacks callbacks{.onPlayClicked = [this] { OnPlayClicked(); },
                                        .onPlayButtonShown = [this] { LoadEvents(); },
                                        .onLevelEditorClicked = {},
                                        .onSkipTutorialClicked = [this] { Start(SkipTutorial()); }};
    if (Content::HasScene(LevelEditorState::scene)) // not every build has the editor
        callbacks.onLevelEditorClicked = [this] { game.OpenLevelEditor(); };
    game.startScreen->InitAndShow(game.app, std::move(callbacks));
}
void StartScreenState::LoadEvents() {
    if (!game.platform.isAnonymous && !std::exchange(eventsAreLoading, true)) game.app.Get<LiveEventsInfo>().StartMetaLoader();
}

void StartScreenState::OnPlayClicked() {
    LoadEvents();
    if (game.ownStart) return game.ownStart();
    if (game.playerProxy.Get().CampaignProgress() < 1) return game.fsm.Go<ToMatch3StartFirstLevelState>(game);
    // If the black screen can't be opened, the town appears without it.
    if (!TryToOpen([&] { UiManager::GetOrCreateUi<BlackScreen>(game.app).Show(); })) {
        game.CloseStartScreens();
        TownSceneHacks::FindTownMain().InitAndShow(game.app);
    }
    game.fsm.Go<TownState>(game);
}

// Skips the first two levels, which can't be left.
Task<> StartScreenState::SkipTutorial() {
    game.commands.ExecuteOrFail(AdmSetCampaignProgressCommand{2});
    game.commands.ExecuteOrFail(DisenchantRegionCommand{1});
    game.commands.ExecuteOrFail(SetTutorialHouseComixShownCommand{1});
    game.commandsOld.Execute(MarkMaterialSearchTutorialAsPassedCommand());
    game.startScreen->HideRaw();
    co_await game.townScenes.LoadSceneIfNotLoaded();
    OnPlayClicked();
}

Task<> SceneLoaderState::Load() {
    const auto wasStartScreenOpen = static_cast<bool>(game.startScreen);
    game.CloseStartScreens();
    if (wasStartScreenOpen) game.ShowLoadingScreen(); // otherwise the window would be empty until the scene is loaded
    co_await Addrs::LoadScene(scene);
    game.fsm.NextState(std::move(next));
}
void SceneLoaderState::OnExit() { AppLoadingScreen::Close(); }

void ToMatch3StartFirstLevelState::OnEnter() {
    if (auto first = game.levels.GetLevelStructure(1))
        return game.PlayLevel(StartLevel(first, 0, Match3GameReason::Common, {}, {}, {}, TownInfos::firstBuildingId));
    logger.warn("There is no " + AppLevels::TextFile(1));
    game.GoToTown(nullptr); // also loads the town, which isn't loaded yet for a new player
}
