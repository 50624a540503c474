#include "commands/families/BoatRaceCommands.h"

using Race = BoatRaceEventState;

static const BoatRaceEventState* GetRunning(const CommandContext& game, int eventId) {
    const EventState* state = game.player().bundleEvents.GetOrNull(eventId);
    return state && state->boatRace.HaveSession() ? &state->boatRace : nullptr;
}

void BRCreateSessionCommand::Execute(CommandContext& game, Player& player) const {
    BoatRaceEventState& race = player.bundleEvents.Get(bundleId).boatRace;
    race.StartNewSession(now, groupId);
    game.reports.OnBoatRaceActive(bundleId, EnumName(startContext), race.sessionsCount);
}

bool BRAddScoreCommand::Validate(const CommandContext& game) const {
    const BoatRaceEventState* race = GetRunning(game, bundleId);
    return race && !race->IsEnded();
}

void BRAddScoreCommand::Execute(CommandContext&, Player& player) const {
    BoatRaceEventState& race = player.bundleEvents.Get(bundleId).boatRace;
    race.AddScore(SecondsSince(race.currentSession->startTime, now), scoreToAdd);
}

bool BRUpdateScoresCommand::Validate(const CommandContext& game) const { return GetRunning(game, bundleId); }

std::string BRUpdateScoresCommand::DescribeCompetitors() const {
    std::string text;
    for (const CompetitionTableRow& row : competitors) text += fmt::format("{}{}:{}", text.empty() ? "" : ",", row.userId, row.score);
    return text;
}

void BRUpdateScoresCommand::Execute(CommandContext& game, Player& player) const {
    BoatRaceEventState& race = player.bundleEvents.Get(bundleId).boatRace;
    OrderedMap<std::string, int> scores;
    int finishers = 0;
    for (const CompetitionTableRow& row : competitors) {
        int score = std::clamp(row.score, 0, Race::levelsToWin);
        if (!scores.Add(row.userId, score)) throw ArgumentError(fmt::format("Player {} is in the boat race's table twice", row.userId));
        finishers += score == Race::levelsToWin;
    }
    bool ownDone = scores.Contains(player.userId) && scores.At(player.userId) == Race::levelsToWin;
    race.SetCompetitorsScores(std::move(scores));
    if ((finishers < Race::prizes && !ownDone) || race.IsEnded()) return;
    race.SetEnd(now);
    std::optional<int> winPlace;
    if (race.GetScore() >= Race::levelsToWin) {
        auto own = std::ranges::find(competitors, player.userId, &CompetitionTableRow::userId);
        winPlace = own == competitors.end() ? 0 : static_cast<int>(own - competitors.begin()) + 1;
        if (winPlace > Race::prizes) race.SetLastSessionPlace(std::nullopt); // there is no prize to show
    }
    game.reports.OnBoatRaceComplete(bundleId, ownDone && finishers < Race::prizes, winPlace, race.sessionsCount);
}

bool BRSetFinishedCommand::Validate(const CommandContext& game) const { return GetRunning(game, bundleId); }
