#include "commands/BoardBridge.h"
#include "commands/families/BoatRaceCommands.h"
#include "commands/families/Bonuses.h"
#include "commands/families/HourCompetitionCommands.h"
#include "commands/families/Leagues.h"
#include "commands/families/LevelPlay.h"
#include "commands/families/OfferCommands.h"
#include "commands/families/ProgressEvents.h"
#include "commands/families/TownCommands.h"
#include "foundation/EvtType.h"
#include "foundation/Log.h"
#include "player/rewards/WinRewards.h"

static const Log boardLog = Log::create("Board");

// ---- reading the player

int BoardPlayerBridge::TrickCount(TrickId id) const { return game.player().items.GetAmount(game.tables.tricks.GetMetaById(id)->itemId); }

int BoardPlayerBridge::AttemptsAtLevel(int levelNumber) const {
    const PlayerZqLevel* level = game.player().levels.Get(levelNumber);
    return level ? level->attempts : 0;
}

int BoardPlayerBridge::AttemptsAtLevelOfTheDay(int eventId) const {
    const EventState* state = game.player().bundleEvents.GetOrNull(eventId);
    return state ? state->levelOfTheDay.failsCounter : 0;
}

std::vector<BoardLiveEvent> BoardLiveEventsBridge::Active(DateTime now, int levelNumber) const {
    std::vector<BoardLiveEvent> active;
    for (const BundleEventMeta* meta : game.events.GetActive(game.player(), now)) {
        const EventState& state = game.player().bundleEvents.Get(meta->id);
        BoardLiveEvent& event = active.emplace_back(meta->id, meta->tpe);
        switch (meta->tpe) {
        case EvtType::tournament:
            event.isOpen = meta->tournament && !meta->IsPassed(now);
            event.target = meta->tournament.value_or(Tournament()).target;
            break;
        case EvtType::bracelet:
            if (const BraceletGem* gem = meta->bracelet ? meta->bracelet->GetCurrentGem(state) : nullptr;
                gem && !FindEnumName((BraceletTarget)gem->color).empty()) {
                event.gem = (BraceletTarget)gem->color;
            }
            break;
        case EvtType::hourCompetition:
            event.isOpen = meta->hourCompetition && state.GetStarted(*meta) && !meta->IsCollectRewardState(state, now);
            event.competition = meta->hourCompetition.value_or(HourCompetition()).type;
            break;
        case EvtType::boatRace: event.isOpen = state.boatRace.HaveSession() && !state.boatRace.IsEnded(); break;
        case EvtType::firstTry: event.countsThisLevel = state.firsttry.IsCrownAvailable(levelNumber); break;
        default: break;
        }
    }
    return active;
}

// ---- changing the player

bool BoardCommandsBridge::SpendTrick(TrickId id) { return commandsOld.TryExecute(UseTrickCommand{id}); }

void BoardCommandsBridge::RestorePledgedLife() { commandsOld.Execute(FinishMatch3NoMovesRestoreLifeCommand{}); }

void BoardCommandsBridge::StoreFirstTryAttempt(int levelNumber) {
    commands.CheckAndExecute(StoreFirstTryAttemptCommand{levelNumber, game.clock.UtcNow()});
}

// ---- a win

// Stores one part of a win and only logs its errors, so that a broken live event doesn't prevent the level from being stored.
static void Part(const std::function<void()>& store) {
    try {
        store();
    } catch (...) {
        EngineLog::Error("Win", std::current_exception());
    }
}

void BoardCommandsBridge::StoreWin(GameStatistics& won, int coins, bool tookLife) {
    const int levelNumber = won.Level().LevelId;
    const bool isCampaign = won.start.reason == Match3GameReason::Common;
    changes.InOneSave([&] {
        for (auto [eventId, score] : OrderedMap(won.eventScores)) {
            bool isTaken = false;
            Part([&] { isTaken = AddEventScore(eventId, score, levelNumber); });
            if (!isTaken) won.eventScores.Remove(eventId);
        }
        Part([&] { GrantRewards(won, coins); });
        if (isCampaign) Part([&] { OpenWhatFollows(levelNumber); });
        Part([&] { StoreEnd(won, tookLife); });
    });
}

bool BoardCommandsBridge::AddEventScore(int eventId, int score, int levelNumber) {
    const BundleEventMeta* event = game.events.GetBundleEventMeta(eventId);
    const DateTime now = game.clock.UtcNow();
    switch (event ? event->tpe : EvtType::unsupported) {
    case EvtType::firstTry: return commands.CheckAndExecute(IncrementFirstTryScoreCommand{eventId, levelNumber});
    case EvtType::boatRace: return commands.CheckAndExecute(BRAddScoreCommand{eventId, score, now});
    case EvtType::hourCompetition: return commands.CheckAndExecute(HCAddScoreCommand{eventId, score, now});
    case EvtType::tournament: return commandsOld.TryExecute(UpdateTOScoreCommand{eventId, score});
    case EvtType::bracelet: return commandsOld.TryExecute(UpdateBraceletScoreCommand{eventId, score});
    case EvtType::piggy: return commands.CheckAndExecute(TransferPiggyCoinsCommand{score});
    default: // events of other types count no scores
        return false;
    }
}

void BoardCommandsBridge::GrantRewards(const GameStatistics& won, int coins) {
    wonRewards.clear();
    const bool isCampaign = won.start.reason == Match3GameReason::Common;
    if (isCampaign && !won.start.buildingId) boardLog.error("The won level gives no materials, because it wasn't started from a building");
    const WonGame rules{.coins = coins,
                        .result = won.gameResultState,
                        .hardness = won.Level().HardnessType,
                        .turnsLeft = won.turnsLeft,
                        .buildingId = won.start.reason == Match3GameReason::LevelOfTheDayEvent ? std::nullopt : won.start.buildingId};
    std::vector<Reward> rewards = WinRewards::Draw(game.tables, game.events, game.player(), rules, game.clock.UtcNow());
    commands.ExecuteOrFail(TransferRewardsCommand(rewards, StatRewardType::levelWin));
    wonRewards = std::move(rewards);
}

void GiveNewItem(CommandsModule& commands, int levelNumber) {
    const NewItem* item = WinRewards::NewItemOf(levelNumber);
    if (!item) return;
    commands.ExecuteOrFail(AddTutorRewardCommand{{ItemReward(item->itemId, NewItem::count)}});
    commands.ExecuteOrFail(MarkTutorForOpenCommand{item->boosterId, true});
}
void BoardCommandsBridge::OpenWhatFollows(int levelNumber) {
    commands.ExecuteOrFail(SetRandomBuildingCommand{}); // clears the randomly chosen building; the town chooses the next one
    GiveNewItem(commands, levelNumber);
    for (const BoosterMeta& booster : game.tables.boosters.GetAllMetas())
        if (booster.requiresLevel == levelNumber) commandsOld.TryExecute(UnlockBoosterCommand{booster.boosterId, levelNumber});
}

void BoardCommandsBridge::StoreEnd(const GameStatistics& played, bool tookLife, bool incrementAttempts) {
    bool isStored = true;
    if (played.start.reason == Match3GameReason::Common) {
        isStored = commands.CheckAndExecute(FinishMatch3ZqCommand{played, tookLife, incrementAttempts});
    } else if (played.start.reason == Match3GameReason::LevelOfTheDayEvent) {
        if (played.gameResultState == Match3GameResult::PlayerExit && played.turnsMade == 0)
            return; // leaving before the first move doesn't count as a try
        // The calendar drops an event long after its end. If that has happened during the level, the result no longer counts.
        const int eventId = played.EventId();
        if (game.player().bundleEvents.Contains(eventId) && !game.events.GetBundleEventMeta(eventId)) return;
        const bool isWon = played.gameResultState == Match3GameResult::PlayerWin;
        isStored = commands.CheckAndExecute(LevelOfTheDayFinishLevelCommand{eventId, isWon});
    }
    if (!isStored) boardLog.error("The end of the level could not be stored");
}
