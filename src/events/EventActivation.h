#pragma once
#include "foundation/Either.h"
#include "player/gamedata/LiveEvents.h"

struct App;

// Which events begin for the player. Everything that runs is announced on the bus (BundleActiveEvent) at each pass, again and
// again.
namespace EventActivation {

void ActivateAllBundleEvents(App& app, bool beginsNew = true);      // false: only what the player has begun goes on

// Either `true`, or the reason why the event can't begin.
using Answer = Either<std::string, bool>;
Answer CanActivateNewEvent(const BundleEventMeta& meta, DateTime now, const Player& player);
Answer CanActivateNewEventNonDuplicated(const BundleEventMeta& meta, DateTime now, const App& app);

}
