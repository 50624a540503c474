#include "player/gamedata/BundleEventMeta.h"
#include "player/state/EventStates.h"

// When an event ends for a player follows from three questions about its kind.
struct EventTiming {
    bool hasPass = false;                              // scoring ends at `pass`, rewards are collected until `end`
    bool hasDuration = false;                          // it lasts so many minutes from the player's start
    bool startsByUser = false;                         // the player starts it by hand
};

static EventTiming TimingOf(EvtType type) {
    switch (type) {
    case EvtType::bracelet:
    case EvtType::segmentOffer:
    case EvtType::firstTry:
        return {.hasDuration = true};
    case EvtType::tournament:
    case EvtType::boatRace:
        return {.hasPass = true};
    case EvtType::hourCompetition:
        return {.hasPass = true, .hasDuration = true, .startsByUser = true};
    default:
        return {};
    }
}

bool BundleEventMeta::IsStartsManually() const {
    return TimingOf(tpe).startsByUser;
}

bool BundleEventMeta::IsPassed(DateTime now) const {
    return TimingOf(tpe).hasPass && now > pass;
}

// The end of the player's own time, if they have started.
static std::optional<DateTime> OwnEnd(const BundleEventMeta& meta, const EventState& state) {
    auto started = state.GetStarted(meta);
    return started ? std::optional(*started + TimeSpan::FromMinutes(meta.durationMinutes)) : std::nullopt;
}

DateTime BundleEventMeta::GetFinishTime(const EventState& state) const {
    EventTiming timing = TimingOf(tpe);
    return timing.hasDuration && !timing.hasPass ? OwnEnd(*this, state).value_or(end) : end;
}

DateTime BundleEventMeta::GetDisplayFinishTime(const EventState& state) const {
    EventTiming timing = TimingOf(tpe);
    if (!timing.hasPass) {
        return GetFinishTime(state);
    }
    return timing.hasDuration ? OwnEnd(*this, state).value_or(pass) : pass;
}

bool BundleEventMeta::IsFinished(const EventState& state, DateTime now) const {
    return state.finished || now > GetFinishTime(state);
}

bool BundleEventMeta::IsCollectRewardState(const EventState& state, DateTime now) const {
    EventTiming timing = TimingOf(tpe);
    if (!timing.hasPass) {
        return false;
    }
    auto scoringEnds = timing.hasDuration ? OwnEnd(*this, state) : pass;
    return scoringEnds && now > *scoringEnds;
}

const BraceletGem* Bracelet::GetCurrentGem(const EventState& state) const {
    for (size_t i = 0; i < gems.size(); ++i) {
        if (std::ranges::find(state.rewardsTaken, (int)i) == state.rewardsTaken.end()) {
            return &gems[i];
        }
    }
    return nullptr;
}
