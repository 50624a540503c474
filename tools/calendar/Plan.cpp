#include "tools/calendar/Plan.h"
#include "engine/json/JsonRead.h"
#include "engine/json/JsonRecord.h"
#include "foundation/CollectionUtils.h"
#include "foundation/EvtType.h"
#include "offers/SegmentRows.h"
#include "player/gamedata/EventMetaDto.h"
#include "shop/Products.h"
#include "tools/calendar/LevelsForEvents.h"
#include "ui/rewards/PrizeBoxes.h"

JSON_RECORD(EventMetaDto)

static constexpr size_t mostThings = 5;           // largest number of events on one side of the screen
static constexpr int beginner = 7;                // players who have completed this many levels must always find an event
static constexpr double mostLevelsWithout = 0.25; // at most this share of levels may lack a colour that an event collects
static constexpr int largestGroup = 1000;

static const InAppProduct* ProductOf(const std::string& id) {
    const auto there = InAppProducts::productMap.find(id);
    return there == InAppProducts::productMap.end() ? nullptr : there->second;
}
static bool IsOnTheRight(EvtType type) {
    return type == EvtType::piggy || type == EvtType::segmentOffer || type == EvtType::gemFever || type == EvtType::gemRiver;
}
DateTime PlayedUntil(const BundleEventMeta& meta) { return meta.pass + TimeSpan::FromMinutes(meta.durationMinutes); }

void Plan::Fault(const std::string& text) { CollectionUtils::AddDistinct(faults, text); }

// Reports keys that the game would ignore, because they are usually misspelt, and products that would be free by mistake. `known` contains
// all keys of the game.
static void CheckKeys(Plan& plan, const JsonValue& written, const JsonValue& known) {
    if (written.IsArray())
        for (size_t i = 0; i < written.Items().size(); ++i) CheckKeys(plan, written.Items()[i], known.Items()[i]);
    if (!written.IsObject()) return;
    for (auto& [name, value] : written.Members())
        if (const JsonValue* same = known.Find(name)) CheckKeys(plan, value, *same);
        else plan.Fault(fmt::format("{}unknown key \"{}\"", value.Place(), name));
    auto has = [&](const char* name) { return written.Find(name) && !written.Find(name)->IsNull(); };
    if (has("discountPercent") && !has("productId"))
        plan.Fault(written.Place() + "a product with a \"discountPercent\" needs a \"productId\"; without one it is free");
}

// Returns the place of the text that a complaint about an event quotes, such as an unknown product; otherwise that of the whole event.
static std::string PlaceOf(const std::string& complaint, const JsonValue& event) {
    auto quotes = [&](const std::string& text) { return complaint.contains(": " + text) || complaint.contains('"' + text + '"'); };
    const JsonValue* quoted = nullptr;
    auto look = [&](this auto& look, const JsonValue& value) -> void {
        if (value.IsText() && value.line && quotes(value.Text()) && (!quoted || value.Text().size() > quoted->Text().size()))
            quoted = &value;
        if (value.IsArray()) std::ranges::for_each(value.Items(), look);
        if (value.IsObject()) std::ranges::for_each(value.Members(), look, &JsonValue::Member::second);
    };
    look(event);
    return (quoted ? *quoted : event).Place();
}

void Plan::Read(const JsonValue& file) {
    const JsonValue* entries = file.Find("events");
    if (!file.IsObject() || (entries && !entries->IsArray() && !entries->IsNull()))
        return Fault(file.Place() + "an events file must be an object with a list \"events\"");
    for (auto& entry : entries && entries->IsArray() ? entries->Items() : std::vector<JsonValue>()) {
        const std::string place = entry.Place();
        try {
            EventMetaDto dto;
            ReadJson(entry, dto);
            CheckKeys(*this, entry, WriteJsonTree(dto, JsonProfile::withNulls));
            const BundleEventMeta meta =
                MakeEventMeta(dto, ProductOf, [&](const std::string& complaint) { Fault(PlaceOf(complaint, entry) + complaint); });
            if (meta.tpe == EvtType::unsupported) Fault(place + "unknown event type \"" + dto.tpe + "\"");
            else if (std::string fault = meta.ValidateMeta(); !fault.empty())
                Fault(place + fault + " (docs/events.md explains \"duration\" and \"passHours\")");
            else events.push_back({meta, place});
        } catch (const JsonError& error) { // the error's text includes the place
            Fault(error.what());
        } catch (const std::exception& error) {
            Fault(PlaceOf(error.what(), entry) + error.what());
        }
    }
    std::ranges::stable_sort(events, {}, [](const Event& event) { return event.meta.start; });
}

// ---- faults that the game would accept, but players wouldn't like

static void CheckCounts(Plan& plan, const Plan::Event& event, const std::vector<Reward>& prize) {
    for (const Reward& reward : prize)
        if (reward.amount < 1) plan.Fault(fmt::format("{}a prize gives {} of {}", event.place, reward.amount, reward.StatisticsKey()));
}
static void CheckBox(Plan& plan, const Plan::Event& event, const UnresolvedRewardList& prize) {
    constexpr size_t most = BlueBoxRewardsScreen::maxRewards;
    if (const size_t things = prize.GetSimpleRewards().size() + prize.GetWeightedGroups().size(); things > most)
        plan.Fault(fmt::format("{}a prize has {} rewards, but its box shows only {}", event.place, things, most));
    CheckCounts(plan, event, prize.GetSimpleRewards());
    for (const WeightedGroup& group : prize.GetWeightedGroups())
        for (const WeightedReward& entry : group.Entries())
            if (entry.weight < 1 || entry.min < 1 || entry.max < entry.min)
                plan.Fault(fmt::format("{}a random prize has a weight of {}, and {} to {} of {}", event.place, entry.weight, entry.min,
                                       entry.max, entry.rewardFactory(1).StatisticsKey()));
}

static void CheckTournament(Plan& plan, const Plan::Event& event) {
    const Tournament& tournament = *event.meta.tournament;
    if (tournament.groupSize < 2 || tournament.groupSize > largestGroup)
        plan.Fault(fmt::format("{}\"groupSize\" is {}, not 2 to {}", event.place, tournament.groupSize, largestGroup));
    std::vector<int> goals;
    auto take = [&](const GoalReward& goal) {
        goals.push_back(goal.goal);
        CheckBox(plan, event, goal.rewards);
    };
    if (tournament.minGoal) take(*tournament.minGoal);
    for (auto* ladder : {&tournament.personalGoals, &tournament.groupGoals}) std::ranges::for_each(*ladder, take);
    for (const League& league : tournament.leagues)
        for (const LeagueReward& place : league.rewards) CheckBox(plan, event, place.rewards);
    // The player's state identifies a goal only by its number, so no two goals may have the same number.
    std::ranges::sort(goals);
    if (auto same = std::ranges::adjacent_find(goals); same != goals.end())
        plan.Fault(fmt::format("{}two of its goals are {}, but only one of them gives its prize", event.place, *same));
}

static void CheckContent(Plan& plan, const Plan::Event& event) {
    const BundleEventMeta& meta = event.meta;
    const LevelsForEvents& campaign = LevelsForEvents::Get();
    auto color = [&](int number, const std::string& name) {
        const double without = campaign.ShareWithout(number);
        if (without > mostLevelsWithout)
            plan.Fault(fmt::format("{}{} is missing in {:.0f} % of the levels", event.place, name, without * 100));
    };
    if (meta.bracelet)
        for (const BraceletGem& gem : meta.bracelet->gems) {
            color(gem.color, "the bracelet's " + EnumName(static_cast<BraceletTarget>(gem.color)));
            CheckBox(plan, event, gem.rewards);
        }
    if (meta.firstTry)
        for (const FirstTryStep& step : meta.firstTry->steps) CheckCounts(plan, event, step.rewards);
    if (meta.end <= meta.start || meta.durationMinutes < 0) plan.Fault(event.place + "it ends before it begins");
    if (meta.tournament) CheckTournament(plan, event);
    if (meta.tournament && meta.tournament->target == TournamentTarget::redGem)
        color(static_cast<int>(BraceletTarget::redGem), "the tournament's redGem");
    if (meta.tournament && meta.tournament->target == TournamentTarget::specialGem)
        color(static_cast<int>(BraceletTarget::blueGem), "the tournament's specialGem");
    if (meta.segmentOffer)
        for (const SegmentOfferRow& row : meta.segmentOffer->rows) {
            CheckCounts(plan, event, row.soldOutRewards);
            if (std::string why = SegmentRows::FindFault(row); !why.empty())
                plan.Fault(fmt::format("{}the row {} is never shown: {}", event.place, row.MakeRowFilterString(), why));
        }
    if (meta.levelOfTheDay)
        for (int level : meta.levelOfTheDay->levels)
            if (std::string why = campaign.WhyNotForAll(level); !why.empty())
                plan.Fault(fmt::format("{}level {} {}", event.place, level, why));
    if (meta.pass != meta.end && meta.end - PlayedUntil(meta) < TimeSpan::FromDays(1))
        plan.Fault(event.place + "players have less than a day to collect its prizes");
}

static std::string HourOf(DateTime time) { return time.ToString().substr(0, 16); }

// A fault names all events that it concerns, with their places: any of them may be the wrong one.
static std::string NamesOf(const std::vector<const Plan::Event*>& events) {
    std::string names;
    for (auto* event : events) names += fmt::format("\n    {}{}", event->place, event->meta.name);
    return names;
}

// The player's progress and prizes are stored under the event's id. Ids below 1 have other meanings: no event, or one made in the
// developer console.
static void CheckIds(Plan& plan) {
    std::map<int, const Plan::Event*> all;
    for (const Plan::Event& event : plan.events)
        if (event.meta.id < 1) plan.Fault(event.place + "its \"id\" must be at least 1");
        else if (const auto [same, isNew] = all.emplace(event.meta.id, &event); !isNew)
            plan.Fault("two events have the same id, so players would lose progress or prizes:" + NamesOf({same->second, &event}));
}

// Only one event of each type runs at a time, except tournaments.
static void CheckOverlaps(Plan& plan) {
    std::map<EvtType, const Plan::Event*> last;
    for (const Plan::Event& event : plan.events) {
        const Plan::Event*& before = last[event.meta.tpe];
        if (before && event.meta.tpe != EvtType::tournament && before->meta.GetLatestFinishTime() > event.meta.start)
            plan.Fault(fmt::format("{}: only one {} runs at a time:{}", HourOf(event.meta.start), EnumName(event.meta.tpe),
                                   NamesOf({before, &event})));
        if (!before || before->meta.GetLatestFinishTime() < event.meta.GetLatestFinishTime()) before = &event;
    }
}

void Plan::CheckWeeks(DateTime from, DateTime until) {
    for (const Event& event : events) CheckContent(*this, event);
    CheckIds(*this);
    CheckOverlaps(*this);

    std::set<std::string> told;
    // Whether a beginner could begin an event in the previous hour. If not, the gap between events has been reported already. It
    // is false at first, because a gap at the start of a file isn't a fault: the file may lack events that were already over.
    bool couldBegin = false;
    for (DateTime hour = from; hour < until; hour = hour + TimeSpan::FromHours(1)) {
        std::vector<const Event*> sides[2];
        bool canBegin = false;
        for (const Event& event : events) {
            const BundleEventMeta& meta = event.meta;
            if (meta.start > hour || PlayedUntil(meta) <= hour) continue;
            canBegin |= hour <= meta.pass && BundleEventMeta::GetMinLevel(meta.tpe) <= beginner;
            if (meta.tpe == EvtType::happyTimes) continue; // happy times have no button
            sides[IsOnTheRight(meta.tpe)].push_back(&event);
        }
        for (auto& side : sides) {
            mostOnASide = std::max(mostOnASide, static_cast<int>(side.size()));
            const std::string names = NamesOf(side);
            if (side.size() > mostThings && told.insert(names).second)
                Fault(fmt::format("{}: {} events on one side of the screen, which has room for {}:{}", HourOf(hour), side.size(),
                                  mostThings, names));
        }
        if (couldBegin && !canBegin)
            Fault(fmt::format("from {} on, a player who has won {} levels can't begin any event", HourOf(hour), beginner));
        couldBegin = canBegin;
    }
}
