#include "player/PlayerProxy.h"
#include "foundation/Requirements.h"

Player& PlayerProxy::Loaded() const {
    Requirements::RequireNotNull(player, "No player is loaded yet");
    return *player;
}

void PlayerProxy::SetPlayer(std::unique_ptr<Player> loaded) {
    player = std::move(loaded);
    player->RaiseEventsTo(&playerListener);
}

const Player& PlayerProxy::Get() const { return Loaded(); }

Player& PlayerProxy::GetForCommand(PlayerWriteKey) { return Loaded(); }

PlayerLives::TimeContext PlayerProxy::GetActiveTownLivesContext() const {
    const Player& current = Get();
    return current.lives.ContextNow(current.ActiveTownId(), current.woodenLives.active);
}

void PlayerProxy::AssignCohort(int testId, int cohort) {
    Loaded().abTests.testId = testId;
    Loaded().abTests.cohort = cohort;
}
