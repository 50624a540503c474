#pragma once
#include "foundation/DateTime.h"
#include "foundation/Version.h"
#include "player/rewards/RewardLists.h"

// One live event, as the events file describes it (EventMetaDto.h). What a player has done in it is an EventState of the same id.

class Log;
enum class EvtType;
enum class HourCompetitionType;
enum class TournamentTarget;
struct EventPack;
struct EventState;
struct InAppProduct;
struct Platform;

struct GoalReward {
    int goal = 0;                                      // score to reach
    UnresolvedRewardList rewards;
};

struct LeagueReward {
    int placeMin = 0;
    int placeMax = 0;                                  // this place too
    UnresolvedRewardList rewards;
};

struct League {
    int num = 0;
    std::optional<int> placeUp;                        // up to this place the player moves up a league
    std::optional<int> placeDown;                      // from this place on, down
    std::vector<LeagueReward> rewards;
};

struct Tournament {
    int kind = 0;                                      // leagues last from one tournament of a kind to the next
    int groupSize = 0;
    TournamentTarget target{};
    std::optional<GoalReward> minGoal;
    std::vector<GoalReward> personalGoals;
    std::vector<GoalReward> groupGoals;
    std::vector<League> leagues;

    // The first goal that is reached and not taken; goals stand in rising order.
    const GoalReward* GetReachedPersonalGoalRewardToTake(int score, const EventState& state) const;
    const GoalReward* GetReachedGroupGoalRewardToTake(const std::function<int()>& groupScore, const EventState& state) const;
    const LeagueReward* GetFinalReward(int leagueNum, int place) const;    // null: the place earns nothing
};

struct BraceletGem {
    int color = 0;                                     // a BraceletTarget
    int count = 0;
    UnresolvedRewardList rewards;
};

struct Bracelet {
    std::vector<BraceletGem> gems;                     // collected in this order
    const BraceletGem* GetCurrentGem(const EventState& state) const;       // the first whose reward isn't taken; null: all are
};

struct FirstTryStep {
    int count = 0;
    std::vector<Reward> rewards;
};

struct FirstTry {
    std::vector<FirstTryStep> steps;
};

enum class SegmentOfferPayer { payer, mid, zero };     // who has paid before
ENUM_NAMES(SegmentOfferPayer, payer, mid, zero)

template<class T> struct SegmentRange {
    std::optional<T> from, upTo;                       // `upTo` itself is outside
    bool Has(T value) const { return (!from || *from <= value) && (!upTo || value < *upTo); }
};

struct SegmentOfferProduct {
    const InAppProduct* iap = nullptr;                 // null: it is free
    std::optional<int> discountPercent;
    std::vector<Reward> rewards;
};

struct SegmentOfferRow {                               // what one kind of player is offered
    SegmentOfferPayer payer{};
    std::optional<SegmentRange<int>> levelRange;
    std::optional<SegmentRange<double>> avgGrossUsdRange;
    std::optional<SegmentRange<double>> maxGrossUsdRange;
    std::vector<SegmentOfferProduct> products;
    std::vector<Reward> soldOutRewards;

    bool IsInLevelRange(int level) const { return !levelRange || levelRange->Has(level); }
    bool IsInAvgGrossUsdRange(double usd) const { return !avgGrossUsdRange || avgGrossUsdRange->Has(usd); }
    bool IsInMaxGrossUsdRange(double usd) const { return !maxGrossUsdRange || maxGrossUsdRange->Has(usd); }
    std::string MakeRowFilterString() const;           // "payer,lvl10-50,mg5-", for logs and analytics
};

struct SegmentOffer {
    std::vector<SegmentOfferRow> rows;
    bool vkSale = false;
    bool okSale = false;
};

struct LevelOfTheDay {
    std::vector<int> levels;                           // level numbers, one a day, over and over
};

struct HourCompetition {
    HourCompetitionType type{};
};

struct BundleEventReward {
    int afterLevelNum = 0;
    UnresolvedRewardList rewards;
};

// When an event ends for a player follows from three questions about its type.
struct EventLifecycleValidationConfig {
    bool hasPass = false;                              // scoring ends at `pass`, rewards are collected until `end`
    bool hasDuration = false;                          // it lasts so many minutes from the player's start
    bool startsByUser = false;                         // the player starts it by hand
    static EventLifecycleValidationConfig For(EvtType type);
};

struct BundleEventMeta {
    int id = 0;
    bool fake = false;                                 // no game server knows it: made by the calendar or in the console
    EvtType tpe{};
    std::string name;
    DateTime start;
    DateTime pass;                                     // the last moment to begin; competitions count scores until then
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
    std::string assetBundleUrl;                        // of its pack, for this platform and version; empty: it has none
    std::shared_ptr<const EventPack> pack;             // once it is there
    std::vector<BundleEventReward> rewards;
    std::string activationMessage;                     // the last one in the log

    std::string ToString() const { return fmt::format("{}:{}", id, name); }
    static int GetMinLevel(EvtType type);              // so many levels must be complete
    static bool CanHaveBundle(EvtType type);           // a pack with looks of its own
    bool IsPackThere() const { return assetBundleUrl.empty() || pack; }

    // On this device and in this build? The log hears why not.
    bool IsCanBeUsed(const Platform& platform, const Log& log) const;
    std::string ValidateMeta() const;                  // what its dates lack; empty: nothing

    bool IsStartsManually() const;
    bool HasBegun(const EventState& state, DateTime now) const;        // for this player; not if only a wrong date had activated it
    bool IsPassed(DateTime now) const;
    bool IsFinished(const EventState& state, DateTime now) const;
    bool IsCollectRewardState(const EventState& state, DateTime now) const;
    DateTime GetFinishTime(const EventState& state) const;
    DateTime GetDisplayFinishTime(const EventState& state) const;      // what timers count down to
    DateTime GetLatestFinishTime() const;              // nobody plays it after that
};
