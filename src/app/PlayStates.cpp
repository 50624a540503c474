#include "app/Game.h"
#include "app/States.h"
#include "commands/families/Bonuses.h"
#include "commands/families/LevelPlay.h"
#include "commands/families/ProgressEvents.h"
#include "foundation/Log.h"
#include "match3/screens/WinScreen.h"
#include "town/TownScene.h"
#include "ui/screens/CurtainUI.h"
#include "ui/services/Reports.h"
#include "ui/services/Shop.h"
#include "ui/sound/Sounds.h"

static const Log logger = Log::create("Play");

// ---- a level

void Match3State::OnEnter() {
    const StartLevel& start = core->Started();
    game.commandsOld.Execute(StartMatch3Command{GetLevelLink(start), start.boosters.Boosters, core->PledgeLifeOnLevelStart()});
    game.app.Get<StatsModule>().OnLevelStart();
    EngineLog::Breadcrumb("Level", fmt::format("{}, version {}, seed {}, event {}", start.level->LevelId, start.level->Version, start.seed, start.eventId.value_or(0)));
    core->StartGame();
    game.signals.onAppMainReady(*core);
}
void Match3State::OnExit() { game.screens.Retire(); }

void Match3State::OnUiEvent(const UIEvent& event) {
    if (event.Is<ExitFromMatch3ConfirmedEvent>()) {
        if (!core->GameFinishedPlayerExited()) return;
        StoreEnd();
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
    StoreEnd();
    core->OnPreDefeatCanceled();
}
// Back to the map. A designer's test play ends in the editor's own screens.
void Match3State::LeaveLevel() {
    if (core->Started().reason != Match3GameReason::LevelEditor) game.GoToTown(core->Statistics);
}

void Match3State::StoreWonLevel() {
    if (core->Started().reason == Match3GameReason::Common) {
        const int levelNum = core->LevelStructure.LevelId;
        if (auto item = NewBoosterPopup::EarnedBy(levelNum)) NewBoosterPopup::Give(game.app, *item);
        for (auto& meta : game.model.boosters.GetAllMetas()) {
            if (meta.requiresLevel != levelNum) continue;
            if (!game.commandsOld.TryExecute(UnlockBoosterCommand{meta.boosterId, meta.requiresLevel}))
                logger.error(fmt::format("Can't unlock booster: id:{} requireLevel: {} just win level number: {}", EnumName(meta.boosterId), meta.requiresLevel, levelNum));
        }
    }
    StoreEnd();
}

// Replays and test plays leave no trace.
void Match3State::StoreEnd() {
    const GameStatistics& played = core->GameStatistics;
    if (played.start.reason == Match3GameReason::Common) ExecuteFinishCommand(true);
    if (played.start.reason == Match3GameReason::LevelOfTheDayEvent &&
        !game.commands.CheckAndExecute(LevelOfTheDayFinishLevelCommand{played.EventId(), played.gameResultState == Match3GameResult::PlayerWin}))
        logger.error("The end of the level of the day could not be stored");
}
void Match3State::ExecuteFinishCommand(bool incrementAttempts) {
    const FinishMatch3ZqCommand finish{core->GameStatistics, core->PledgeLifeOnLevelStart(), incrementAttempts};
    if (!game.commands.CheckAndExecute(finish)) logger.error("The end of the level could not be stored");
}

// ---- the level editor

void LevelEditorState::OnEnter() {
    Sounds::SwitchMusic(Sounds::MusicTheme::none);
    game.levelEditor.Initialize(game.app);
}
void LevelEditorState::OnUpdate() { game.levelEditor.Update(); }
void LevelEditorState::OnExit() { game.levelEditor.Dispose(); }

// ---- the town

// From a level it is already there; from the start screen it appears as the black screen goes.
void TownState::OnEnter() {
    if (game.platform.isWsa) game.app.Get<PayController>().TryInitialize();
    auto* black = UiManager::GetUI<BlackScreen>();
    if (!black) return;
    black->FadeOut([this](BlackScreen::Action fadeOut) {
        game.CloseStartScreens();
        TownSceneHacks::FindTownMain().InitAndShow(game.app);
        fadeOut();
    });
}

// ---- a room

void RoomDecorGameState::OnEnter() {
    if (auto* black = UiManager::GetUI<BlackScreen>()) black->CloseUI();
    game.CloseStartScreens();
}
