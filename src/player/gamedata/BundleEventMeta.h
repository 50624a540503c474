#pragma once
#include "foundation/DateTime.h"
#include "foundation/GameEnums.h"
#include "player/rewards/RewardLists.h"

// One live event, as the events file describes it. What a player has done in it is an EventState of the same id.

struct EventState;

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

struct LevelOfTheDay {
    std::vector<int> levels;                           // level numbers, one a day, over and over
};

struct HourCompetition {
    HourCompetitionType type{};
};

struct BundleEventMeta {
    int id = 0;
    bool fake = false;                                 // made in the developer console
    EvtType tpe{};
    std::string name;
    DateTime start;
    DateTime pass;                                     // the last moment to begin; competitions count scores until then
    DateTime end;
    int durationMinutes = 0;
    std::optional<Tournament> tournament;
    std::optional<Bracelet> bracelet;
    std::optional<FirstTry> firstTry;
    std::optional<LevelOfTheDay> levelOfTheDay;
    std::optional<HourCompetition> hourCompetition;

    std::string ToString() const { return fmt::format("{}:{}", id, name); }
    bool IsStartsManually() const;
    bool IsPassed(DateTime now) const;
    bool IsFinished(const EventState& state, DateTime now) const;
    bool IsCollectRewardState(const EventState& state, DateTime now) const;
    DateTime GetFinishTime(const EventState& state) const;
    DateTime GetDisplayFinishTime(const EventState& state) const;      // what timers count down to
};
