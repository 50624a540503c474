#include "engine/Device.h"
#include "foundation/EvtType.h"
#include "foundation/Log.h"
#include "foundation/time/ServerTime.h"
#include "match3/board/GameCore.h"
#include "match3/moves/Swap.h"

// The end of a level: won, lost or left; and what the player is offered before it is lost.

static const Log logger = Log::create<GameCore>();

void GameCore::OnPreDefeat(DefeatReason reason) {
    logger.info("OnPreDefeat: " + EnumName(reason));
    Context.screens->CloseExitQuestion();
    if (reason == DefeatReason::NO_AVAILABLE_MOVES) {
        hasNoMoves = true;
        const bool isCampaign = start.reason == Match3GameReason::Common, isOfTheDay = start.reason == Match3GameReason::LevelOfTheDayEvent;
        // A replay or a test play can't be retried, so it is lost immediately.
        if (!isCampaign && !isOfTheDay) SendEvent(PredefeatCanceledEvent());
        else if (GameStatistics.gameResultState == Match3GameResult::GameOn) {
            // It isn't the player's fault that no move is possible. So they get the life back, and the attempt isn't counted.
            if (PledgeLifeOnLevelStart()) Context.commands->RestorePledgedLife();
            if (isCampaign) Context.screens->OfferRetry(start.buildingId.value_or(0));
            else Context.screens->OfferLevelOfTheDayRetry();
        }
    } else {
        Context.reports->Inventory();
        Context.reports->OfferMoment("preDefeat");
        Context.screens->OfferMoves(reason);
    }
    HintManager.HideHint();
    Match3EventManager::OnEvent({.kind = Match3Event::OnPredefeat, .Reason = reason});
}

void GameCore::OnPreDefeatCanceled() {
    switch (start.reason) {
    case Match3GameReason::LevelOfTheDayEvent: return Context.screens->OfferLevelOfTheDayRetry();
    case Match3GameReason::Common: {
        const bool hasLife = Context.player->HasUnlimitedLives() || Context.player->LivesLeft() >= 1;
        if (hasLife && start.buildingId && Context.player->HasBuilding(*start.buildingId)) Context.screens->OfferRetry(*start.buildingId);
        else Context.commands->LeaveToTown(GameStatistics);
        return;
    }
    default:
        logger.warn("No retry after " + EnumName(start.reason));
        if (start.reason == Match3GameReason::LevelEditor) Context.commands->LeaveToEditor();
        else Context.commands->LeaveToTown(GameStatistics);
    }
}

// Only the first result counts: a cheat, a check and a popup can end the game at the same time.
bool GameCore::Finish(Match3GameResult result) {
    if (GameStatistics.gameResultState != Match3GameResult::GameOn) return false;
    GameStatistics.gameResultState = result;
    return true;
}

bool GameCore::GameFinishedPlayerWin() {
    if (!Finish(Match3GameResult::PlayerWin)) return false;
    Start<SetSelectedChip_LogicProcess>(Point::NaN()); // clears a selection made while the last goal was reached
    Context.reports->LevelWon(GameStatistics);
    Context.screens->CloseExitQuestion();
    GameStatistics.finished = DateTime(Device::UtcTicks());
    GameStatistics.turnsLeft = TurnsManager.turns; // needed if the player has won by tricks alone: only a change of `turns` updates it
    if (start.reason != Match3GameReason::LevelEditor) {
        // Adds a crown if the level was won at the first try, and a point in a running boat race.
        const auto active = ActiveEvents(ServerTime::GetUtcNow());
        for (EvtType type : {EvtType::firstTry, EvtType::boatRace}) {
            auto event = std::ranges::find(active, type, &BoardLiveEvent::type);
            if (event == active.end() || !event->isOpen || !event->countsThisLevel) continue;
            GameStatistics.eventScores.Add(event->id, 1);
        }
        strip = Strip::open;
        Context.screens->ShowLevelsComplete([this] { strip = Strip::closed; });
    }
    return true;
}

bool GameCore::GameFinishedPlayerLose() {
    if (!Finish(Match3GameResult::PlayerLose)) return false;
    Context.reports->LevelLost(GameStatistics);
    if (start.reason != Match3GameReason::LevelEditor) Context.commands->StoreFirstTryAttempt(LevelStructure.LevelId);
    Match3EventManager::OnEvent({.kind = Match3Event::OnDefeat});
    PlaySound(BoardSound::levelLose);
    return true;
}
bool GameCore::GameFinishedPlayerExited() {
    if (!Finish(Match3GameResult::PlayerExit)) return false;
    Match3EventManager::OnEvent({.kind = Match3Event::OnExit});
    return true;
}

// Once all goals are reached, the level is won and can't be left any more, even if the last pieces are still falling.
void GameCore::OnExitClicked(std::function<void()> onContinue) {
    if (LevelTasksProgress.IsComplete()) return;
    TrickManager.CancelUseTrickMode();
    if (TurnsManager.movesMade > 0 && start.reason != Match3GameReason::LevelEditor)
        return Context.screens->AskToExit(std::move(onContinue));
    if (PledgeLifeOnLevelStart()) Context.commands->RestorePledgedLife();
    SendEvent(ExitFromMatch3ConfirmedEvent());
}

// The first levels cost no life.
bool GameCore::PledgeLifeOnLevelStart() const {
    if (start.reason != Match3GameReason::Common || tookNoLife) return false;
    return LevelStructure.GroupId != Constants::campaignBundleEventId ||
           Context.player->CampaignProgress() >= Constants::loseLifeFromLevelNum;
}
std::vector<BoardLiveEvent> GameCore::ActiveEvents(DateTime now) const {
    return start.reason == Match3GameReason::LevelEditor ? std::vector<BoardLiveEvent>()
                                                         : Context.liveEvents->Active(now, LevelStructure.LevelId);
}
int GameCore::GetAttemptsCount() const {
    if (start.reason == Match3GameReason::Common) return Context.player->AttemptsAtLevel(LevelStructure.LevelId);
    if (start.reason == Match3GameReason::LevelOfTheDayEvent) return Context.player->AttemptsAtLevelOfTheDay(GameStatistics.EventId());
    return 0;
}
