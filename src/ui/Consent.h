#pragma once
#include "commands/core/CommandContext.h"
#include "player/state/Player.h"
#include "ui/App.h"

// True if the player has agreed to reports (analytics and the like). Until then no report may be written to disk or sent over the
// network. Instant games don't ask for consent, so in them this is true as soon as a player has been loaded.
inline bool HasConsent(const App& app) {
    return app.playerProxy.HasPlayer() && (app.platform.isIg || app.player().tracking.isAcceptedGDPR);
}
