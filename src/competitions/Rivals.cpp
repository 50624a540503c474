#include "competitions/Rivals.h"
#include <cmath>
#include "competitions/GroupService.h"
#include "engine/SplitMix.h"
#include "engine/files/Resources.h"
#include "engine/json/JsonRead.h"
#include "foundation/EvtType.h"

struct RivalPaces {
    struct Race {
        double days = 0, spread = 0; // days until the median rival finishes; how much other rivals differ
        FIELDS(days, spread)
    } boatRace;
    struct Hour {
        double levels = 0, points = 0; // levels won in the hour; points for each level
        FIELDS(levels, points)
    } rainbowRush, rainingHearts;
    struct Week {
        // `levels`: how many the median rival wins after reaching the first goal; `spread`: how much the other rivals differ.
        double levels = 0, spread = 0;
        OrderedMap<std::string, double> points; // points for each won level, by TournamentTarget
        FIELDS(levels, spread, points)
    } tournament;
    FIELDS(boatRace, rainbowRush, rainingHearts, tournament)
};

static const RivalPaces& Paces() {
    static const RivalPaces paces = [] {
        RivalPaces read;
        const std::string file = "events/rivals.json";
        ReadJson(JsonValue::Parse(Resources::LoadText(file).value_or("{}"), file, JsonValue::Dialect::relaxed), read);
        return read;
    }();
    return paces;
}

static constexpr double awakeHours = 16, wakesAt = 7;

// Returns how many hours a rival has been awake up to `time`, living `east` time zones east of Greenwich.
static double Awake(DateTime time, int east) {
    const DateTime local = time + TimeSpan::FromHours(east);
    return static_cast<double>((local - DateTime()).Days()) * awakeHours +
           std::clamp(local.TimeOfDay().TotalHours() - wakesAt, 0.0, awakeHours);
}

// Returns the generator of a rival's random numbers, which are the same each time.
static SplitMix Dice(const BundleEventMeta& event, DateTime start, int member) {
    uint32_t seed = static_cast<uint32_t>(event.id);
    for (const int64_t part : {start.ToUnixSeconds(), static_cast<int64_t>(member)})
        seed = (seed ^ static_cast<uint32_t>(part)) * 2'654'435'761u + 0x9E3779B9u;
    return SplitMix(seed);
}
static double Exponential(SplitMix& dice) { return -std::log(1 - dice.NextDouble()); }
static double Normal(SplitMix& dice) {
    const double radius = std::sqrt(2 * Exponential(dice));
    return radius * std::cos(2 * std::numbers::pi * dice.NextDouble());
}

// Returns the points that a rival has won so far. In the whole competition, the rival wins `levels` levels, and roughly `points`
// points for each. `over` is the part of the competition that has passed, from 0 to 1.
static int Points(SplitMix& dice, int levels, double points, double over) {
    int sum = 0;
    for (int i = 0; i < levels; ++i) {
        const double when = (i + 0.2 + 0.8 * dice.NextDouble()) / levels;
        const int worth = std::max(1, static_cast<int>(std::lround(points * (0.7 + 0.6 * dice.NextDouble()))));
        if (when <= over) sum += worth;
    }
    return sum;
}

struct Standing {
    int score = 0;
    double reachedAfter = 0; // among equal scores, the one reached earlier comes first
};

static Standing StandingOf(const BundleEventMeta& event, DateTime start, int member, DateTime now) {
    SplitMix dice = Dice(event, start, member);
    const int east = dice.NextInt(-8, 12);
    if (event.tpe == EvtType::boatRace) {
        const double days = Paces().boatRace.days * std::exp(Paces().boatRace.spread * Normal(dice));
        const double over = (Awake(std::min(now, event.end), east) - Awake(start, east)) / awakeHours / days;
        Standing standing;
        for (int level = 1; level <= BoatRaceEventState::levelsToWin; ++level) {
            const double when =
                (level - 0.6 * dice.NextDouble() * (level < BoatRaceEventState::levelsToWin)) / BoatRaceEventState::levelsToWin;
            if (when <= over) standing = {level, when * days};
        }
        return standing;
    }
    if (event.tpe == EvtType::hourCompetition) {
        const auto& pace = event.hourCompetition.value_or(HourCompetition()).type == HourCompetitionType::rainbowRush
                               ? Paces().rainbowRush
                               : Paces().rainingHearts;
        const int levels = 1 + static_cast<int>((pace.levels - 0.5) * Exponential(dice));
        return {Points(dice, levels, pace.points, (now - start).TotalMinutes() / event.durationMinutes)};
    }
    const auto& pace = Paces().tournament;
    const double* perLevel = pace.points.Find(EnumName(event.tournament.value().target));
    const double timesTheMiddle = std::pow(Exponential(dice) / std::numbers::ln2, pace.spread);
    const int levels = 1 + static_cast<int>((pace.levels - 0.5) * timesTheMiddle);
    const double begun = Awake(start, east);
    return {Rivals::FirstScore(event) + Points(dice, levels, perLevel ? *perLevel : 1,
                                               (Awake(std::min(now, event.pass), east) - begun) / (Awake(event.pass, east) - begun))};
}

int Rivals::FirstScore(const BundleEventMeta& event) {
    return event.tournament && event.tournament->minGoal ? event.tournament->minGoal->goal : 0;
}

bool Rivals::Has(const BundleEventMeta& event) { return event.fake && event.id > 0; }

GroupTable Rivals::At(const BundleEventMeta& event, DateTime start, DateTime now) {
    const int others = (event.tpe == EvtType::tournament ? event.tournament.value().groupSize : GroupService::groupSize) - 1;
    std::vector<std::pair<Standing, CompetitionTableRow>> all;
    for (int member = 1; member <= others; ++member) {
        const Standing standing = StandingOf(event, start, member, std::max(now, start));
        // A rival's name and face depend only on this id.
        all.push_back({standing, {.userId = fmt::format("{}-{}-{}", event.id, start.ToUnixSeconds(), member), .score = standing.score}});
    }
    std::ranges::stable_sort(all, [](auto& a, auto& b) {
        return std::pair(-a.first.score, a.first.reachedAfter) < std::pair(-b.first.score, b.first.reachedAfter);
    });
    GroupTable rows;
    for (auto& [standing, row] : all) rows.push_back(std::move(row));
    return rows;
}
