#pragma once
#include "commands/core/CommandContext.h"
#include "player/state/Player.h"
#include "ui/App.h"

// Has this player said yes to reports? Until then nothing of them may reach the disk or the network. Instant games don't ask.
inline bool HasConsent(const App& app) {
    return app.playerProxy.HasPlayer() && (app.platform.isIg || app.player().tracking.isAcceptedGDPR);
}
