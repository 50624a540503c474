#include "commands/BoardBridge.h"
#include "commands/families/BoatRace.h"
#include "commands/families/Bonuses.h"
#include "commands/families/HourCompetition.h"
#include "commands/families/Leagues.h"
#include "commands/families/LevelPlay.h"
#include "commands/families/Offers.h"
#include "commands/families/ProgressEvents.h"
#include "commands/families/Town.h"

int BoardPlayerBridge::TrickCount(TrickId id) const {
    return game.player().items.GetAmount(game.tables.tricks.GetMetaById(id)->itemId);
}

int BoardPlayerBridge::AttemptsAtLevel(int levelNumber) const {
    const PlayerZqLevel* level = game.player().levels.Get(levelNumber);
    return level ? level->attempts : 0;
}

int BoardPlayerBridge::AttemptsAtLevelOfTheDay(int eventId) const {
    const EventState* state = game.player().bundleEvents.GetOrNull(eventId);
    return state ? state->levelOfTheDay.failsCounter : 0;
}

bool BoardCommandsBridge::SpendTrick(TrickId id) {
    return commandsOld.TryExecute(UseTrickCommand{id});
}

void BoardCommandsBridge::RestorePledgedLife() {
    commandsOld.Execute(FinishMatch3NoMovesRestoreLifeCommand{});
}

// A win ends the random choice; the town makes the next one.
void BoardCommandsBridge::PickRandomBuilding() {
    commands.ExecuteOrFail(SetRandomBuildingCommand{});
}

void BoardCommandsBridge::StoreFirstTryAttempt(int levelNumber) {
    commands.CheckAndExecute(StoreFirstTryAttemptCommand{levelNumber, game.clock.UtcNow()});
}

void BoardCommandsBridge::AddEventScore(int eventId, EvtType type, int score, int levelNumber) {
    DateTime now = game.clock.UtcNow();
    switch (type) {
    case EvtType::firstTry:
        commands.CheckAndExecute(IncrementFirstTryScoreCommand{eventId, levelNumber});
        break;
    case EvtType::boatRace:
        commands.CheckAndExecute(BRAddScoreCommand{eventId, score, now});
        break;
    case EvtType::hourCompetition:
        commands.CheckAndExecute(HCAddScoreCommand{eventId, score, now});
        break;
    case EvtType::tournament:
        commandsOld.Execute(UpdateTOScoreCommand{eventId, score});
        break;
    case EvtType::bracelet:
        commandsOld.Execute(UpdateBraceletScoreCommand{eventId, score});
        break;
    case EvtType::piggy:
        commands.ExecuteOrFail(TransferPiggyCoinsCommand{score});
        break;
    default:                                           // the other kinds count no scores
        break;
    }
}

void BoardCommandsBridge::GrantWinRewards(const GameStatistics& statistics, int coins) {
    std::vector<Reward> rewards = ways.winRewards ? ways.winRewards(statistics) : std::vector<Reward>();
    if (coins > 0) {
        rewards.insert(rewards.begin(), ItemReward::Coins(coins));
    }
    if (!rewards.empty()) {
        commands.ExecuteOrFail(TransferRewardsCommand(std::move(rewards), StatRewardType::levelWin));
    }
}

void BoardCommandsBridge::LeaveToTown(const GameStatistics& statistics) {
    if (ways.leaveToTown) {
        ways.leaveToTown(statistics);
    }
}

void BoardCommandsBridge::LeaveToEditor() {
    if (ways.leaveToEditor) {
        ways.leaveToEditor();
    }
}

void BoardCommandsBridge::PlayLevel(const LevelDto& level) {
    if (ways.playLevel) {
        ways.playLevel(level);
    }
}
