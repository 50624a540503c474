#pragma once
#include <fmt/format.h>
#include "foundation/Version.h"
#include "foundation/time/DateTime.h"
#include "player/rewards/RewardLists.h"

// One live event, as described in the events file (EventMetaDto.h). A player's progress in it is an EventState with the same id.

class Log;
enum class EvtType;
enum class HourCompetitionType;
enum class TournamentTarget;
struct EventPack;
struct EventState;
struct InAppProduct;
struct Platform;

struct GoalReward {
    int goal = 0; // score to reach
    UnresolvedRewardList rewards;
};

struct LeagueReward {
    int placeMin = 0;
    int placeMax = 0; // inclusive
    UnresolvedRewardList rewards;
};

struct League {
    int num = 0;
    std::optional<int> placeUp;   // players up to this place move up a league
    std::optional<int> placeDown; // players from this place on move down
    std::vector<LeagueReward> rewards;
};

struct Tournament {
    int kind = 0; // a player keeps their league in the next tournament of the same kind
    int groupSize = 0;
    TournamentTarget target{};
    std::optional<GoalReward> minGoal;
    std::vector<GoalReward> personalGoals;
    std::vector<GoalReward> groupGoals;
    std::vector<League> leagues;

    // Return the lowest reached goal whose reward isn't taken yet; null if there is none.
    const GoalReward* GetReachedPersonalGoalRewardToTake(int score, const EventState& state) const;
    const GoalReward* GetReachedGroupGoalRewardToTake(const std::function<int()>& groupScore, const EventState& state) const;
    const LeagueReward* GetFinalReward(int leagueNum, int place) const; // null if this place gets no reward
};

struct BraceletGem {
    int color = 0; // a BraceletTarget as a number
    int count = 0;
    UnresolvedRewardList rewards;
};

struct Bracelet {
    std::vector<BraceletGem> gems;                                   // collected in this order
    const BraceletGem* GetCurrentGem(const EventState& state) const; // the first gem whose reward isn't taken; null if all are taken
};

struct FirstTryStep {
    int count = 0;
    std::vector<Reward> rewards;
};

struct FirstTry {
    std::vector<FirstTryStep> steps;
};

enum class SegmentOfferPayer { payer, mid, zero }; // last purchase within 30 days, within 60 days, longer ago or never
ENUM_NAMES(SegmentOfferPayer, payer, mid, zero)

template<class T> struct SegmentRange {
    std::optional<T> from, upTo; // `upTo` is excluded
    bool Has(T value) const { return (!from || *from <= value) && (!upTo || value < *upTo); }
};

struct SegmentOfferProduct {
    const InAppProduct* iap = nullptr; // null if the product is free
    std::optional<int> discountPercent;
    std::vector<Reward> rewards;
};

struct SegmentOfferRow { // the offer for one kind of player
    SegmentOfferPayer payer{};
    std::optional<SegmentRange<int>> levelRange;
    std::optional<SegmentRange<double>> avgGrossUsdRange;
    std::optional<SegmentRange<double>> maxGrossUsdRange;
    std::vector<SegmentOfferProduct> products;
    std::vector<Reward> soldOutRewards;

    bool IsInLevelRange(int level) const { return !levelRange || levelRange->Has(level); }
    bool IsInAvgGrossUsdRange(double usd) const { return !avgGrossUsdRange || avgGrossUsdRange->Has(usd); }
    bool IsInMaxGrossUsdRange(double usd) const { return !maxGrossUsdRange || maxGrossUsdRange->Has(usd); }
    std::string MakeRowFilterString() const; // "payer,lvl10-50,mg5-", for logs and analytics
};

struct SegmentOffer {
    std::vector<SegmentOfferRow> rows;
    bool vkSale = false;
    bool okSale = false;
};

struct LevelOfTheDay {
    std::vector<int> levels; // one level number for each day; after the last day, the list repeats
};

struct HourCompetition {
    HourCompetitionType type{};
};

struct BundleEventReward {
    int afterLevelNum = 0;
    UnresolvedRewardList rewards;
};

// Three properties of an event's type determine when it ends for a player. If `hasPass` and `hasDuration` are both set, scoring
// ends `durationMinutes` after the player's own start, and the event itself at `end`.
struct EventLifecycleValidationConfig {
    bool hasPass = false;      // scoring ends at `pass`, rewards are collected until `end`
    bool hasDuration = false;  // for each player, the event lasts `durationMinutes` from their own start
    bool startsByUser = false; // the player starts the event by hand
    static EventLifecycleValidationConfig For(EvtType type);
};

struct BundleEventMeta {
    int id = 0;
    bool fake = false; // unknown to the game server: made by the calendar or in the developer console
    EvtType tpe{};
    std::string name;
    DateTime start;
    DateTime pass; // players can join until then, and a tournament counts scores until then
    DateTime end;
    int durationMinutes = 0;
    std::optional<Tournament> tournament;
    std::optional<Bracelet> bracelet;
    std::optional<FirstTry> firstTry;
    std::optional<SegmentOffer> segmentOffer;
    std::optional<LevelOfTheDay> levelOfTheDay;
    std::optional<HourCompetition> hourCompetition;
    std::string bundle;
    bool durationTillEnd = true;
    Version minClientVersion{0, 0, 0};
    std::string assetBundleUrl;            // address of the event's graphics for this platform and version; empty: none
    std::shared_ptr<const EventPack> pack; // null until the event's graphics are loaded
    std::vector<BundleEventReward> rewards;
    std::string activationMessage; // the message logged last, so that it isn't logged again

    std::string ToString() const { return fmt::format("{}:{}", id, name); }
    static int GetMinLevel(EvtType type);    // how many levels must be complete to play the event
    static bool CanHaveBundle(EvtType type); // whether events of this type can have their own graphics
    bool IsPackThere() const { return assetBundleUrl.empty() || pack; }

    // Whether the event can be used on this device and in this build. If not, the reason is logged.
    bool IsCanBeUsed(const Platform& platform, const Log& log) const;
    std::string ValidateMeta() const; // describes what is wrong with the event's dates; empty if they are valid

    bool IsStartsManually() const;
    // Whether the event has begun for this player. If the device's date was wrong at its activation, it may not have begun yet.
    bool HasBegun(const EventState& state, DateTime now) const;
    bool IsPassed(DateTime now) const;
    bool IsFinished(const EventState& state, DateTime now) const;
    bool IsCollectRewardState(const EventState& state, DateTime now) const;
    DateTime GetFinishTime(const EventState& state) const;
    DateTime GetDisplayFinishTime(const EventState& state) const; // the time to which timers count down
    DateTime GetLatestFinishTime() const;                         // after this time the event is over for every player
};
