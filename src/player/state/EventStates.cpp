#include "player/state/EventStates.h"
#include "engine/Errors.h"
#include "foundation/CommonUtils.h"
#include "foundation/Log.h"
#include "foundation/Requirements.h"
#include "foundation/text/ParseUtils.h"
#include "player/gamedata/BundleEventMeta.h"
#include "player/state/Lists.h"

static const Log eventsLog = Log::create("PlayerBundleEvents");

using CommonUtils::IntOrNull;
using CommonUtils::TrueOrNull;

// Creates a sub-state from its record; without a record it is empty.
template<class State, class Dto> static State FromDto(const std::optional<Dto>& dto) { return dto ? State(*dto) : State(); }

BraceletEventState::BraceletEventState(const BraceletEventDto& dto)
    : gemIdx(dto.gemIdx.value_or(0)),
      score(dto.score.value_or(0)),
      prevScore(dto.prevScore.value_or(score)) {}

std::optional<BraceletEventDto> BraceletEventState::ToDto() const {
    return NullIfEmpty(BraceletEventDto{IntOrNull(gemIdx), IntOrNull(score), IntOrNull(prevScore, score)});
}

std::optional<SegmentOfferEventDto> SegmentOfferEventState::ToDto() const { return NullIfEmpty(SegmentOfferEventDto{boughtProducts}); }

FirstTryEventState::FirstTryEventState(const FirstTryEventDto& dto)
    : score(dto.score.value_or(0)),
      prevScore(dto.prevScore.value_or(score)),
      prevScoreForWinScreen(dto.prevScoreForWinScreen.value_or(score)),
      playedLevels(dto.playedLevels) {}

// This record is saved with its zeros, so NullIfEmpty wouldn't leave it out. A new field belongs in IsEmpty, too.
std::optional<FirstTryEventDto> FirstTryEventState::ToDto() const {
    return IsEmpty() ? std::nullopt : std::optional(FirstTryEventDto{score, prevScore, prevScoreForWinScreen, playedLevels});
}

bool FirstTryEventState::IsCrownAvailable(int levelNum) const { return !Contains(playedLevels, levelNum); }

void FirstTryEventState::MarkLevelAsPlayed(int levelNum) { CollectionUtils::AddDistinct(playedLevels, levelNum); }

LevelOfTheDayEventState::LevelOfTheDayEventState(const LevelOfTheDayEventDto& dto)
    : failsCounter(dto.failsCounter.value_or(0)),
      dayIndex(dto.dayIndex.value_or(0)) {
    int state = dto.stepState.value_or(0);
    stepState = state >= 0 && state <= static_cast<int>(StepState::stepFailed) ? static_cast<StepState>(state) : StepState::eventStarted;
}

std::optional<LevelOfTheDayEventDto> LevelOfTheDayEventState::ToDto() const {
    return NullIfEmpty(LevelOfTheDayEventDto{IntOrNull(failsCounter), IntOrNull(dayIndex), IntOrNull(static_cast<int>(stepState))});
}

DateTime LevelOfTheDayEventState::GetFirstDay(const BundleEventMeta& meta, const EventState& event) {
    return event.started.value_or(std::min(meta.start, event.activated));
}
int LevelOfTheDayEventState::GetDayIndex(const BundleEventMeta* meta, const EventState& event, DateTime now) {
    return meta ? static_cast<int>((now.Date() - GetFirstDay(*meta, event).Date()).TotalDays()) : 0;
}

int LevelOfTheDayEventState::GetActiveLevelNum(const BundleEventMeta& meta) const {
    Requirements::TrueOrFail(meta.levelOfTheDay && !meta.levelOfTheDay->levels.empty(), "Levels list is empty");
    const std::vector<int>& levels = meta.levelOfTheDay->levels;
    return levels[dayIndex % levels.size()];
}

TimeSpan LevelOfTheDayEventState::GetDailyTimeLeft(DateTime now) { return now.Date() + TimeSpan::FromDays(1) - now; }

std::optional<OfferStepEventDto> OfferStepEventState::ToDto() const { return NullIfEmpty(OfferStepEventDto{currentLevel}); }

HourCompetitionEventState::HourCompetitionEventState(const HourCompetitionEventDto& dto)
    : score(dto.score.value_or(0)),
      groupId(dto.groupId),
      activePhaseEnded(dto.activePhaseEnded.value_or(false)),
      scoreStamps(dto.scoreStamps) {}

std::optional<HourCompetitionEventDto> HourCompetitionEventState::ToDto() const {
    if (IsEmpty()) return std::nullopt;
    return HourCompetitionEventDto{IntOrNull(score), groupId, TrueOrNull(activePhaseEnded), scoreStamps};
}

void HourCompetitionEventState::AddScore(int secondsSinceStart, int delta) {
    Requirements::TrueOrFail(delta >= 0, "Trying add negative score to hour competition state");
    score += delta;
    TrackNewScore(secondsSinceStart, score);
}

static OrderedMap<int, int> AttemptsOf(const EventDto& dto) {
    if (!dto.attempts2) return dto.attempts.value_or(OrderedMap<int, int>());
    std::vector<std::pair<int, int>> attempts;
    for (auto& [level, count] : *dto.attempts2)
        attempts.emplace_back(level, ParseUtils::ParseIntSafe(count.IsText() ? count.Text() : count.ToText(), 0));
    return OrderedMap<int, int>::FromEntries(std::move(attempts));
}

EventState::EventState(const EventDto& dto)
    : id(dto.id),
      activated(DateTime::FromUnixMillis(dto.activated)),
      lastPopupShownDate(dto.lastPopupShownDate),
      maxWinLevelNum(dto.maxWinLevelNum.value_or(0)),
      finished(dto.finished.value_or(false)),
      rewardsTaken(dto.rewardsTaken.value_or(std::vector<int>())),
      animationsShown(dto.animationsShown.value_or(std::vector<int>())),
      attempts(AttemptsOf(dto)),
      bracelet(FromDto<BraceletEventState>(dto.bracelet)),
      segmentOffer(FromDto<SegmentOfferEventState>(dto.segmentOffer)),
      firsttry(FromDto<FirstTryEventState>(dto.firstTry)),
      levelOfTheDay(FromDto<LevelOfTheDayEventState>(dto.levelOfTheDay)),
      gemFever(FromDto<GemFeverEventState>(dto.gemFever)),
      gemRiver(FromDto<GemRiverEventState>(dto.gemRiver)),
      hourCompetition(FromDto<HourCompetitionEventState>(dto.hourCompetition)),
      boatRace(FromDto<BoatRaceEventState>(dto.boatRace)) {
    if (dto.started) started = DateTime::FromUnixMillis(*dto.started);
}

EventDto EventState::ToDto() const {
    return {
        .id = id,
        .activated = activated.ToUnixMillis(),
        .started = started && *started != activated ? std::optional(started->ToUnixMillis()) : std::nullopt,
        .lastPopupShownDate = lastPopupShownDate,
        .maxWinLevelNum = IntOrNull(maxWinLevelNum),
        .finished = TrueOrNull(finished),
        .rewardsTaken = NullIfEmpty(rewardsTaken),
        .animationsShown = NullIfEmpty(animationsShown),
        .attempts2 = NullIfEmpty(OrderedMap<int, JsonValue>::FromEntries({attempts.begin(), attempts.end()})),
        .bracelet = bracelet.ToDto(),
        .segmentOffer = segmentOffer.ToDto(),
        .firstTry = firsttry.ToDto(),
        .levelOfTheDay = levelOfTheDay.ToDto(),
        .gemFever = gemFever.ToDto(),
        .gemRiver = gemRiver.ToDto(),
        .hourCompetition = hourCompetition.ToDto(),
        .boatRace = boatRace.ToDto(),
    };
}

// Draws the same rewards each time for the same key. That is why the entries are sorted first: the server may list them in
// another order next time.
std::vector<Reward> EventState::Draw(const UnresolvedRewardList& rewards, int key) const {
    std::vector<WeightedReward> entries;
    for (const WeightedGroup& group : rewards.GetWeightedGroups()) std::ranges::copy(group.Entries(), std::back_inserter(entries));
    std::ranges::stable_sort(entries, {}, [](const WeightedReward& entry) {
        return std::tuple(entry.grp, entry.rewardFactory(entry.min).ToString(), entry.max, entry.weight);
    });
    SplitMix luck(static_cast<uint32_t>(activated.ToUnixMillis() + id + key));
    return UnresolvedRewardList(rewards.GetSimpleRewards(), entries).Resolve(luck);
}
std::optional<DateTime> EventState::GetStarted(const BundleEventMeta& meta) const { return meta.IsStartsManually() ? started : activated; }

void EventState::AddAnimationShown(int key) { CollectionUtils::AddDistinct(animationsShown, key); }

void EventState::AddRewardsTaken(int key) {
    Requirements::FalseOrFail(HasTaken(key), "Reward already taken");
    rewardsTaken.push_back(key);
}

std::optional<DateTime> EventState::GetLastPopupShownTime() const {
    return CommonUtils::DateTimeOffsetFromNullableUnixSeconds(lastPopupShownDate);
}

std::optional<DateTime> EventState::GetLastPopupShownDate() const {
    auto time = GetLastPopupShownTime();
    return time ? std::optional(time->Date()) : std::nullopt;
}

void EventState::SetLastPopupShownDate(std::optional<DateTime> time) {
    lastPopupShownDate = time ? std::optional(time->ToUnixSeconds()) : std::nullopt;
}

bool EventState::IsEventPopupCanBeShownDaily(DateTime now) const { return GetLastPopupShownDate() != now.Date(); }

bool EventState::IsEventPopupCanBeShownDailyAndNotFinished(const BundleEventMeta& meta, DateTime now) const {
    return !meta.IsFinished(*this, now) && IsEventPopupCanBeShownDaily(now);
}

PlayerBundleEvents::PlayerBundleEvents(const BundleEventsDto& dto) {
    for (const EventDto& event : dto.events)
        if (Contains(event.id)) eventsLog.warn(fmt::format("Live event saved twice: {}", event.id));
        else events.emplace_back(event);
}

BundleEventsDto PlayerBundleEvents::ToDto() const {
    BundleEventsDto dto;
    for (const EventState& event : events) dto.events.push_back(event.ToDto());
    return dto;
}

const EventState* PlayerBundleEvents::GetOrNull(int eventId) const { return FindBy(events, &EventState::id, eventId); }

EventState* PlayerBundleEvents::GetOrNull(int eventId) { return FindBy(events, &EventState::id, eventId); }

const EventState& PlayerBundleEvents::Get(int eventId) const {
    if (const EventState* state = GetOrNull(eventId)) return *state;
    throw OutOfRangeError(fmt::format("Key {} not found in events", eventId));
}

EventState& PlayerBundleEvents::Get(int eventId) { return const_cast<EventState&>(std::as_const(*this).Get(eventId)); }

std::vector<int> PlayerBundleEvents::GetOldEventIds(int days, DateTime now) const {
    DateTime limit = now - TimeSpan::FromDays(days);
    std::vector<int> ids;
    for (const EventState& event : events)
        if (event.activated < limit) ids.push_back(event.id);
    return ids;
}

void PlayerBundleEvents::Add(EventState state) {
    Requirements::FalseOrFail(Contains(state.id), "Already has such event");
    events.push_back(std::move(state));
}

void PlayerBundleEvents::Remove(int eventId) {
    events.remove_if([=](const EventState& event) { return event.id == eventId; });
}
