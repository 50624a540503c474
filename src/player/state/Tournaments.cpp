#include "player/state/Tournaments.h"
#include "foundation/CommonUtils.h"
#include "player/state/Lists.h"

using CommonUtils::IntOrNull;

PersistentTournament::PersistentTournament(const PersistentTournamentDto& dto)
    : kind(dto.kind),
      leagueNum(dto.leagueNum),
      nextLeagueAdd(dto.nextLeagueAdd.value_or(0)) {}

PersistentTournamentDto PersistentTournament::ToDto() const { return {kind, leagueNum, IntOrNull(nextLeagueAdd)}; }

ActiveTournament::ActiveTournament(const ActiveTournamentDto& dto)
    : id(dto.id),
      groupId(dto.groupId),
      score(dto.score.value_or(0)),
      position(dto.position),
      oldPersonalScore(dto.oldPersonalScore.value_or(0)),
      oldGroupScore(dto.oldGroupScore.value_or(0)) {}

ActiveTournamentDto ActiveTournament::ToDto() const {
    return {id, groupId, IntOrNull(score), position, IntOrNull(oldGroupScore), IntOrNull(oldPersonalScore)};
}

PlayerTournaments::PlayerTournaments(const TournamentsDto& dto)
    : persistent(FromDtos<PersistentTournament>(dto.persistent)),
      active(FromDtos<ActiveTournament>(dto.active)) {}

TournamentsDto PlayerTournaments::ToDto() const { return {NullIfEmpty(ToDtos(persistent)), NullIfEmpty(ToDtos(active))}; }

const PersistentTournament* PlayerTournaments::GetPersistent(int kind) const {
    return FindBy(persistent, &PersistentTournament::kind, kind);
}

const ActiveTournament* PlayerTournaments::GetActive(int eventId) const { return FindBy(active, &ActiveTournament::id, eventId); }

int PlayerTournaments::GetPersistentLeagueNum(int kind) const {
    const PersistentTournament* tournament = GetPersistent(kind);
    return tournament ? std::max(tournament->leagueNum, 1) : 1;
}

PersistentTournament& PlayerTournaments::GetOrAddPersistent(int kind) {
    PersistentTournament* found = FindBy(persistent, &PersistentTournament::kind, kind);
    return found ? *found : persistent.emplace_back(kind);
}

ActiveTournament& PlayerTournaments::GetOrAddActive(int eventId) {
    ActiveTournament* found = FindBy(active, &ActiveTournament::id, eventId);
    return found ? *found : active.emplace_back(eventId);
}

void PlayerTournaments::AdmRemoveActive(int eventId) {
    std::erase_if(active, [=](const ActiveTournament& tournament) { return tournament.id == eventId; });
}
