#include "app/Game.h"
#include "app/LevelUnderWay.h"
#include "app/States.h"
#include "commands/families/LevelPlay.h"
#include "devconsole/Match3CheatUi.h"
#include "town/TownScene.h"
#include "ui/adm/AdmServices.h"
#include "ui/screens/CurtainUI.h"
#include "ui/services/Reports.h"
#include "ui/services/Sdks.h"
#include "ui/services/Shop.h"
#include "ui/sound/Sounds.h"

// ---- a level

void Match3State::OnEnter() {
    const StartLevel& start = core->Started();
    if (start.reason == Match3GameReason::LevelEditor) {
        UiManager::GetOrCreateUi<Match3CheatUi>(game.app).Initialize(*core);
        return core->StartGame();
    }
    const PlayerLives lives = game.playerProxy.Get().lives;
    const bool costsHeart = core->PledgeLifeOnLevelStart() && !game.context.Lives().IsUnlimitedLives();
    // A booster's unlimited time may have ended while the level was loading. If the player has no other booster of this
    // kind, it's free.
    std::vector<BoosterId> spent = start.boosters.Boosters;
    std::erase_if(spent, [this](BoosterId id) { return !StartMatch3Command::IsCanStartLevel(game.context, {id}, false); });
    if (!game.commandsOld.TryExecute(StartMatch3Command{GetLevelLink(start), spent, core->PledgeLifeOnLevelStart()}))
        // The unlimited lives ended while the level was loading.
        return game.fsm.Go<ToTownLoaderState>(game, TownOpenConfig{.hasNoLives = true});
    core->tookNoLife = !costsHeart;
    LevelUnderWay::Begins(lives, costsHeart);
    game.app.Get<StatsModule>().OnLevelStart();
    const std::string level = fmt::format("{}, version {}, seed {}, event {}", start.level->LevelId, start.level->Version,
                                          core->Random.GetSeed(), start.eventId.value_or(0));
    EngineLog::Breadcrumb("Level", level);
    game.app.Get<CrashReportsSdk>().SetLevel(level);
    if (game.adm.IsAdm()) UiManager::GetOrCreateUi<Match3CheatUi>(game.app).Initialize(*core);
    core->StartGame();
    game.signals.onAppMainReady(*core);
}
void Match3State::OnExit() {
    LevelUnderWay::Ends();
    game.app.Get<CrashReportsSdk>().SetLevel("");
    if (auto* cheats = UiManager::GetUI<Match3CheatUi>()) cheats->CloseUI();
    game.screens.Freeze();
}

void Match3State::OnUiEvent(const UIEvent& event) {
    if (event.Is<ExitFromMatch3ConfirmedEvent>()) {
        if (!core->GameFinishedPlayerExited()) return;
        StoreEnd();
        LeaveLevel();
    } else if (event.Is<PredefeatCanceledEvent>() || event.Is<QuitLevelEvent>()) {
        PlayerLose();
    } else if (event.Is<RetryCanceledEvent>()) {
        StoreEnd(false);
        LeaveLevel();
    }
}

void Match3State::PlayerLose() {
    if (!core->GameFinishedPlayerLose()) return;
    StoreEnd();
    core->OnPreDefeatCanceled();
}
// Returns to the map, or from a designer's test play to the level editor.
void Match3State::LeaveLevel() {
    if (core->Started().reason == Match3GameReason::LevelEditor) core->Context.commands->LeaveToEditor();
    else game.GoToTown(core->Statistics);
}
void Match3State::OnUpdate() {
    core->Update();
    if (core->TurnsManager.movesMade > 0) LevelUnderWay::MoveMade();
    if (core->GameStatistics.gameResultState != Match3GameResult::GameOn || core->IsNoMovesDefeat()) LevelUnderWay::Ends();
    const bool isWonTest =
        core->Started().reason == Match3GameReason::LevelEditor && core->GameStatistics.gameResultState == Match3GameResult::PlayerWin;
    if (isWonTest && core->ProcessManager.FieldIsStable()) LeaveLevel(); // a test play ends before the fireworks
}

void Match3State::StoreEnd(bool incrementAttempts) {
    game.boardCommands.StoreEnd(core->GameStatistics, core->PledgeLifeOnLevelStart(), incrementAttempts);
}

// ---- the level editor

void LevelEditorState::OnEnter() {
    // Closes all open screens. Otherwise the goals beside a level's board would wait forever for the loading curtain to open.
    for (auto& left : std::vector(UiManager::OpenedUIs()))
        if (left) left->CloseUI();
    Sounds::SwitchMusic(Sounds::MusicTheme::none);
    game.app.Get<AdmLevelEditor>().Enter(game.app);
}
void LevelEditorState::OnUpdate() { game.app.Get<AdmLevelEditor>().Update(); }
void LevelEditorState::OnExit() { game.app.Get<AdmLevelEditor>().Leave(); }

// ---- the town

// After a level, the town is already visible. After the start screen, it appears when the black screen fades out, unless the player
// has left this state by then.
void TownState::OnEnter() {
    game.app.Get<PayController>().TryInitialize(); // delivers purchases that are paid but not credited yet
    auto* black = UiManager::GetUI<BlackScreen>();
    if (!black) return;
    black->FadeOut([self = Ref(this)](BlackScreen::Action fadeOut) {
        if (self) {
            self->game.CloseStartScreens();
            TownSceneHacks::FindTownMain().InitAndShow(self->game.app);
        }
        fadeOut();
    });
}

// ---- a room

void RoomDecorGameState::OnEnter() {
    if (auto* black = UiManager::GetUI<BlackScreen>()) black->CloseUI();
    game.CloseStartScreens();
}
