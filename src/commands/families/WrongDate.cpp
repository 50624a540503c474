#include "commands/families/WrongDate.h"

// How far moments that were written under the wrong date have to move. One that stood there before stays.
struct Shift {
    TimeSpan by;

    void Move(DateTime& moment, const DateTime& before) const {
        if (moment != before) {
            moment = moment + by;
        }
    }
    template<class T> void Move(std::optional<T>& moment, const std::optional<T>& before) const {
        if (moment && moment != before) {
            moment = *moment + by;
        }
    }
    // The end of something unlimited, or of a wait: what was left of it isn't lost.
    void MoveEnd(int64_t& seconds, int64_t before) const {
        if (seconds != before) {
            seconds = std::max(before, seconds + (int64_t)by.TotalSeconds());
        }
    }
};

static void Correct(PlayerLives& lives, const PlayerLives& before, Shift shift) {
    LivesDto dto = lives.ToDto();
    const LivesDto old = before.ToDto();
    for (size_t i = 0; i < dto.townLives->size(); ++i) {
        int64_t& refillEnd = (*dto.townLives)[i].livesRefillTimeEnd;
        const int64_t oldEnd = (*old.townLives)[i].livesRefillTimeEnd;
        if (shift.by > TimeSpan()) {                   // under an earlier date the wait seemed endless and was cut
            refillEnd = oldEnd;
        } else {
            shift.MoveEnd(refillEnd, oldEnd);
        }
    }
    Notices* notices = lives.notices;
    const int64_t unlimitedEnd = lives.unlimitedLivesTimeEnd;
    lives = PlayerLives(dto);
    lives.notices = notices;
    lives.unlimitedLivesTimeEnd = unlimitedEnd;
    shift.MoveEnd(lives.unlimitedLivesTimeEnd, before.unlimitedLivesTimeEnd);
}

static void Correct(PlayerItems& items, const PlayerItems& before, Shift shift) {
    for (const std::string& id : items.GetAllItemIds()) {
        const PlayerItem* old = before.GetItemState(id);
        shift.MoveEnd(items.GetOrCreateItemState(id).unlimitedTimeEndSeconds, old ? old->unlimitedTimeEndSeconds : 0);
    }
}

static void Correct(PlayerRoomDecors& rooms, const PlayerRoomDecors& before, Shift shift) {
    for (PlayerRoomDecor& room : rooms.rooms) {
        const PlayerRoomDecor* old = before.GetByIdOrDefault(room.id);
        if (!old) {
            room.activated = std::max(room.activated, room.activated + shift.by);              // no day of its week is lost
        } else if (room.state == RoomDecorState::endedTimeout) {
            room.state = old->state;
        }
    }
}

// What only the player changes in an event, never the calendar.
static auto DeedsIn(const EventState& state) {
    const auto& race = state.boatRace.currentSession;
    return std::tuple(state.maxWinLevelNum, state.finished, state.rewardsTaken, state.started, state.bracelet.score, state.segmentOffer.boughtProducts,
                      state.firsttry.playedLevels, state.gemFever.currentLevel, state.gemRiver.currentLevel, state.hourCompetition.score,
                      state.boatRace.sessionsCount, race ? race->score : -1);
}
static bool HasPlayed(const LevelOfTheDayEventState& day, const LevelOfTheDayEventState& before) {
    if (day.dayIndex == before.dayIndex) {
        return day.failsCounter != before.failsCounter || day.stepState != before.stepState;
    }
    return day.failsCounter > 0 || day.stepState != StepState::stepActive;
}

static void Correct(Player& player, const Player& before, Shift shift, int days) {
    for (const EventState& old : before.bundleEvents.All()) {
        EventState* state = player.bundleEvents.GetOrNull(old.id);
        if (!state) {
            player.bundleEvents.Add(old);
        } else if (DeedsIn(*state) == DeedsIn(old) && !HasPlayed(state->levelOfTheDay, old.levelOfTheDay)) {
            if (state->levelOfTheDay.dayIndex != old.levelOfTheDay.dayIndex) {
                player.levelOfTheDay = before.levelOfTheDay;
            }
            *state = old;
        } else {
            shift.Move(state->started, old.started);
            if (state->levelOfTheDay.dayIndex != old.levelOfTheDay.dayIndex) {
                state->levelOfTheDay.dayIndex += days;
            }
            if (state->boatRace.sessionsCount != old.boatRace.sessionsCount && state->boatRace.currentSession) {
                state->boatRace.currentSession->startTime = state->boatRace.currentSession->startTime + shift.by;
            }
        }
    }
}

void UndoWrongDateCommand::Execute(CommandContext&, Player& player) const {
    const Shift shift{now - wrong};
    Correct(player.lives, before.lives, shift);
    Correct(player.items, before.items, shift);
    Correct(player.roomDecors, before.roomDecors, shift);
    Correct(player, before, shift, (int)(now.Date() - wrong.Date()).Days());
    shift.Move(player.dailyGift.openedTime, before.dailyGift.openedTime);
    if (auto& received = player.giftLink.received1TimeMillis; received && received != before.giftLink.received1TimeMillis) {
        *received += (int64_t)shift.by.TotalMilliseconds();
    }
    player.lastVisitActionDate = before.lastVisitActionDate;
}
