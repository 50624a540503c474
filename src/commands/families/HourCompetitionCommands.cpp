#include "commands/families/HourCompetitionCommands.h"

// Returns when the player started the event; none if they haven't started it or the event isn't known.
static std::optional<DateTime> GetStart(const CommandContext& game, int eventId) {
    const EventState* state = game.player().bundleEvents.GetOrNull(eventId);
    const BundleEventMeta* meta = game.events.GetBundleEventMeta(eventId);
    return state && meta ? state->GetStarted(*meta) : std::nullopt;
}

bool HCSetGroupCommand::Validate(const CommandContext& game) const {
    const EventState* state = game.player().bundleEvents.GetOrNull(bundleId);
    return state && !state->hourCompetition.groupId;
}

bool HCAddScoreCommand::Validate(const CommandContext& game) const { return GetStart(game, id).has_value(); }

void HCAddScoreCommand::Execute(CommandContext& game, Player& player) const {
    int seconds = SecondsSince(*GetStart(game, id), now);
    player.bundleEvents.Get(id).hourCompetition.AddScore(seconds, score);
}

bool HCActivePhaseEndedCommand::Validate(const CommandContext& game) const {
    return GetStart(game, id) && game.events.GetBundleEventMeta(id)->IsCollectRewardState(game.player().bundleEvents.Get(id), now);
}

void HCActivePhaseEndedCommand::Execute(CommandContext& game, Player& player) const {
    player.bundleEvents.Get(id).hourCompetition.activePhaseEnded = true;
    const BundleEventMeta& meta = *game.events.GetBundleEventMeta(id);
    game.reports.OnHourCompetitionComplete(isWin, score, id, meta.hourCompetition.value_or(HourCompetition()).type);
}
