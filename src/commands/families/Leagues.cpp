#include "commands/families/Leagues.h"
#include "player/state/Lists.h"

std::optional<League> Leagues::Find(const Tournament& tournament, int leagueNum) {
    if (tournament.leagues.empty()) return {};
    if (const League* own = FindBy(tournament.leagues, &League::num, leagueNum)) return *own;
    League highest = *std::ranges::max_element(tournament.leagues, {}, &League::num);
    highest.placeUp = highest.placeDown = {};
    return highest;
}

void UpdatePlayerPositionCommand::Execute(CommandContext&, Player& player) const {
    if (ActiveTournament* active = FindBy(player.tournaments.active, &ActiveTournament::id, id)) active->position = position;
}

void UpdateOldGroupScoreCommand::Execute(CommandContext&, Player& player) const {
    if (ActiveTournament* active = FindBy(player.tournaments.active, &ActiveTournament::id, eventId)) active->oldGroupScore = score;
}

void UpdateOldPersonalScoreCommand::Execute(CommandContext&, Player& player) const {
    if (ActiveTournament* active = FindBy(player.tournaments.active, &ActiveTournament::id, id)) active->oldPersonalScore = score;
}

void TransferTournamentGoalRewardsCommand::Execute(CommandContext& game, Player& player) const {
    player.bundleEvents.Get(eventState.id).AddRewardsTaken(goal); // throws if the rewards were granted before
    RewardHelper::ApplyRewards(player, game.reports, rewards, StatRewardType::goal, goal);
}

void FinishTournamentCommand::Execute(CommandContext&, Player& player) const {
    const Tournament& tournament = eventMeta.tournament.value();
    PersistentTournament& record = player.tournaments.GetOrAddPersistent(tournament.kind);
    record.leagueNum = player.tournaments.GetPersistentLeagueNum(tournament.kind);
    if (const League* league = FindBy(tournament.leagues, &League::num, record.leagueNum)) {
        if (league->placeDown && place >= *league->placeDown && record.leagueNum > 1) record.nextLeagueAdd = -1;
        else record.nextLeagueAdd = league->placeUp && place <= *league->placeUp ? 1 : 0;
        record.leagueNum += record.nextLeagueAdd;
    }
    player.bundleEvents.Get(eventMeta.id).finished = true;
}

void TransferPrizesCommand::Execute(CommandContext& game, Player& player) const {
    std::vector<Reward> rewards;
    std::ranges::transform(prizes, std::back_inserter(rewards), &Prize::ToReward);
    RewardHelper::ApplyRewards(player, game.reports, rewards, rewardType, rewardTier);
}
