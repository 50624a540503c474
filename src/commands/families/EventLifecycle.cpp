#include "commands/families/EventLifecycle.h"
#include "foundation/EvtType.h"
#include "foundation/Log.h"

static const Log cleanLog = Log::create<CleanEventsCommand>();
static constexpr int daysKept = 60;

void ActivateBundleEventCommand::Execute(CommandContext& game, Player& player) const {
    player.bundleEvents.Add(EventState(eventMeta.id, game.clock.UtcNow()));
    game.reports.OnSpecialEvent("activate", eventMeta.id, eventMeta.name);
    if (eventMeta.tpe == EvtType::hourCompetition)
        game.reports.OnHourCompetitionReady(eventMeta.id, eventMeta.hourCompetition.value_or(HourCompetition()).type);
    else if (eventMeta.tpe == EvtType::boatRace) game.reports.OnBoatRaceReady(eventMeta.id);
}

bool StartBundleEventCommand::Validate(const CommandContext& game) const {
    return eventMeta.IsStartsManually() && LiveEvents::IsActive(eventMeta, game.player(), now) &&
           !game.player().bundleEvents.Get(eventMeta.id).GetStarted(eventMeta);
}

void StartBundleEventCommand::Execute(CommandContext& game, Player& player) const {
    player.bundleEvents.Get(eventMeta.id).SetStarted(now);
    game.reports.OnSpecialEvent("start", eventMeta.id, eventMeta.name);
}

void CleanEventsCommand::Execute(CommandContext& game, Player& player) const {
    if (!game.events.loaded) return;
    DateTime now = game.clock.UtcNow();
    for (int eventId : player.bundleEvents.GetOldEventIds(daysKept, now)) {
        const BundleEventMeta* meta = game.events.GetBundleEventMeta(eventId);
        if (meta && LiveEvents::IsActive(*meta, player, now)) {
            cleanLog.warn(fmt::format("Trying to remove active event {}", eventId));
        } else {
            player.bundleEvents.Remove(eventId);
            cleanLog.info(fmt::format("Removed old event data for event {}", eventId));
        }
    }
}
