#include "commands/families/ProgressEvents.h"
#include "foundation/CollectionUtils.h"
#include "foundation/EvtType.h"
#include "foundation/Requirements.h"

static const BundleEventMeta& GetMeta(const CommandContext& game, int eventId) {
    return *Requirements::RequireNotNull(game.events.GetBundleEventMeta(eventId), "Event meta not found!");
}

void IncrementFirstTryScoreCommand::Execute(CommandContext&, Player& player) const {
    FirstTryEventState& firstTry = player.bundleEvents.Get(eventId).firsttry;
    firstTry.MarkLevelAsPlayed(levelNum);
    ++firstTry.score;
}

bool StoreFirstTryAttemptCommand::Validate(const CommandContext& game) const {
    return game.events.GetFirstActive(EvtType::firstTry, game.player(), now);
}

void StoreFirstTryAttemptCommand::Execute(CommandContext& game, Player& player) const {
    const BundleEventMeta* meta = game.events.GetFirstActive(EvtType::firstTry, player, now);
    player.bundleEvents.Get(meta->id).firsttry.MarkLevelAsPlayed(levelNum);
}

void TransferFirstTryRewardCommand::Execute(CommandContext& game, Player& player) const {
    EventState& state = player.bundleEvents.Get(id);
    if (state.HasTaken(activeStepIndex)) {
        EngineLog::Write(LogLevel::warning, "", fmt::format("rewardsTaken already contains step #{}!", activeStepIndex));
        return;
    }
    static constexpr StatRewardType sources[] = {StatRewardType::firstTryReward1, StatRewardType::firstTryReward2,
                                                 StatRewardType::firstTryReward3};
    if (activeStepIndex < 0 || activeStepIndex >= static_cast<int>(std::size(sources)))
        throw OutOfRangeError(fmt::format("The event firstTry has no step {}", activeStepIndex));
    state.AddRewardsTaken(activeStepIndex);
    RewardHelper::ApplyRewards(player, game.reports, rewards, sources[activeStepIndex]);
    const BundleEventMeta& meta = GetMeta(game, id);
    if (meta.firstTry && activeStepIndex == static_cast<int>(meta.firstTry->steps.size()) - 1) state.finished = true;
}

void TransferBraceletRewardCommand::Execute(CommandContext& game, Player& player) const {
    const Bracelet bracelet = GetMeta(game, eventId).bracelet.value_or(Bracelet());
    EventState& state = player.bundleEvents.Get(eventId);
    const BraceletGem* gem = bracelet.GetCurrentGem(state);
    if (!gem) throw InvalidOperationError(fmt::format("All gems of the bracelet in event {} are rewarded already", eventId));
    state.AddRewardsTaken(static_cast<int>(gem - bracelet.gems.data()));
    state.bracelet.prevScore = state.bracelet.score = 0;
    if (!rewards.empty()) RewardHelper::ApplyRewards(player, game.reports, rewards, StatRewardType::braceletReward);
    if (bracelet.gems.size() == state.rewardsTaken.size()) state.finished = true;
}

static bool IsKnown(const CommandContext& game, int eventId) {
    return game.player().bundleEvents.Contains(eventId) && game.events.GetBundleEventMeta(eventId);
}

bool LevelOfTheDayUpdateCommand::Validate(const CommandContext& game) const { return IsKnown(game, eventId); }

void LevelOfTheDayUpdateCommand::Execute(CommandContext& game, Player& player) const {
    EventState& event = player.bundleEvents.Get(eventId);
    LevelOfTheDayEventState& state = event.levelOfTheDay;
    const BundleEventMeta& meta = GetMeta(game, eventId);
    event.SetStarted(LevelOfTheDayEventState::GetFirstDay(meta, event)); // stored in case the server postpones the event
    int today = LevelOfTheDayEventState::GetDayIndex(&meta, event, now);
    if (state.stepState == StepState::levelCompleted) return; // the prize for a won level can be taken on any later day
    if (today == state.dayIndex) {
        if (state.stepState == StepState::eventStarted) {
            state.stepState = StepState::stepActive;
            state.failsCounter = 0;
        }
        return;
    }
    if (today < state.dayIndex) {
        // The clock was set back. If the level of a later day was won or lost, it counts as tomorrow's, so that the next one appears on
        // the day after tomorrow at the latest.
        if (state.stepState != StepState::stepActive) state.dayIndex = std::min(state.dayIndex, today + 1);
        return;
    }
    // The streak ends if the player didn't win, but tried the level or opened the game within the last day. A player who was only
    // away keeps the streak. The date of the last visit isn't enough to tell, because it is usually that of the current visit.
    bool wasHere = today == state.dayIndex + 1 && now - DateTime::FromUnixMillis(player.lastVisitActionDate) < TimeSpan::FromDays(1);
    bool leftUnwon = state.stepState == StepState::stepActive && (state.failsCounter > 0 || wasHere);
    if (state.stepState == StepState::stepFailed || leftUnwon) player.levelOfTheDay.activeStep = 0;
    state.failsCounter = 0;
    state.dayIndex = today;
    state.stepState = StepState::stepActive;
}

bool LevelOfTheDayFinishLevelCommand::Validate(const CommandContext& game) const { return IsKnown(game, eventId); }

void LevelOfTheDayFinishLevelCommand::Execute(CommandContext& game, Player& player) const {
    LevelOfTheDayEventState& state = player.bundleEvents.Get(eventId).levelOfTheDay;
    int attempt = state.failsCounter;
    if (state.stepState == StepState::stepActive) {
        if (success && state.failsCounter < maxAttempts) {
            state.stepState = StepState::levelCompleted;
            attempt = state.failsCounter + 1;
        } else if (!success) {
            attempt = ++state.failsCounter;
            if (state.failsCounter >= maxAttempts) {
                state.stepState = StepState::stepFailed;
                player.levelOfTheDay.activeStep = 0;
            }
        }
    }
    game.reports.OnLevelOfTheDayAttempt(success, attempt, player.levelOfTheDay.activeStep + 1);
}

bool LevelOfTheDayTransferRewardCommand::Validate(const CommandContext& game) const {
    const EventState* state = game.player().bundleEvents.GetOrNull(eventId);
    return state && state->levelOfTheDay.stepState == StepState::levelCompleted;
}

void LevelOfTheDayTransferRewardCommand::Execute(CommandContext& game, Player& player) const {
    int step = ++player.levelOfTheDay.activeStep;
    RewardHelper::ApplyRewards(player, game.reports, rewards, StatRewardType::levelOfTheDay, step);
    player.bundleEvents.Get(eventId).levelOfTheDay.stepState = StepState::prevStepCompleted;
}
