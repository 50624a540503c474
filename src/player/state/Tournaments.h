#pragma once
#include "player/state/PlayerDto.h"

// The player's standing in tournaments: a lasting league for each kind of tournament, and a group for each running event.

struct PersistentTournament {
    int kind = 0;
    int leagueNum = 1;
    int nextLeagueAdd = 0; // how the last finished tournament moved the league: -1, 0 or 1

    explicit PersistentTournament(int kind) : kind(kind) {}
    explicit PersistentTournament(const PersistentTournamentDto& dto);
    PersistentTournamentDto ToDto() const;
};

struct ActiveTournament {
    int id = 0;                 // the event's id
    std::optional<int> groupId; // given by the game server
    int score = 0;
    std::optional<int> position;
    int oldPersonalScore = 0; // the scores that were shown last
    int oldGroupScore = 0;

    explicit ActiveTournament(int id) : id(id) {}
    explicit ActiveTournament(const ActiveTournamentDto& dto);
    ActiveTournamentDto ToDto() const;
};

struct PlayerTournaments {
    std::vector<PersistentTournament> persistent;
    std::vector<ActiveTournament> active;

    PlayerTournaments() = default;
    explicit PlayerTournaments(const TournamentsDto& dto);
    TournamentsDto ToDto() const;

    const PersistentTournament* GetPersistent(int kind) const;
    const ActiveTournament* GetActive(int eventId) const;
    int GetPersistentLeagueNum(int kind) const; // at least 1
    PersistentTournament& GetOrAddPersistent(int kind);
    ActiveTournament& GetOrAddActive(int eventId);
    void AdmRemoveActive(int eventId);
};
