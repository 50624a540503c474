#include "commands/families/LevelPlay.h"
#include "foundation/CollectionUtils.h"
#include "player/gamedata/Boosters.h"

ZqLevelLink GetLevelLink(const StartLevel& start) {
    return {start.level->GroupId, start.level->LevelId, start.level->Version, start.sagaLoop};
}

RequirementList StartMatch3Command::GetPreconditionFuncs(const CommandContext& game) const {
    RequirementList checks;
    if (removeLife)
        checks.push_back(RequirementCheckFunc::WithContinue([&game] { return RequirementChecks::CheckLifeExists(game.player()); }));
    if (!selectedBoosters.empty()) {
        checks.push_back(RequirementCheckFunc::WithContinue(
            [this, &game] { return RequirementChecks::CheckEnoughtItemsBooster(game, selectedBoosters); }));
    }
    return checks;
}

bool StartMatch3Command::IsCanStartLevel(const CommandContext& game, const std::vector<BoosterId>& selectedBoosters, bool removeLife) {
    StartMatch3Command command{{}, selectedBoosters, removeLife};
    return CheckFast(command.GetPreconditionFuncs(game));
}

void StartMatch3Command::Execute(CommandContext& game, Player& player) const {
    if (removeLife) player.lives.ContextNow(player.ActiveTownId(), player.woodenLives.active).RemoveOneLife();
    std::vector<OldReward> spent;
    for (const auto& [itemId, count] : BoosterHelper::GetBoostersPrice(game.tables, selectedBoosters))
        spent.push_back({RewardType::Item, itemId, -count});
    RewardHelper::ApplyRewardsOld(player, game.reports, spent, StatRewardType::startMatch3);
    player.levelStats.lastPlayed = levelLink;
}

// Reports milestones to the advertising partners, who count how many players get this far.
static void ReportProgress(Reports& reports, int progress) {
    static constexpr std::pair<int, const char*> milestones[] = {{5, "tutorial_complete"}, {10, "level_up"}, {23, "unlock_achievement"}};
    for (const auto& [milestone, standardEvent] : milestones) {
        if (progress == milestone) {
            reports.SendAttributionEvent(fmt::format("af_level_{}", progress));
            reports.LogStandardEvent(standardEvent);
        }
    }
}

void FinishMatch3ZqCommand::Execute(CommandContext& game, Player& player) const {
    int levelNum = stats.Level().LevelId;
    bool won = stats.gameResultState == Match3GameResult::PlayerWin;
    std::optional<int> buildingId = stats.start.buildingId;
    if (!player.levels.IsExists(levelNum)) player.levels.AddAsNew(levelNum);
    if (incrementAttempts) player.levels.IncrementAttempts(levelNum);
    player.tracking.lastGameResult = stats.gameResultState;

    auto lives = player.lives.ContextNow(player.ActiveTownId(), player.woodenLives.active);
    if (won) {
        player.levels.MarkAsWon(levelNum);
        player.levels.SetSagaLoop(levelNum, buildingId ? player.buildings.GetById(*buildingId).sagaLoop : 0);
        if (restoreLifeOnWin) lives.AddLives(1);
        if (buildingId) player.buildings.Update(player.buildings.GetById(*buildingId).WithLevelsPassedIncremented());
        ReportProgress(game.reports, player.CampaignProgress());
    }
    if (player.woodenLives.active && player.ActiveTownId() == TownInfos::secondTownId) {
        int64_t unlimitedEnd = lives.GetUnlimitedLivesEndOrNull();
        game.reports.OnWoodenLivesStatus(lives.GetCurrentLivesNoInf(), unlimitedEnd ? std::optional(unlimitedEnd) : std::nullopt);
    }
}

RequirementList BuyExtraTurnsCommand::GetPreconditionFuncs(const CommandContext& game) const {
    return {RequirementCheckFunc::WithContinue(
        [this, &game] { return RequirementChecks::CheckEnoughItemsToBuyExtraTurns(game.player(), rebuyMoves); })};
}

void BuyExtraTurnsCommand::Execute(CommandContext& game, Player& player) const {
    Price price = rebuyMoves.GetPrice();
    std::vector<OldReward> rewards = {{RewardType::Item, price.ItemId, -price.Count}};
    Reports::Items bought;
    for (const OldReward& reward : rebuyMoves.rewards) {
        bought[reward.Id] += reward.Count;
        if (!BoosterHelper::IsBooster(reward.Id)) rewards.push_back(reward);
    }
    RewardHelper::ApplyRewardsOld(player, game.reports, rewards, StatRewardType::buyExtraTurns, continuedTimes);
    game.reports.OnVirtualCurrencyPurchase(rebuyMoves.id, bought, {{price.ItemId, price.Count}}, cause);
}

RequirementList UseTrickCommand::GetPreconditionFuncs(const CommandContext& game) const {
    return {RequirementCheckFunc::WithContinue([this, &game] {
        ItemId item = game.tables.tricks.GetMetaById(trickId)->itemId;
        return RequirementChecks::CheckEnoughItems(game.player(), {{ItemIdTools::Name(item), 1}});
    })};
}

void UseTrickCommand::Execute(CommandContext& game, Player& player) const {
    ItemReward(game.tables.tricks.GetMetaById(trickId)->itemId, -1).Apply(player, game.reports);
}

RequirementList UnlockBoosterCommand::GetPreconditionFuncs(const CommandContext& game) const {
    return {RequirementCheckFunc::WithStop(
        [this, &game] { return RequirementChecks::JustWonLevelIsValidForUnlockBoosterId(winLevelNumber, boosterId, game); })};
}

void MarkLevelTutorAsPassedCommand::Execute(CommandContext&, Player& player) const {
    CollectionUtils::AddDistinct(player.tutorial.levelTutorsShown, lvl);
}
