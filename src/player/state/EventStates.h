#pragma once
#include <list>
#include "engine/Enums.h"
#include "foundation/CollectionUtils.h"
#include "player/state/BoatRaceState.h"

// The player's progress in each live event that was activated for them. The event itself is described in the events file
// (BundleEventMeta). Only the sub-state for the event's type is used; the others stay empty and aren't saved.

class UnresolvedRewardList;
struct BundleEventMeta;
struct Reward;

struct BraceletEventState {
    int gemIdx = 0;
    int score = 0;     // points collected for the current gem
    int prevScore = 0; // the score that was shown last

    BraceletEventState() = default;
    explicit BraceletEventState(const BraceletEventDto& dto);
    std::optional<BraceletEventDto> ToDto() const;
};

struct SegmentOfferEventState {
    std::vector<int> boughtProducts; // indices of the offer's products

    SegmentOfferEventState() = default;
    explicit SegmentOfferEventState(const SegmentOfferEventDto& dto) : boughtProducts(dto.boughtProducts) {}
    std::optional<SegmentOfferEventDto> ToDto() const;
};

struct FirstTryEventState {
    int score = 0;     // levels won at the first try
    int prevScore = 0; // the score that the event's popup showed last
    int prevScoreForWinScreen = 0;
    std::vector<int> playedLevels; // numbers of the levels whose crown can't be won any more

    FirstTryEventState() = default;
    explicit FirstTryEventState(const FirstTryEventDto& dto);
    bool IsEmpty() const { return score == 0 && prevScore == 0 && playedLevels.empty(); }
    std::optional<FirstTryEventDto> ToDto() const;
    bool IsCrownAvailable(int levelNum) const;
    void MarkLevelAsPlayed(int levelNum);
};

// eventStarted: no level offered yet; prevStepCompleted: won and rewarded, the next level follows on a later day;
// stepFailed: no tries left today.
enum class StepState { eventStarted, stepActive, levelCompleted, prevStepCompleted, stepFailed };
ENUM_NAMES(StepState, eventStarted, stepActive, levelCompleted, prevStepCompleted, stepFailed)

struct EventState;
struct LevelOfTheDayEventState {
    int failsCounter = 0;
    int dayIndex = 0; // index of the event's day to which `stepState` belongs
    StepState stepState = StepState::eventStarted;

    LevelOfTheDayEventState() = default;
    explicit LevelOfTheDayEventState(const LevelOfTheDayEventDto& dto);
    std::optional<LevelOfTheDayEventDto> ToDto() const;

    // Returns the time from which the event's days are counted. It stays the same if the server postpones the event later.
    // The event's `started` may be missing, because it isn't saved if it equals `activated`.
    static DateTime GetFirstDay(const BundleEventMeta& meta, const EventState& event);
    // Returns the number of calendar days (in UTC) since the event's first day.
    static int GetDayIndex(const BundleEventMeta* meta, const EventState& event, DateTime now);
    int GetActiveLevelNum(const BundleEventMeta& meta) const;
    static TimeSpan GetDailyTimeLeft(DateTime now);
};

// How far the player has come in a chain of offers that are taken one after the other.
struct OfferStepEventState {
    int currentLevel = 0;

    OfferStepEventState() = default;
    explicit OfferStepEventState(const OfferStepEventDto& dto) : currentLevel(dto.currentLevel) {}
    std::optional<OfferStepEventDto> ToDto() const;
};
using GemFeverEventState = OfferStepEventState;
using GemRiverEventState = OfferStepEventState;

struct HourCompetitionEventState {
    int score = 0;
    std::optional<std::string> groupId; // given by the game server; "1" for a group on this device
    bool activePhaseEnded = false;
    std::vector<ScoreStamp> scoreStamps;

    HourCompetitionEventState() = default;
    explicit HourCompetitionEventState(const HourCompetitionEventDto& dto);
    bool IsEmpty() const { return !groupId; }
    std::optional<HourCompetitionEventDto> ToDto() const;
    void AddScore(int secondsSinceStart, int delta);
    void TrackNewScore(int secondsSinceStart, int newScore) { scoreStamps.push_back({secondsSinceStart, newScore}); }
};

struct EventState {
    int id = 0;
    DateTime activated;
    // For event types that start by hand: when the player started the event. For a level of the day: the start from which its days are
    // counted, even if the server changes the event's start later.
    std::optional<DateTime> started;
    std::optional<int64_t> lastPopupShownDate; // Unix seconds
    int maxWinLevelNum = 0;
    bool finished = false;
    std::vector<int> rewardsTaken;
    std::vector<int> animationsShown;
    OrderedMap<int, int> attempts; // by level number
    BraceletEventState bracelet;
    SegmentOfferEventState segmentOffer;
    FirstTryEventState firsttry;
    LevelOfTheDayEventState levelOfTheDay;
    GemFeverEventState gemFever;
    GemRiverEventState gemRiver;
    HourCompetitionEventState hourCompetition;
    BoatRaceEventState boatRace;

    EventState(int id, DateTime activated) : id(id), activated(activated) {}
    explicit EventState(const EventDto& dto);
    EventDto ToDto() const;

    std::optional<DateTime> GetStarted(const BundleEventMeta& meta) const;
    void SetStarted(std::optional<DateTime> time) { started = time; }
    void AddAnimationShown(int key);
    bool HasTaken(int rewardKey) const { return Contains(rewardsTaken, rewardKey); }
    void AddRewardsTaken(int key); // throws if the reward is already taken
    // Chooses the random rewards in `rewards`. Every call chooses the same ones, because the game shows the content of a box
    // before the player can open it. `key` is the key that AddRewardsTaken receives when the player takes these rewards.
    std::vector<Reward> Draw(const UnresolvedRewardList& rewards, int key) const;
    void EraseRewardsTaken() { rewardsTaken.clear(); }
    void EraseRewardTaken(int key) { std::erase(rewardsTaken, key); }
    void AddAttempt(int levelNum) { ++attempts[levelNum]; }
    void AdmSetRewardsTaken(std::vector<int> keys) { rewardsTaken = std::move(keys); }
    void AdmSetAnimationsShown(std::vector<int> keys) { animationsShown = std::move(keys); }

    std::optional<DateTime> GetLastPopupShownTime() const;
    std::optional<DateTime> GetLastPopupShownDate() const; // midnight (UTC) of the day on which the popup was shown
    void SetLastPopupShownDate(std::optional<DateTime> time);
    bool IsEventPopupCanBeShownDaily(DateTime now) const;
    bool IsEventPopupCanBeShownDailyAndNotFinished(const BundleEventMeta& meta, DateTime now) const;
};

class PlayerBundleEvents {
public:
    PlayerBundleEvents() = default;
    explicit PlayerBundleEvents(const BundleEventsDto& dto);
    BundleEventsDto ToDto() const;

    // A state keeps its address until it is removed, because buttons and controllers hold pointers to it.
    const std::list<EventState>& All() const { return events; }
    bool Contains(int eventId) const { return GetOrNull(eventId) != nullptr; }
    const EventState* GetOrNull(int eventId) const;
    EventState* GetOrNull(int eventId);
    const EventState& Get(int eventId) const;
    EventState& Get(int eventId);
    std::vector<int> GetOldEventIds(int days, DateTime now) const; // activated more than `days` days ago

    void Add(EventState state);
    void Remove(int eventId);

private:
    std::list<EventState> events;
};
