#include "commands/families/Adm.h"
#include "commands/families/BoatRaceCommands.h"
#include "commands/families/Bonuses.h"
#include "commands/families/EventLifecycle.h"
#include "commands/families/ProgressEvents.h"
#include "commands/families/TownCommands.h"
#include "commands/families/WrongDate.h"
#include "tests/commands/EventGame.h"

// A player plays for three days, and the date is wrong during some visits. A twin does the same with a clock that is always right. At
// each visit with the right date the player must not have less than the twin, nor much more.

struct Visit {
    double hour = 0;                                   // the real time
    double off = 0;                                    // how many days the device's date is off
};
using Visits = std::vector<Visit>;

struct Standing {
    // The number of hours until each of these ends; negative if it has ended.
    double refilled, bought, unlimitedLives, rockets, room, race, hour, link, wheel;
    int prizes, tries, score, streak, gifts;
    bool hasLevel;
};

class Traveller : public EventGame {
public:
    // In visit number `busy`, the player does everything that a wrong date can harm. `isThisWeek` adds the live events.
    std::vector<Standing> Play(const Visits& visits, int busy, bool isThisWeek) {
        Load(DeserializePlayer(platform, R"({"userId":"u1","language":"en","sagaLoop":0})"));
        earlierVisits.clear();
        gifts = 0;
        std::vector<Standing> seen;
        for (const Visit& visit : visits) {
            SetNow(start + TimeSpan::FromSeconds(visit.hour * 3600 + visit.off * 86400));
            // First the game begins the visit, but is killed before it has saved anything.
            if (busy == 0) {
                const PlayerDto was = player().ToDto();
                const int had = gifts;
                BeginVisit();
                Load(std::make_unique<Player>(platform, was));
                gifts = had;
            }
            BeginVisit();
            if (busy == 1 && visit.off == 0) BeginSome(isThisWeek);
            if (busy-- == 0) DoAll(isThisWeek);
            seen.push_back(Look());
        }
        return seen;
    }

private:
    // A Wednesday, 10:00, plus a fraction of a second that saves don't keep.
    static inline const DateTime start = now.Date() + TimeSpan::FromHours(34) + TimeSpan(1'234'567);
    DateTime Now() const { return game.clock.UtcNow(); }
    const BundleEventMeta& Running(EvtType type) { return *std::ranges::find(*events, type, &BundleEventMeta::tpe); }
    const EventState& State(EvtType type) { return player().bundleEvents.Get(Running(type).id); }

    // Every week has its own events.
    void MakeEvents() {
        const DateTime firstMonday = start.Date() - TimeSpan::FromDays(2);
        const int week = static_cast<int>(std::floor((Now() - firstMonday).TotalDays() / 7));
        const DateTime monday = firstMonday + TimeSpan::FromDays(7 * week);
        events = AllEvents();
        std::erase_if(*events, [](const BundleEventMeta& meta) { return meta.tpe == EvtType::unsupported; });
        for (BundleEventMeta& meta : *events) {
            meta.id += 1000 * (week + 100);
            meta.start = monday;
            meta.pass = monday + TimeSpan::FromDays(6);
            meta.end = monday + TimeSpan::FromDays(7);
        }
    }
    void BeginVisit() {
        EarlierVisits earlier = earlierVisits.empty() ? EarlierVisits() : EarlierVisits(earlierVisits);
        earlier.Begin(commands, game, Now().ToUnixMillis());
        earlierVisits = earlier.ToText();
        commandsOld.Execute(SetLastVisitTimeCommand{Now().ToUnixMillis()});
        MakeEvents();
        commands.ExecuteOrFail(CleanEventsCommand());
        for (const BundleEventMeta& meta : *events)
            if (!player().bundleEvents.Contains(meta.id)) commandsOld.Execute(ActivateBundleEventCommand{meta});
        commands.CheckAndExecute(LevelOfTheDayUpdateCommand{Running(EvtType::levelOfTheDay).id, Now()});
        if (const PlayerRoomDecor* room = player().roomDecors.GetActiveRoom(); room && room->GetEndTime() < Now())
            commands.ExecuteOrFail(FinishRoomDecorCommand(room->id, RoomDecorState::endedTimeout));
        if (player().dailyGift.GetNextGiftTime() <= Now()) {
            commandsOld.Execute(ApplyDailyBonusCommand());
            ++gifts;
        }
    }
    // Loses lives and begins a boat race, so that the lives are still refilling and the race is still running at the next visit.
    void BeginSome(bool isThisWeek) {
        commands.ExecuteOrFail(AdmUpdateStateCommand{[](Player& all) { all.lives.ContextNow(2, true).AddLives(-4); }});
        if (!isThisWeek) return;
        commands.ExecuteOrFail(BRCreateSessionCommand{Running(EvtType::boatRace).id, "0", Now(), BoatRaceStartContext::manual});
    }
    void DoAll(bool isThisWeek) {
        commands.ExecuteOrFail(GiftLinkRewardsCommand{"link", {ItemReward::Coins(1)}});
        commands.ExecuteOrFail(WheelOfFortuneProgressIncCommand{true, Now()});
        commands.ExecuteOrFail(AdmUpdateStateCommand{[](Player& all) {
            all.lives.ContextNow(2, true).AddLives(4);
            auto lives = all.lives.ContextNow(1, false);
            lives.AddLives(-2);
            lives.AddUnlimitedLives(30 * 3600);
            all.items.AddInfinite("rocket", 5 * 3600);
        }});
        commands.ExecuteOrFail(ActivateRoomDecorCommand{RoomDecors::firstRoomId, Now()});
        if (!isThisWeek) return;
        const int race = Running(EvtType::boatRace).id, day = Running(EvtType::levelOfTheDay).id;
        commands.ExecuteOrFail(BRCreateSessionCommand{race, "1", Now(), BoatRaceStartContext::manual});
        commands.ExecuteOrFail(BRAddScoreCommand{race, 4, Now()});
        commands.ExecuteOrFail(StartBundleEventCommand{Running(EvtType::hourCompetition), Now() + TimeSpan::FromSeconds(1)});
        commands.ExecuteOrFail(LevelOfTheDayFinishLevelCommand{day, true});
        commands.ExecuteOrFail(LevelOfTheDayTransferRewardCommand{day, {}});
        const auto take = [](Player&, EventState& state) { state.rewardsTaken = {0}; };
        commands.ExecuteOrFail(AdmEventStateCommand{Running(EvtType::bracelet).id, take});
        // Adds an attempt, only to change something in the piggy bank's state.
        const auto tryLevel = [](Player&, EventState& state) { state.AddAttempt(5); };
        commands.ExecuteOrFail(AdmEventStateCommand{Running(EvtType::piggy).id, tryLevel});
    }
    Standing Look() {
        const auto hours = [](int64_t seconds) { return std::max(0., static_cast<double>(seconds) / 3600); };
        const int64_t seconds = Now().ToUnixSeconds();
        const PlayerRoomDecor* room = player().roomDecors.GetActiveRoom();
        const PlayerItem* rocket = player().items.GetItemState("rocket");
        const auto& race = State(EvtType::boatRace).boatRace.currentSession;
        const auto started = State(EvtType::hourCompetition).started;
        const LevelOfTheDayEventState& day = State(EvtType::levelOfTheDay).levelOfTheDay;
        const auto spun = player().wheelOfFortune.payerLastSpinTime;
        return {
            .refilled = -hours(player().lives.Context(1, false, seconds).GetSecondsToRefillAllLives()),
            .bought = -hours(player().lives.Context(2, true, seconds).GetSecondsToRefillAllLives()),
            .unlimitedLives = hours(player().lives.unlimitedLivesTimeEnd - seconds),
            .rockets = hours(rocket ? rocket->unlimitedTimeEndSeconds - seconds : 0),
            .room = room ? (room->GetEndTime() - Now()).TotalSeconds() / 3600 : 0,
            .race = race ? -(Now() - race->startTime).TotalSeconds() / 3600 : -1000,
            .hour = started ? -(Now() - *started).TotalSeconds() / 3600 : 0,
            .link = -hours(player().giftLink.received1TimeMillis.value_or(0) / 1000 + 86400 - seconds),
            .wheel = -hours(spun ? spun->ToUnixSeconds() + 86400 - seconds : 0),
            .prizes = static_cast<int>(State(EvtType::bracelet).rewardsTaken.size()),
            .tries = static_cast<int>(State(EvtType::piggy).attempts.size()),
            .score = race ? race->score : 0,
            .streak = player().levelOfTheDay.activeStep,
            .gifts = gifts,
            .hasLevel = day.stepState == StepState::stepActive,
        };
    }
    std::string earlierVisits;
    int gifts = 0;
};

static std::string Compare(const Standing& one, const Standing& twin, bool isDayKnown) {
    std::string found;
    auto compare = [&](const char* what, double has, double should, double less, double more) {
        if (has < should - less || has > should + more) found += fmt::format(" {} {:.1f} not {:.1f},", what, has, should);
    };
    // Six minutes, in hours. Such a difference is allowed, because the game may not notice a clock that is five minutes off.
    constexpr double minutes = 0.1;
    compare("refilled", one.refilled, twin.refilled, minutes, 3);
    compare("bought", one.bought, twin.bought, minutes, 3);
    compare("unlimited", one.unlimitedLives, twin.unlimitedLives, minutes, 30);
    compare("rockets", one.rockets, twin.rockets, minutes, 5);
    compare("room", one.room, twin.room, minutes, 60);
    compare("race", one.race, twin.race, minutes, 60);
    compare("hour", one.hour, twin.hour, minutes, 60);
    // The gift link and the wheel can be used once a day. The times at which they can be used again may differ by a day.
    compare("link", one.link, twin.link, 24, 24);
    compare("wheel", one.wheel, twin.wheel, 24, 24);
    compare("prizes", one.prizes, twin.prizes, 0, 0);
    compare("tries", one.tries, twin.tries, 0, 0);
    compare("score", one.score, twin.score, 0, 0);
    compare("gifts", one.gifts, twin.gifts, 0, 2);
    if (isDayKnown) {
        compare("streak", one.streak, twin.streak, 0, 5);
        compare("level", one.hasLevel, twin.hasLevel, 0, 1);
    }
    return found;
}

static std::string Name(const Visits& visits, int busy) {
    std::string name;
    for (int i = 0; i < static_cast<int>(visits.size()); ++i)
        name += fmt::format("{}{:+.3g}{}", i ? " " : "", visits[i].off, i == busy ? "*" : "");
    return name;
}

TEST_CASE("wrong dates cost the player nothing") {
    constexpr double jumps[] = {5. / 1440, 1, 2, 8, 62, 365, -5. / 1440, -1, -2, -8, -62, -365};
    // In the first history, the date is only one hour off. That is enough to affect how lives refill.
    std::vector<Visits> histories{{{0}, {0.1, 1. / 24}, {0.2}}};
    for (double off : jumps) {
        histories.push_back({{-30}, {0}, {1, off}, {2}, {26}, {50}});
        if (off > 0) histories.push_back({{0, off}, {1}, {2}, {26}});                           // wrong at the very first visit
        histories.push_back({{-30}, {0}, {1, off}, {1.2, off}, {1.4, off}, {2}, {26}});            // three visits with the wrong date
        histories.push_back({{-30}, {0}, {1, off}, {24}, {48}});                       // the date is right again the next day
        if (off > 0) histories.push_back({{-30}, {0}, {19, off}, {38}, {57}});                      // wrong when the next gift is due
        histories.push_back({{-30}, {0}, {5, off}, {13}, {39}});                       // one calendar day without a visit
        // Not tested with dates that are up to two days behind: the game can't tell this from a day or two without a visit.
        if (off > 0 || off < -3) histories.push_back({{-30}, {0}, {1, off}, {25, off}, {49, off}, {60}, {84}});
        Visits often = {{-30}, {0}}, daily = {{-30}, {0}, {1, off}};
        for (int i = 0; i < 20; ++i) {
            often.push_back({1 + 0.2 * i, off});
            daily.push_back({2 + 24. * i});            // daily visits after the wrong date
        }
        often.insert(often.end(), {{6}, {27}});
        histories.push_back(often);
        histories.push_back(daily);
        for (double other : jumps) {
            histories.push_back({{-30}, {0}, {1, off}, {2, other}, {3}, {26}});
            histories.push_back({{-30}, {0}, {1, off}, {2}, {3, other}, {4}});
        }
    }
    std::map<std::tuple<std::vector<double>, int, bool>, std::vector<Standing>> twins;
    Traveller game;
    auto check = [&](const Visits& visits, int busy) {
        Visits right;
        std::vector<double> hours;
        for (const Visit& visit : visits) {
            right.push_back({visit.hour});
            hours.push_back(visit.hour);
        }
        const bool isThisWeek = std::abs(visits[busy].off) <= 2;
        // False if the level of the day is won while the date is wrong: the game can't know the real day then.
        const bool isDayKnown = visits[busy].off == 0 || !isThisWeek;
        auto& twin = twins[{hours, busy, isThisWeek}];
        if (twin.empty()) twin = game.Play(right, busy, isThisWeek);
        const std::vector<Standing> seen = game.Play(visits, busy, isThisWeek);
        std::string found;
        for (size_t i = 0; i < visits.size(); ++i) {
            const std::string harm = visits[i].off == 0 ? Compare(seen[i], twin[i], isDayKnown) : "";
            found += harm.empty() ? "" : fmt::format(" visit {}:{}", i, harm);
        }
        CHECK_MESSAGE(found.empty(), Name(visits, busy), found);
    };
    game.changes.InOneSave([&] {                       // thousands of saves would take a minute
        for (const Visits& visits : histories)
            for (int busy = 0; busy < static_cast<int>(visits.size()); ++busy) check(visits, busy);
    });
}

TEST_CASE("a player who changes the date back and forth all day gets two extra gifts at most") {
    Traveller game;
    game.changes.InOneSave([&] {
        for (double off : {1, 8, 62, -1, -8}) {
            Visits visits{{-30}, {0}};
            for (int i = 1; i < 40; ++i) visits.push_back({0.1 * i, i % 2 ? off : 0});
            const std::vector<Standing> seen = game.Play(visits, -1, false);
            CHECK_MESSAGE(seen.back().gifts <= seen[1].gifts + 2, off);
        }
    });
}
