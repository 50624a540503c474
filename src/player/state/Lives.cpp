#include "player/state/Lives.h"
#include "engine/Errors.h"
#include "foundation/CommonUtils.h"
#include "foundation/Log.h"
#include "foundation/Requirements.h"
#include "foundation/time/ServerTime.h"
#include "player/state/Constants.h"
#include "player/state/Lists.h"

static const Log livesLog = Log::create("PlayerLives");

using CommonUtils::IntOrNull;
using Constants::MaxLives;
using Constants::SecondsForRefillOneLife;

int PlayerLives::TimeContext::GetCurrentLivesNoInf() const {
    if (townLives->extraLives >= 1) return MaxLives + townLives->extraLives;
    int64_t seconds = GetSecondsToRefillAllLives();
    if (seconds < 1) return MaxLives;
    double missing = std::ceil(static_cast<double>(seconds) / SecondsForRefillOneLife);
    return missing >= MaxLives ? 0 : MaxLives - static_cast<int>(missing);
}

int PlayerLives::TimeContext::GetCurrentLives() const {
    return IsUnlimitedLives() ? std::numeric_limits<int>::max() : GetCurrentLivesNoInf();
}

bool PlayerLives::TimeContext::IsMaxLivesOrUnlimited() const { return IsUnlimitedLives() || GetCurrentLivesNoInf() >= MaxLives; }

int64_t PlayerLives::TimeContext::GetSecondsLeftToNextLife() const {
    return IsMaxLivesOrUnlimited() ? -1 : GetSecondsToRefillAllLives() % SecondsForRefillOneLife;
}

int64_t PlayerLives::TimeContext::GetSecondsOfRemainUnlimited() const {
    if (!IsUnlimitedLives()) {
        livesLog.error("Invalid state for Lives:GetSecondsOfRemainUnlimited");
        return -1;
    }
    return lives->unlimitedLivesTimeEnd - nowSeconds;
}

void PlayerLives::ChangingContext::RemoveOneLife() {
    if (IsUnlimitedLives()) return;
    Requirements::TrueOrFail(GetCurrentLivesNoInf() > 0, "Cannot remove life when player has zero lives");
    if (changingTown.extraLives >= 1) --changingTown.extraLives;
    else changingTown.livesRefillTimeEnd = std::max(changingTown.livesRefillTimeEnd, nowSeconds) + SecondsForRefillOneLife;
    MaybeCleanUnlimitedLivesTimeEnd();
    Raise(changing.playerListener, LivesCountChangedEvent(-1));
}

void PlayerLives::ChangingContext::AddLives(int count) {
    if (IsUnlimitedLives()) return;
    const int64_t before = GetCurrentLivesNoInf(), missing = MaxLives - before - count;
    if (missing < 1) {
        changingTown.livesRefillTimeEnd = nowSeconds;
        changingTown.extraLives = static_cast<int>(std::min<int64_t>(-missing, PlayerDto::greatestCount));
    } else if (before >= MaxLives) { // no life was missing until now, so the refill starts now
        changingTown.livesRefillTimeEnd = nowSeconds + missing * SecondsForRefillOneLife;
        changingTown.extraLives = 0;
    } else {
        changingTown.livesRefillTimeEnd -= static_cast<int64_t>(count) * SecondsForRefillOneLife;
    }
    MaybeCleanUnlimitedLivesTimeEnd();
    Raise(changing.playerListener, LivesCountChangedEvent(count));
}

void PlayerLives::ChangingContext::AddUnlimitedLives(int64_t durationSeconds) {
    if (IsUnlimitedLives()) changing.unlimitedLivesTimeEnd += durationSeconds;
    else changing.unlimitedLivesTimeEnd = ServerTime::GetTimeUnixSeconds() + durationSeconds;
}

void PlayerLives::ChangingContext::MaybeCleanUnlimitedLivesTimeEnd() {
    if (!IsUnlimitedLives()) changing.unlimitedLivesTimeEnd = 0;
}

PlayerLives::PlayerLives(const LivesDto& dto) : unlimitedLivesTimeEnd(dto.unlimitedLivesTimeEnd.value_or(0)) {
    if (!dto.townLives) {
        townLives[0] = {dto.livesRefillTimeEnd, dto.extraLives.value_or(0)};
        return;
    }
    for (size_t i = 0; i < std::min(townLives.size(), dto.townLives->size()); ++i) {
        const TownLivesDto& town = (*dto.townLives)[i];
        townLives[i] = {town.livesRefillTimeEnd, town.extraLives.value_or(0)};
    }
}

LivesDto PlayerLives::ToDto() const {
    LivesDto dto{townLives[0].livesRefillTimeEnd, IntOrNull(townLives[0].extraLives), CommonUtils::LongOrNull(unlimitedLivesTimeEnd),
                 std::vector<TownLivesDto>()};
    for (const TownLives& town : townLives) dto.townLives->push_back({town.livesRefillTimeEnd, IntOrNull(town.extraLives)});
    return dto;
}

const TownLives& PlayerLives::Town(int townId, bool woodenLivesActive) const {
    int id = woodenLivesActive ? townId : 1;
    if (id < 1 || id > static_cast<int>(townLives.size())) throw OutOfRangeError(fmt::format("Key {} not found in townLives", id));
    return townLives[id - 1];
}

PlayerLives::TimeContext PlayerLives::Context(int townId, bool woodenLivesActive, int64_t nowSeconds) const {
    return {*this, Town(townId, woodenLivesActive), nowSeconds};
}

PlayerLives::ChangingContext PlayerLives::Context(int townId, bool woodenLivesActive, int64_t nowSeconds) {
    return {*this, const_cast<TownLives&>(Town(townId, woodenLivesActive)), nowSeconds};
}

PlayerLives::TimeContext PlayerLives::ContextNow(int townId, bool woodenLivesActive) const {
    return Context(townId, woodenLivesActive, ServerTime::GetTimeUnixSeconds());
}

PlayerLives::ChangingContext PlayerLives::ContextNow(int townId, bool woodenLivesActive) {
    return Context(townId, woodenLivesActive, ServerTime::GetTimeUnixSeconds());
}

void PlayerLives::PullBackRefill(int64_t nowSeconds) {
    for (TownLives& town : townLives)
        town.livesRefillTimeEnd = std::min(town.livesRefillTimeEnd, nowSeconds + MaxLives * SecondsForRefillOneLife);
}

std::optional<WoodenLivesDto> PlayerWoodenLives::ToDto() const {
    return NullIfEmpty(WoodenLivesDto{CommonUtils::TrueOrNull(welcomePopupShown)});
}
