#include "commands/families/WrongDate.h"
#include "commands/core/PlayerDiff.h"
#include "engine/Device.h"
#include "player/state/PlayerSave.h"

// ---- one visit

// Moves the dates in the player's state by `by`. A date that the visit didn't change gets its earlier value back; one that was written
// during the visit counts as written now.
struct Shift {
    TimeSpan by;
    TimeSpan toLastRight;                              // from the wrong date to the last visit whose date was right
    bool isSure = true, isAgain = false;

    void Move(DateTime& moment, const DateTime& began, const DateTime& before) const { moment = moment == began ? before : moment + by; }
    template<class T> void Move(std::optional<T>& moment, const std::optional<T>& began, const std::optional<T>& before) const {
        if (moment == began) moment = before;
        else if (moment) moment = *moment + by;
    }
    // Moves the end of an unlimited period or of a wait, so that the time that was left isn't lost.
    void MoveEnd(int64_t& seconds, int64_t began, int64_t before) const {
        seconds = seconds == began ? before : std::max(before, seconds + static_cast<int64_t>(by.TotalSeconds()));
    }
    // For something that can be done once a day. After a wrong date it counts as done at the last visit whose date was right, so
    // that the player never waits longer for the next time. If the visit's date may have been right, the time isn't changed: it was
    // done on an earlier day, so the player may do it again today. But if the date was set back before, and the last time was less
    // than six hours ago, the time is corrected all the same, so that the player gains nothing by setting the date back.
    void MoveLastTime(std::optional<DateTime>& moment, const std::optional<DateTime>& began, const std::optional<DateTime>& before,
                      DateTime now) const {
        const bool isJustDone = isAgain && before && now - *before < TimeSpan::FromHours(6);
        if (!isSure && !isJustDone) return;
        if (moment == began) {
            moment = before;
        } else if (moment) {
            const DateTime done = isSure ? *moment + toLastRight : *moment;
            moment = std::min(*moment + by, std::max(before.value_or(done), done));
        }
    }
};

static void Correct(PlayerLives& lives, const PlayerLives& began, const PlayerLives& before, Shift shift) {
    LivesDto dto = lives.ToDto();
    const LivesDto then = began.ToDto(), old = before.ToDto();
    for (size_t i = 0; i < dto.townLives->size(); ++i) {
        int64_t& refillEnd = (*dto.townLives)[i].livesRefillTimeEnd;
        const int64_t oldEnd = (*old.townLives)[i].livesRefillTimeEnd;
        const bool isTouched = refillEnd != (*then.townLives)[i].livesRefillTimeEnd;
        refillEnd = std::min(oldEnd, isTouched ? refillEnd + static_cast<int64_t>(shift.by.TotalSeconds()) : refillEnd);
    }
    PlayerListener* playerListener = lives.playerListener;
    lives = PlayerLives(dto);
    lives.playerListener = playerListener;
    shift.MoveEnd(lives.unlimitedLivesTimeEnd, began.unlimitedLivesTimeEnd, before.unlimitedLivesTimeEnd);
}

static void Correct(PlayerItems& items, const PlayerItems& began, const PlayerItems& before, Shift shift) {
    for (const std::string& id : items.GetAllItemIds()) {
        auto endIn = [&](const PlayerItems& all) {
            const PlayerItem* item = all.GetItemState(id);
            return item ? item->unlimitedTimeEndSeconds : 0;
        };
        shift.MoveEnd(items.GetOrCreateItemState(id).unlimitedTimeEndSeconds, endIn(began), endIn(before));
    }
}

static void Correct(PlayerRoomDecors& rooms, const PlayerRoomDecors& began, const PlayerRoomDecors& before, Shift shift) {
    for (PlayerRoomDecor& room : rooms.rooms) {
        const PlayerRoomDecor *then = began.GetByIdOrDefault(room.id), *old = before.GetByIdOrDefault(room.id);
        if (!then || !old) {
            room.activated = room.activated + shift.by;
            continue;
        }
        shift.Move(room.activated, then->activated, old->activated);
        if (room.state == then->state || room.state == RoomDecorState::endedTimeout) room.state = old->state;
    }
}

// Whether the player has done anything in this event. The fields cleared here also change without the player. Any other difference
// means that the player has played, even in types of events that are added later.
static bool IsPlayed(const EventState& state, const EventState& began) {
    auto deedsIn = [](const EventState& event) {
        EventDto dto = event.ToDto();
        dto.activated = 0;
        dto.lastPopupShownDate.reset();
        dto.animationsShown.reset();
        if (dto.levelOfTheDay) dto.started.reset();
        dto.levelOfTheDay.reset();
        if (dto.hourCompetition) dto.hourCompetition->activePhaseEnded.reset();
        if (dto.boatRace && dto.boatRace->currentSession) dto.boatRace->currentSession = {.score = dto.boatRace->currentSession->score};
        return PlayerDto{.bundleEvents = {{std::move(dto)}}};
    };
    return !DiffPlayers(deedsIn(began), deedsIn(state)).empty();
}
using Day = LevelOfTheDayEventState;

static void Correct(Day& day, const Day& began, const Day& before, Shift shift, int days) {
    const bool isSameDay = day.dayIndex == began.dayIndex, isActive = day.stepState == StepState::stepActive;
    const bool hasPlayed =
        isSameDay ? day.failsCounter != began.failsCounter || day.stepState != began.stepState : day.failsCounter > 0 || !isActive;
    if (hasPlayed) {
        if (!isSameDay && (isActive || shift.isSure)) day.dayIndex += days;
        if (shift.isSure) day.dayIndex = std::max(day.dayIndex, before.dayIndex);
    } else if (shift.isSure || before.failsCounter > 0 || before.stepState != StepState::stepActive) {
        day = before;
    }                                                  // otherwise the player may have been away that day, which doesn't end the streak
}

static void Correct(Player& player, const Player& began, const Player& before, Shift shift, int days) {
    for (const EventState& one : player.bundleEvents.All())
        if (!before.bundleEvents.Contains(one.id)) Correct(player.bundleEvents.Get(one.id).levelOfTheDay, {}, {}, shift, days);
    for (const EventState& old : before.bundleEvents.All()) {
        EventState* state = player.bundleEvents.GetOrNull(old.id);
        if (!state) {
            player.bundleEvents.Add(old);
            continue;
        }
        const EventState* known = began.bundleEvents.GetOrNull(old.id);
        const EventState then = known ? *known : EventState(old.id, state->activated);
        Day day = state->levelOfTheDay;
        Correct(day, then.levelOfTheDay, old.levelOfTheDay, shift, days);
        if (!IsPlayed(*state, then)) {
            *state = old;
        } else {
            if (state->levelOfTheDay.IsEmpty()) shift.Move(state->started, then.started, old.started);
            if (auto& race = state->boatRace.currentSession) {
                const bool isNew = state->boatRace.sessionsCount != then.boatRace.sessionsCount || !old.boatRace.currentSession;
                race->startTime = isNew ? race->startTime + shift.by : old.boatRace.currentSession->startTime;
            }
        }
        state->levelOfTheDay = day;
    }
    player.levelOfTheDay.activeStep = std::max(player.levelOfTheDay.activeStep, before.levelOfTheDay.activeStep);
}

// Rounds the dates of the running game in the same way as saving does. Otherwise they would differ from the saved ones, as if the visit
// had changed them.
static void RoundDates(Player& player) {
    for (PlayerRoomDecor& room : player.roomDecors.rooms) room = PlayerRoomDecor(room.ToDto());
    for (const EventState& state : player.bundleEvents.All()) player.bundleEvents.Get(state.id) = EventState(state.ToDto());
    if (const auto wheel = player.wheelOfFortune.ToDto()) player.wheelOfFortune = PlayerWheelOfFortune(*wheel);
}

void UndoWrongDateCommand::Correct(Player& player) const {
    RoundDates(player);
    const Shift shift{now - wrong, DateTime::FromUnixMillis(before.lastVisitActionDate) - wrong, isSure, isAgain};
    const TimeSpan zone(Device::LocalTicks() - Device::UtcTicks());
    ::Correct(player.lives, began.lives, before.lives, shift);
    ::Correct(player.items, began.items, before.items, shift);
    ::Correct(player.roomDecors, began.roomDecors, before.roomDecors, shift);
    ::Correct(player, began, before, shift, static_cast<int>((now.Date() - wrong.Date()).Days()));
    shift.MoveLastTime(player.dailyGift.openedTime, began.dailyGift.openedTime, before.dailyGift.openedTime, now + zone);
    shift.MoveLastTime(player.wheelOfFortune.payerLastSpinTime, began.wheelOfFortune.payerLastSpinTime,
                       before.wheelOfFortune.payerLastSpinTime, now);
    auto& received = player.giftLink.received1TimeMillis;
    if (isSure && received == began.giftLink.received1TimeMillis) received = before.giftLink.received1TimeMillis;
    else if (isSure && received) *received += static_cast<int64_t>(shift.toLastRight.TotalMilliseconds());
    player.lastVisitActionDate = before.lastVisitActionDate;
}

// ---- all visits

static constexpr int64_t day = 86'400'000;

// Returns the parts of the state that a date can change.
static PlayerDto Keep(const Player& player) {
    PlayerDto all = player.ToDtoWithoutJournal();
    return {.lastVisitActionDate = all.lastVisitActionDate,
            .items = std::move(all.items),
            .lives = std::move(all.lives),
            .dailyGift = all.dailyGift,
            .bundleEvents = std::move(all.bundleEvents),
            .levelOfTheDay = all.levelOfTheDay,
            .giftLink = std::move(all.giftLink),
            .wheelOfFortune = all.wheelOfFortune,
            .roomDecors = std::move(all.roomDecors)};
}

EarlierVisits::EarlierVisits(std::string_view lines) {
    auto next = [&] {
        const size_t end = lines.find('\n');
        const std::string line(lines.substr(0, end));
        lines.remove_prefix(end == lines.npos ? lines.size() : end + 1);
        return line;
    };
    last = std::stoll(next());
    while (!lines.empty()) {
        Visit visit{DeserializeToDto(next()), {}};
        if (const std::string corrected = next(); !corrected.empty()) visit.corrected = DeserializeToDto(corrected);
        visits.push_back(std::move(visit));
    }
}

std::string EarlierVisits::ToText() const {
    std::string text = std::to_string(last);
    for (const Visit& visit : visits) {
        text += '\n' + JsonHelper::SerializeToString(visit.left) + '\n';
        if (visit.corrected) text += JsonHelper::SerializeToString(*visit.corrected);
    }
    return text;
}

void EarlierVisits::Begin(CommandsModule& commands, const CommandContext& game, int64_t now) {
    const int64_t known = game.player().lastVisitActionDate;
    if (!visits.empty() && known != last && known == DateOf(visits.size() - 1))           // the game ended before that visit was saved
        visits.pop_back();
    else if (known != last)                         // another player, or the same one has played on another device since
        visits.clear();
    visits.push_back({Keep(game.player()), {}});
    last = now;
    ForgetSome(now);
    const size_t right = FindRight(now);
    if (right + 1 == visits.size()) return;
    // Applies everything that the player did in the visits after `right` again, as if it were done now.
    Player before(game.platform, visits[right].left);
    for (size_t i = right + 1;; ++i) {
        const Visit& former = visits[i - 1];
        const Player began(game.platform, former.corrected.value_or(former.left));
        const DateTime wrong = DateTime::FromUnixMillis(DateOf(i));
        const UndoWrongDateCommand undo{began, before, wrong, DateTime::FromUnixMillis(now), IsLastWrong(right, now), WasSetBackTwice()};
        if (i + 1 == visits.size()) {
            commands.ExecuteOrFail(undo);
            break;
        }
        Player then(game.platform, visits[i].left);
        undo.Correct(then);
        before = std::move(then);
    }
    visits.back().corrected = Keep(game.player());
}

// Returns the visit with the newest date that isn't in the future, or else with the nearest one. If two dates are less than `leap`
// apart, the later visit counts.
size_t EarlierVisits::FindRight(int64_t now) const {
    size_t right = visits.size() - 1;
    for (size_t i = right; i-- > 0;) {
        const int64_t date = DateOf(i), best = DateOf(right);
        if (best > now + leap ? date + leap < best : date <= now + leap && date > best + leap) right = i;
    }
    return right;
}

// Returns whether the last visit's date, which the current one contradicts, was certainly wrong: it is in the future, or a visit on
// another day contradicts it, too.
bool EarlierVisits::IsLastWrong(size_t right, int64_t now) const {
    const int64_t date = DateOf(visits.size() - 1);
    return date > now + leap || std::any_of(visits.begin(), visits.begin() + (ptrdiff_t)right, [&](const Visit& visit) {
               const int64_t other = visit.left.lastVisitActionDate;
               return other > date + leap && other + day / 4 < DateOf(right);
           });
}

bool EarlierVisits::WasSetBackTwice() const {
    int times = 0;
    for (size_t i = 1; i < visits.size(); ++i) times += DateOf(i) + leap < DateOf(i - 1);
    return times >= 2;
}

void EarlierVisits::ForgetSome(int64_t now) {
    // If visits contradict a future date for three days, that date was wrong and is forgotten. The time before the first
    // visit is forgotten after one day.
    const auto isToCome = [&](size_t i) { return DateOf(i) > now + leap; };
    for (size_t i = visits.size() - 1; i-- > 0;) {
        const int64_t played = DateOf(visits.size() - 1) - DateOf(i + 1);
        if ((DateOf(i) == 0 && played > day) || (isToCome(i) && !isToCome(visits.size() - 1) && played > 3 * day))
            visits.erase(visits.begin() + (ptrdiff_t)i);
    }
    // If there are too many visits, forgets the one that is closest to its successor in relation to its distance from now. So
    // one visit before each jump of the date is kept, however often the game was opened after it.
    while (visits.size() > most) {
        auto distance = [&](size_t i) {
            return std::abs(static_cast<double>(DateOf(i + 1) - DateOf(i))) / (std::abs(static_cast<double>(now - DateOf(i))) + 1);
        };
        size_t closest = 0;
        for (size_t i = 1; i + 1 < visits.size(); ++i)
            if (distance(i) < distance(closest)) closest = i;
        visits.erase(visits.begin() + (ptrdiff_t)closest);
    }
}
