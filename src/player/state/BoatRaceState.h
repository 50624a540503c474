#pragma once
#include "foundation/time/DateTime.h"
#include "player/state/PlayerDto.h"

// The player's boat races in one event: the current one, how many there were, and the place in the last one.

// Whole seconds since the start of a competition, as in its score stamps.
inline int SecondsSince(DateTime start, DateTime now) { return static_cast<int>(std::clamp((now - start).TotalSeconds(), -2e9, 2e9)); }

struct BoatRaceSession {
    DateTime startTime;
    std::optional<DateTime> endTime;
    int score = 0;
    std::optional<std::string> groupId; // given by the game server; "1" for a group on this device
    std::vector<ScoreStamp> scoreStamps;
    OrderedMap<std::string, int> competitorsScore; // by user id, including the player; in the order of the results table
    bool ended = false;                            // true: scores no longer count
    bool finished = false;                         // the game server has closed the group

    BoatRaceSession(DateTime startTime, std::optional<std::string> groupId) : startTime(startTime), groupId(std::move(groupId)) {}
    explicit BoatRaceSession(const BoatRaceSessionDto& dto);
    BoatRaceSessionDto ToDto() const;
    bool IsEmpty() const { return !groupId; } // an empty session isn't saved
    void AddScore(int secondsSinceStart, int delta);
};

struct BoatRaceEventState {
    static constexpr int levelsToWin = 15; // won levels that bring a boat to the finish
    static constexpr int prizes = 3;       // when this many boats have arrived, the race is over

    std::optional<BoatRaceSession> currentSession;
    int sessionsCount = 0;               // races started
    std::optional<int> lastSessionPlace; // 1 to 3; empty if the last race brought no prize

    BoatRaceEventState() = default;
    explicit BoatRaceEventState(const BoatRaceEventDto& dto);
    std::optional<BoatRaceEventDto> ToDto() const;
    bool IsEmpty() const { return sessionsCount == 0; }

    bool HaveSession() const { return currentSession.has_value(); }
    void StartNewSession(DateTime startTime, std::optional<std::string> groupId);
    void SetLastSessionPlace(std::optional<int> place) { lastSessionPlace = place; }

    // The functions below throw if no race is open.
    int GetScore() const { return Session().score; }
    const OrderedMap<std::string, int>& GetCompetitorsScores() const { return Session().competitorsScore; }
    bool IsEnded() const { return Session().ended; }
    bool IsFinished() const { return Session().finished; }
    void AddScore(int secondsSinceStart, int delta);
    void AdmSetScore(int score) { Session().score = score; }
    void SetCompetitorsScores(OrderedMap<std::string, int> scores);
    void SetEnd(DateTime now);
    void SetFinished(bool finished);
    void FinishSession();

private:
    const BoatRaceSession& Session() const;
    BoatRaceSession& Session();
};
