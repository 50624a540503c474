#pragma once
#include "foundation/async/Either.h"
#include "player/gamedata/LiveEvents.h"

struct App;

// Starts live events for the player. Every call announces all running events again (BundleActiveEvent).
namespace EventActivation {

void ActivateAllBundleEvents(App& app, bool beginsNew = true); // beginsNew = false: only events that the player has begun continue

// Either `true`, or the reason why the event can't begin.
using Answer = Either<std::string, bool>;
Answer CanActivateNewEvent(const BundleEventMeta& meta, DateTime now, const Player& player);
Answer CanActivateNewEventNonDuplicated(const BundleEventMeta& meta, DateTime now, const App& app);

}
