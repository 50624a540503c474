#include "commands/families/WrongDate.h"
#include "commands/core/PlayerDiff.h"
#include "engine/Device.h"
#include "player/state/PlayerSave.h"

// ---- one visit

// Each function corrects something that the visit has left behind. `initial` is its value when the visit began, and `right` the value
// that it should have had then.

struct Shift {
    TimeSpan by;                                       // the time from the wrong date to the present date
    int days;                                          // the same difference in calendar days
    TimeSpan toLastRight;                              // from the wrong date to the last visit whose date was right
    bool isSure, isAgain;                              // see UndoWrongDateCommand

    // Corrects the date of something that can happen at any time. If it happened during the visit, it counts as done now.
    void Move(std::optional<DateTime>& date, const std::optional<DateTime>& initial, const std::optional<DateTime>& right) const {
        if (date == initial) date = right;
        else if (date) date = *date + by;
    }
    // Corrects the end of the period in which an item is unlimited, so that the player keeps the time that was left.
    void MoveEnd(int64_t& seconds, int64_t initial, int64_t right) const {
        seconds = seconds == initial ? right : std::max(right, seconds + static_cast<int64_t>(by.TotalSeconds()));
    }
    // Corrects the time of something that can be done once a day:
    // - If the visit's date was certainly wrong, it counts as done at the last visit whose date was right, so that the player
    //   never waits longer for the next time.
    // - If the visit's date may have been right, the time isn't changed, so that the player can do it again today.
    // - But if the date was set back at least twice, and the player did it less than six hours ago, the time is corrected.
    //   Otherwise players could do it again and again by setting the date back.
    void MoveLastTime(std::optional<DateTime>& time, const std::optional<DateTime>& initial, const std::optional<DateTime>& right,
                      DateTime now) const {
        const bool wasJustDone = isAgain && right && now - *right < TimeSpan::FromHours(6);
        if (!isSure && !wasJustDone) return;
        if (time == initial) {
            time = right;
        } else if (time) {
            const DateTime done = isSure ? *time + toLastRight : *time;
            time = std::min(*time + by, std::max(right.value_or(done), done));
        }
    }
};

static void CorrectLives(PlayerLives& lives, const PlayerLives& initial, const PlayerLives& right, const Shift& shift) {
    LivesDto dto = lives.ToDto();
    const LivesDto initialDto = initial.ToDto(), rightDto = right.ToDto();
    for (size_t town = 0; town < dto.townLives->size(); ++town) {
        int64_t& refillEnd = (*dto.townLives)[town].livesRefillTimeEnd;
        if (refillEnd != (*initialDto.townLives)[town].livesRefillTimeEnd) refillEnd += static_cast<int64_t>(shift.by.TotalSeconds());
        refillEnd = std::min(refillEnd, (*rightDto.townLives)[town].livesRefillTimeEnd);
    }
    PlayerLives corrected(dto);
    corrected.playerListener = lives.playerListener;
    shift.MoveEnd(corrected.unlimitedLivesTimeEnd, initial.unlimitedLivesTimeEnd, right.unlimitedLivesTimeEnd);
    lives = corrected;
}

static void CorrectItems(PlayerItems& items, const PlayerItems& initial, const PlayerItems& right, const Shift& shift) {
    for (const std::string& id : items.GetAllItemIds()) {
        auto endIn = [&](const PlayerItems& all) {
            const PlayerItem* item = all.GetItemState(id);
            return item ? item->unlimitedTimeEndSeconds : 0;
        };
        shift.MoveEnd(items.GetOrCreateItemState(id).unlimitedTimeEndSeconds, endIn(initial), endIn(right));
    }
}

static void CorrectRooms(PlayerRoomDecors& rooms, const PlayerRoomDecors& initial, const PlayerRoomDecors& right, const Shift& shift) {
    for (PlayerRoomDecor& room : rooms.rooms) {
        const PlayerRoomDecor *initialRoom = initial.GetByIdOrDefault(room.id), *rightRoom = right.GetByIdOrDefault(room.id);
        const bool isNew = !initialRoom || !rightRoom;
        if (isNew || room.activated != initialRoom->activated) room.activated = room.activated + shift.by;
        else room.activated = rightRoom->activated;
        if (!isNew && (room.state == initialRoom->state || room.state == RoomDecorState::endedTimeout)) room.state = rightRoom->state;
    }
}

using Day = LevelOfTheDayEventState;

static bool IsTried(const Day& day) { return day.failsCounter > 0 || day.stepState != StepState::stepActive; }

static Day CorrectDay(Day day, const Day& initial, const Day& right, const Shift& shift) {
    const bool isNew = day.dayIndex != initial.dayIndex;
    const bool isChanged = day.failsCounter != initial.failsCounter || day.stepState != initial.stepState;
    const bool isPlayed = isNew ? IsTried(day) : isChanged;
    if (!isPlayed) {
        // The level of the day wasn't played during this visit, so the state from before the visit is restored. There is one
        // exception: if the date may have been right and the previous level wasn't tried either, the newer level stays. A day
        // without a try doesn't end the series of won days.
        return shift.isSure || IsTried(right) ? right : day;
    }
    if (isNew && (shift.isSure || day.stepState == StepState::stepActive)) day.dayIndex += shift.days;
    if (shift.isSure) day.dayIndex = std::max(day.dayIndex, right.dayIndex);
    return day;
}

static void CorrectRace(BoatRaceEventState& race, const BoatRaceEventState& initial, const BoatRaceEventState& right, const Shift& shift) {
    if (!race.currentSession) return;
    DateTime& start = race.currentSession->startTime;
    const bool isNew = race.sessionsCount != initial.sessionsCount || !right.currentSession;
    start = isNew ? start + shift.by : right.currentSession->startTime;
}

// Whether the player has done anything in this event, apart from the level of the day. The fields cleared here change with time alone;
// any other change is the player's doing, including those in future types of events.
static bool IsPlayed(const EventState& event, const EventState& initial) {
    auto deedsIn = [](const EventState& state) {
        EventDto dto = state.ToDto();
        dto.activated = 0;
        dto.lastPopupShownDate.reset();
        dto.animationsShown.reset();
        if (dto.levelOfTheDay) dto.started.reset();
        dto.levelOfTheDay.reset();
        if (dto.hourCompetition) dto.hourCompetition->activePhaseEnded.reset();
        if (dto.boatRace && dto.boatRace->currentSession) dto.boatRace->currentSession = {.score = dto.boatRace->currentSession->score};
        return PlayerDto{.bundleEvents = {{std::move(dto)}}};
    };
    return !DiffPlayers(deedsIn(initial), deedsIn(event)).empty();
}

static void CorrectEvent(EventState& event, const EventState& initial, const EventState& right, const Shift& shift) {
    const Day day = CorrectDay(event.levelOfTheDay, initial.levelOfTheDay, right.levelOfTheDay, shift);
    if (IsPlayed(event, initial)) {
        if (event.levelOfTheDay.IsEmpty()) shift.Move(event.started, initial.started, right.started);
        CorrectRace(event.boatRace, initial.boatRace, right.boatRace, shift);
    } else {
        event = right;
    }
    event.levelOfTheDay = day;
}

static void CorrectEvents(PlayerBundleEvents& events, const PlayerBundleEvents& initial, const PlayerBundleEvents& right,
                          const Shift& shift) {
    for (const EventState& one : events.All()) {
        if (right.Contains(one.id)) continue;
        EventState& newEvent = events.Get(one.id);
        newEvent.levelOfTheDay = CorrectDay(newEvent.levelOfTheDay, {}, {}, shift);
    }
    for (const EventState& rightEvent : right.All()) {
        EventState* event = events.GetOrNull(rightEvent.id);
        const EventState* initialEvent = initial.GetOrNull(rightEvent.id);
        if (!event) events.Add(rightEvent);
        else CorrectEvent(*event, initialEvent ? *initialEvent : EventState(event->id, event->activated), rightEvent, shift);
    }
}

// Rounds the dates of the running game in the same way as saving does. Otherwise they would differ from the saved ones, as if the visit
// had changed them.
static void RoundDates(Player& player) {
    for (PlayerRoomDecor& room : player.roomDecors.rooms) room = PlayerRoomDecor(room.ToDto());
    for (const EventState& state : player.bundleEvents.All()) player.bundleEvents.Get(state.id) = EventState(state.ToDto());
    if (const auto wheel = player.wheelOfFortune.ToDto()) player.wheelOfFortune = PlayerWheelOfFortune(*wheel);
}

void UndoWrongDateCommand::Correct(Player& player) const {
    const Shift shift{
        .by = now - wrong,
        .days = static_cast<int>((now.Date() - wrong.Date()).Days()),
        .toLastRight = DateTime::FromUnixMillis(right.lastVisitActionDate) - wrong,
        .isSure = isSure,
        .isAgain = isAgain,
    };
    RoundDates(player);
    CorrectLives(player.lives, initial.lives, right.lives, shift);
    CorrectItems(player.items, initial.items, right.items, shift);
    CorrectRooms(player.roomDecors, initial.roomDecors, right.roomDecors, shift);
    CorrectEvents(player.bundleEvents, initial.bundleEvents, right.bundleEvents, shift);
    player.levelOfTheDay.activeStep = std::max(player.levelOfTheDay.activeStep, right.levelOfTheDay.activeStep);

    const DateTime localNow = now + TimeSpan(Device::LocalTicks() - Device::UtcTicks());
    shift.MoveLastTime(player.dailyGift.openedTime, initial.dailyGift.openedTime, right.dailyGift.openedTime, localNow);
    shift.MoveLastTime(player.wheelOfFortune.payerLastSpinTime, initial.wheelOfFortune.payerLastSpinTime,
                       right.wheelOfFortune.payerLastSpinTime, now);
    auto& received = player.giftLink.received1TimeMillis;
    if (isSure && received == initial.giftLink.received1TimeMillis) received = right.giftLink.received1TimeMillis;
    else if (isSure && received) *received += static_cast<int64_t>(shift.toLastRight.TotalMilliseconds());
    player.lastVisitActionDate = right.lastVisitActionDate;
}

// ---- all visits

static constexpr int64_t day = 86'400'000;

// Returns only the parts of the player's state that a wrong date can affect.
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
    if (!visits.empty() && known != last && known == DateOf(visits.size() - 1))           // the last visit was never saved
        visits.pop_back();
    else if (known != last)                         // another player, or the same player after playing on another device
        visits.clear();
    visits.push_back({Keep(game.player()), {}});
    last = now;
    ForgetRefuted(now);
    ForgetSurplus(now);
    const size_t lastRight = FindRight(now);
    if (lastRight + 1 < visits.size()) RepeatAfter(lastRight, commands, game, now);
}

// Repeats the player's actions of each visit after the one at `lastRight`, as if they happened now.
void EarlierVisits::RepeatAfter(size_t lastRight, CommandsModule& commands, const CommandContext& game, int64_t now) {
    Player right(game.platform, visits[lastRight].left);
    for (size_t i = lastRight + 1; i < visits.size(); ++i) {
        const Visit& former = visits[i - 1];
        const Player initial(game.platform, former.corrected.value_or(former.left));
        const DateTime wrong = DateTime::FromUnixMillis(DateOf(i));
        const UndoWrongDateCommand undo{initial,          right, wrong, DateTime::FromUnixMillis(now), IsLastWrong(lastRight, now),
                                        WasSetBackTwice()};
        if (i + 1 < visits.size()) {
            Player corrected(game.platform, visits[i].left);
            undo.Correct(corrected);
            right = std::move(corrected);
        } else {
            commands.ExecuteOrFail(undo);
        }
    }
    visits.back().corrected = Keep(game.player());
}

// Returns the visit with the newest date that isn't in the future. If all dates are in the future, returns the one with the
// earliest date. If two dates are less than `leap` apart, the later visit counts.
size_t EarlierVisits::FindRight(int64_t now) const {
    size_t right = visits.size() - 1;
    for (size_t i = right; i-- > 0;) {
        const int64_t date = DateOf(i), best = DateOf(right);
        if (best > now + leap ? date + leap < best : date <= now + leap && date > best + leap) right = i;
    }
    return right;
}

// Returns whether the last visit's date is certainly wrong. That is the case if it is in the future, or if two earlier visits
// have later dates that are more than six hours apart.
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

// Forgets a visit with a future date as soon as the visits after it cover more than three days, because then its date was wrong.
// The state of a new player, whose date is 0, is forgotten after one day.
void EarlierVisits::ForgetRefuted(int64_t now) {
    const auto isInFuture = [&](size_t i) { return DateOf(i) > now + leap; };
    for (size_t i = visits.size() - 1; i-- > 0;) {
        const int64_t contradicted = DateOf(visits.size() - 1) - DateOf(i + 1);
        if ((DateOf(i) == 0 && contradicted > day) || (isInFuture(i) && !isInFuture(visits.size() - 1) && contradicted > 3 * day))
            visits.erase(visits.begin() + (ptrdiff_t)i);
    }
}

// Keeps only `most` visits. First forgets old visits whose date is close to the next visit's date. So one visit before each jump
// of the date is kept, however often the game was opened after it.
void EarlierVisits::ForgetSurplus(int64_t now) {
    const auto distance = [&](size_t i) {
        return std::abs(static_cast<double>(DateOf(i + 1) - DateOf(i))) / (std::abs(static_cast<double>(now - DateOf(i))) + 1);
    };
    while (visits.size() > most) {
        size_t closest = 0;
        for (size_t i = 1; i + 1 < visits.size(); ++i)
            if (distance(i) < distance(closest)) closest = i;
        visits.erase(visits.begin() + (ptrdiff_t)closest);
    }
}
