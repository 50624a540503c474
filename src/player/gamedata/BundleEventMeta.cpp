#include "player/gamedata/BundleEventMeta.h"
#include "foundation/EvtType.h"
#include "foundation/GameSettings.h"
#include "foundation/Log.h"
#include "foundation/Platform.h"
#include "player/state/EventStates.h"

static const Log eventLog = Log::create<BundleEventMeta>();
using Lifecycle = EventLifecycleValidationConfig;

// One row for each event type: how many levels must be complete to play it, and what determines when it ends for a player.
struct TypeRow {
    EvtType type;
    int minLevel;
    Lifecycle lifecycle = {};
};
static constexpr TypeRow types[] = {
    {EvtType::unsupported, 2},
    {EvtType::chest, 2},
    {EvtType::tournament, 2, {.hasPass = true}},
    {EvtType::segmentOffer, 2, {.hasDuration = true}},
    {EvtType::bracelet, 7, {.hasDuration = true}},
    {EvtType::firstTry, 7, {.hasDuration = true}},
    {EvtType::happyTimes, 10},
    {EvtType::piggy, 11},
    {EvtType::boatRace, 25, {.hasPass = true}},
    {EvtType::levelOfTheDay, 30},
    {EvtType::hourCompetition, 31, {.hasPass = true, .hasDuration = true, .startsByUser = true}},
    {EvtType::gemFever, 35},
    {EvtType::gemRiver, 35},
};
static constexpr const TypeRow* RowOf(EvtType type) { return std::ranges::find(types, type, &TypeRow::type); }
static_assert(std::ranges::all_of(EnumValues<EvtType>(), [](EvtType type) { return RowOf(type) != std::end(types); }));

Lifecycle Lifecycle::For(EvtType type) { return RowOf(type)->lifecycle; }
int BundleEventMeta::GetMinLevel(EvtType type) { return RowOf(type)->minLevel; }
// False for every type, because no event has its own graphics yet. Only `segmentOffer` and `chest` events could show them. Before
// this returns true for `chest`, the game must also be able to give players the chests of such an event.
bool BundleEventMeta::CanHaveBundle(EvtType) { return false; }

bool BundleEventMeta::IsCanBeUsed(const Platform& platform, const Log& log) const {
    if (tpe == EvtType::unsupported) {
        log.info("Unknown event type for " + ToString());
        return false;
    }
    if (minClientVersion > GameSettings::Get().version) {
        log.info("App version too low for " + ToString());
        return false;
    }
    if (platform.isIg && !platform.isIgBankAvailable && (tpe == EvtType::piggy || tpe == EvtType::segmentOffer)) {
        log.info("Ignoring 'piggy' and 'segmentOffer' happening in Ig Ios");
        return false;
    }
    const std::string fault = ValidateMeta();
    if (!fault.empty()) log.error(fmt::format("Meta validation failed for {}. {}", ToString(), fault));
    return fault.empty();
}

std::string BundleEventMeta::ValidateMeta() const {
    const Lifecycle lifecycle = Lifecycle::For(tpe);
    const std::string type = "Event of type " + EnumName(tpe);
    if (lifecycle.hasDuration && durationMinutes == 0) return type + " must have durationMinutes! Now durationMinutes = 0.";
    if (!lifecycle.hasDuration && durationMinutes > 0) return type + " must not have durationMinutes! Now durationMinutes > 0";
    if (lifecycle.hasPass && pass == end) return type + " must have pass < end!";
    return !lifecycle.hasPass && pass != end ? type + " must not have pass! Now pass != end!" : "";
}

// Events of some types begin only when the player starts them. Logs an error if such an event has already begun at its
// activation, because then some code has stored a wrong start. The event still counts as started.
static void ValidateEventState(const BundleEventMeta& meta, const EventState& state) {
    if (meta.IsStartsManually() && state.GetStarted(meta) == state.activated) {
        eventLog.error(
            fmt::format("Event state validation fail. Event of type {} must be started by user! Now started = activated. For event {}",
                        EnumName(meta.tpe), meta.ToString()));
    }
}

bool BundleEventMeta::IsStartsManually() const { return Lifecycle::For(tpe).startsByUser; }

// An event that is already active for a player goes on, even if the server postpones its start.
bool BundleEventMeta::HasBegun(const EventState& state, DateTime now) const { return start <= now || state.activated <= now; }

bool BundleEventMeta::IsPassed(DateTime now) const { return Lifecycle::For(tpe).hasPass && now > pass; }

// Returns when the event ends for this player, counted from their own start; none if they haven't started it.
static std::optional<DateTime> OwnEnd(const BundleEventMeta& meta, const EventState& state) {
    auto started = state.GetStarted(meta);
    return started ? std::optional(*started + TimeSpan::FromMinutes(meta.durationMinutes)) : std::nullopt;
}

static DateTime FinishTime(const BundleEventMeta& meta, const EventState& state) {
    Lifecycle timing = Lifecycle::For(meta.tpe);
    return timing.hasDuration && !timing.hasPass ? OwnEnd(meta, state).value_or(meta.end) : meta.end;
}

DateTime BundleEventMeta::GetFinishTime(const EventState& state) const {
    ValidateEventState(*this, state);
    return FinishTime(*this, state);
}

DateTime BundleEventMeta::GetLatestFinishTime() const {
    Lifecycle timing = Lifecycle::For(tpe);
    return timing.hasDuration && !timing.hasPass ? end + TimeSpan::FromMinutes(durationMinutes) : end;
}

DateTime BundleEventMeta::GetDisplayFinishTime(const EventState& state) const {
    Lifecycle timing = Lifecycle::For(tpe);
    if (!timing.hasPass) return GetFinishTime(state);
    ValidateEventState(*this, state);
    return timing.hasDuration ? OwnEnd(*this, state).value_or(pass) : pass;
}

bool BundleEventMeta::IsFinished(const EventState& state, DateTime now) const { return state.finished || now > GetFinishTime(state); }

bool BundleEventMeta::IsCollectRewardState(const EventState& state, DateTime now) const {
    Lifecycle timing = Lifecycle::For(tpe);
    if (!timing.hasPass) return false;
    auto scoringEnds = timing.hasDuration ? OwnEnd(*this, state) : pass;
    return scoringEnds && now > *scoringEnds;
}

const BraceletGem* Bracelet::GetCurrentGem(const EventState& state) const {
    for (size_t i = 0; i < gems.size(); ++i)
        if (!state.HasTaken(static_cast<int>(i))) return &gems[i];
    return nullptr;
}

// ---- rewards

static const GoalReward* ReachedAndNotTaken(const std::vector<GoalReward>& goals, int score, const EventState& state) {
    for (const GoalReward& goal : goals)
        if (goal.goal <= score && !state.HasTaken(goal.goal)) return &goal;
    return nullptr;
}

const GoalReward* Tournament::GetReachedPersonalGoalRewardToTake(int score, const EventState& state) const {
    return ReachedAndNotTaken(personalGoals, score, state);
}

const GoalReward* Tournament::GetReachedGroupGoalRewardToTake(const std::function<int()>& groupScore, const EventState& state) const {
    return groupGoals.empty() ? nullptr : ReachedAndNotTaken(groupGoals, groupScore(), state);
}

const LeagueReward* Tournament::GetFinalReward(int leagueNum, int place) const {
    const auto league = std::ranges::find(leagues, leagueNum, &League::num);
    if (league == leagues.end()) throw ArgumentError(fmt::format("Invalid league {} (leagueNum)", leagueNum));
    const auto reward =
        std::ranges::find_if(league->rewards, [=](const LeagueReward& one) { return one.placeMin <= place && place <= one.placeMax; });
    return reward == league->rewards.end() ? nullptr : &*reward;
}

std::string SegmentOfferRow::MakeRowFilterString() const {
    std::string text = EnumName(payer);
    auto add = [&](const char* name, const auto& range) {
        if (range) {
            text += fmt::format(",{}{}-{}", name, range->from ? fmt::to_string(*range->from) : "",
                                range->upTo ? fmt::to_string(*range->upTo) : "");
        }
    };
    add("lvl", levelRange);
    add("ag", avgGrossUsdRange);
    add("mg", maxGrossUsdRange);
    return text;
}
