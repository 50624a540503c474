#include "player/state/BoatRaceState.h"
#include "foundation/CommonUtils.h"
#include "foundation/Log.h"
#include "foundation/Requirements.h"

static const Log raceLog = Log::create("BoatRaceEventState");

using CommonUtils::IntOrNull;
using CommonUtils::TrueOrNull;

BoatRaceSession::BoatRaceSession(const BoatRaceSessionDto& dto)
    : startTime(DateTime::FromUnixSeconds(dto.startTime)),
      endTime(CommonUtils::DateTimeOffsetFromNullableUnixSeconds(dto.endTime)),
      score(dto.score.value_or(0)),
      groupId(dto.groupId),
      scoreStamps(dto.scoreStamps),
      ended(dto.ended.value_or(false)),
      finished(dto.finished.value_or(false)) {
    for (size_t i = 0; i < std::min(dto.enemiesIds.size(), dto.enemiesScores.size()); ++i)
        if (!competitorsScore.Add(dto.enemiesIds[i], dto.enemiesScores[i]))
            raceLog.warn(fmt::format("Boat race competitor saved twice: {}", dto.enemiesIds[i]));
}

BoatRaceSessionDto BoatRaceSession::ToDto() const {
    BoatRaceSessionDto dto{.score = IntOrNull(score),
                           .groupId = groupId,
                           .scoreStamps = scoreStamps,
                           .startTime = startTime.ToUnixSeconds(),
                           .endTime = endTime ? std::optional(endTime->ToUnixSeconds()) : std::nullopt,
                           .ended = TrueOrNull(ended),
                           .finished = TrueOrNull(finished)};
    for (const auto& [userId, userScore] : competitorsScore) {
        dto.enemiesIds.push_back(userId);
        dto.enemiesScores.push_back(userScore);
    }
    return dto;
}

void BoatRaceSession::AddScore(int secondsSinceStart, int delta) {
    Requirements::TrueOrFail(delta >= 0, "Trying add negative score to hour competition state");
    score += delta;
    scoreStamps.push_back({secondsSinceStart, score});
}

BoatRaceEventState::BoatRaceEventState(const BoatRaceEventDto& dto)
    : sessionsCount(dto.sessionsCount.value_or(0)),
      lastSessionPlace(dto.lastSessionPlace) {
    if (dto.currentSession) currentSession.emplace(*dto.currentSession);
}

std::optional<BoatRaceEventDto> BoatRaceEventState::ToDto() const {
    if (IsEmpty()) return std::nullopt;
    BoatRaceEventDto dto{.sessionsCount = sessionsCount, .lastSessionPlace = lastSessionPlace};
    if (currentSession && !currentSession->IsEmpty()) dto.currentSession = currentSession->ToDto();
    return dto;
}

const BoatRaceSession& BoatRaceEventState::Session() const {
    Requirements::TrueOrFail(HaveSession(), "Performing operation on null session!");
    return *currentSession;
}

BoatRaceSession& BoatRaceEventState::Session() { return const_cast<BoatRaceSession&>(std::as_const(*this).Session()); }

void BoatRaceEventState::StartNewSession(DateTime startTime, std::optional<std::string> groupId) {
    currentSession.emplace(startTime, std::move(groupId));
    ++sessionsCount;
}

void BoatRaceEventState::AddScore(int secondsSinceStart, int delta) {
    BoatRaceSession& session = Session();
    if (delta > 0) session.AddScore(secondsSinceStart, delta);
}

void BoatRaceEventState::SetCompetitorsScores(OrderedMap<std::string, int> scores) { Session().competitorsScore = std::move(scores); }

void BoatRaceEventState::SetEnd(DateTime now) {
    BoatRaceSession& session = Session();
    session.ended = true;
    session.endTime = now;
    if (session.score < levelsToWin) lastSessionPlace.reset();
}

void BoatRaceEventState::SetFinished(bool finished) { Session().finished = finished; }

void BoatRaceEventState::FinishSession() {
    Session();
    currentSession.reset();
}
