#include "events/core/EventActivation.h"
#include "commands/core/CommandsOldModule.h"
#include "commands/families/EventLifecycle.h"
#include "events/core/EventKind.h"
#include "foundation/Log.h"
#include "ui/App.h"
#include "ui/events/UIEventManager.h"
#include "ui/events/UIEvents.h"

namespace EventActivation {

static const Log logger = Log::create("BundleEventManager");

Answer CanActivateNewEvent(const BundleEventMeta& meta, DateTime now, const Player& player) {
    if (now < meta.start) return "not started yet";
    if (meta.pass < now) return "already passed";
    const int minLevel = BundleEventMeta::GetMinLevel(meta.tpe);
    if (player.CampaignProgress() < minLevel) return fmt::format("minLevel {} not reached {}", player.CampaignProgress(), minLevel);
    return true;
}
Answer CanActivateNewEventNonDuplicated(const BundleEventMeta& meta, DateTime now, const App& app) {
    const Answer answer = CanActivateNewEvent(meta, now, app.player());
    if (answer.IsLeft()) return answer;
    const EventKind* kind = FindEventKind(meta.tpe);
    // Otherwise an event of an unknown type would count levels and log warnings without ever having a button.
    if (!kind) return "no feature has registered this type of event";
    if (std::string refusal = kind->refusal ? kind->refusal(app) : ""; !refusal.empty()) return refusal;
    const BundleEventMeta* same = kind->severalAtOnce ? nullptr : app.game->events.GetFirstActive(meta.tpe, app.player(), now);
    if (same) return "already have event with the same type " + same->ToString();
    return true;
}

// Activates the event if it may begin. Returns a line for the log.
static std::string MaybeActivateHappening(App& app, const BundleEventMeta& meta, bool beginsNew) {
    const DateTime now = ServerTime::GetUtcNow();
    const PlayerBundleEvents& states = app.player().bundleEvents;
    const EventState* state = states.GetOrNull(meta.id);
    std::string message = "Active event " + meta.ToString();
    if (state) {
        if (!meta.HasBegun(*state, now)) return "Not begun yet, though a wrong date had activated it: " + meta.ToString();
        if (state->finished) return "Bundle finished, not activating " + meta.ToString();
        if (meta.IsFinished(*state, now)) return "Event finished by date " + meta.ToString();
    } else {
        const Answer answer = beginsNew ? CanActivateNewEventNonDuplicated(meta, now, app) : Answer("waiting for the server's events file");
        if (answer.IsLeft()) return fmt::format("Cannot activate new event right now: {}, {}", answer.GetLeft(), meta.ToString());
        app.commandsOld->Execute(ActivateBundleEventCommand{meta});
        message = "Activated event " + meta.ToString();
        state = &states.Get(meta.id);
    }
    UIEventManager::OnEvent(BundleActiveEvent({meta, *state}, meta.tpe));
    return message;
}

void ActivateAllBundleEvents(App& app, bool beginsNew) {
    if (!app.game->events.loaded) return;
    for (BundleEventMeta& meta : *app.game->events.loaded) {
        std::string message = MaybeActivateHappening(app, meta, beginsNew);
        if (message == meta.activationMessage) continue;
        logger.info(message);
        meta.activationMessage = std::move(message);
    }
}

}
