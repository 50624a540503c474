#include "commands/core/RequirementChecks.h"
#include "player/gamedata/Boosters.h"

std::vector<RequirementCheckResult> GetResults(const RequirementList& checks) {
    std::vector<RequirementCheckResult> results;
    for (const RequirementCheckFunc& check : checks) {
        results.push_back(check.CheckFunc());
        if (results.back() != RequirementCheckResult::Ok && check.FailureBehavior == RequirementCheckFailureBehavior::Stop) break;
    }
    return results;
}

bool CheckFast(const RequirementList& checks) {
    return std::ranges::all_of(checks, [](const auto& check) { return check.CheckFunc() == RequirementCheckResult::Ok; });
}

bool CheckPreconditions(const RequirementList& checks, const CommandName& command) {
    std::vector<RequirementCheckResult> results = GetResults(checks);
    if (std::ranges::all_of(results, [](auto result) { return result == RequirementCheckResult::Ok; })) return true;
    std::string text = fmt::format("Tried to Execute command with failed preconditions: {}", command.full);
    for (RequirementCheckResult result : results) text += "\n     - " + EnumName(result);
    EngineLog::Write(LogLevel::error, "", text);
    return false;
}

RequirementCheckResult RequirementChecks::CheckEnoughItems(const Player& player, const OrderedMap<std::string, int>& price) {
    bool enough = std::ranges::all_of(price, [&](const auto& item) { return player.items.GetItemCount(item.first) >= item.second; });
    return enough ? RequirementCheckResult::Ok : RequirementCheckResult::NotEnoughItems;
}

RequirementCheckResult RequirementChecks::CheckEnoughItemsToBuyExtraTurns(const Player& player, const RebuyMovesMeta& rebuyMoves) {
    Price price = rebuyMoves.GetPrice();
    return CheckEnoughItems(player, {{price.ItemId, price.Count}});
}

RequirementCheckResult RequirementChecks::CheckLifeExists(const Player& player) {
    auto lives = player.lives.ContextNow(player.ActiveTownId(), player.woodenLives.active);
    return lives.GetCurrentLives() < 1 ? RequirementCheckResult::NotEnoughLivesForStartMatch3 : RequirementCheckResult::Ok;
}

RequirementCheckResult RequirementChecks::CheckEnoughtItemsBooster(const CommandContext& game, const std::vector<BoosterId>& boosters) {
    return CheckEnoughItems(game.player(), BoosterHelper::GetBoostersPrice(game.tables, boosters));
}

RequirementCheckResult RequirementChecks::JustWonLevelIsValidForUnlockBoosterId(int winLevelNumber, BoosterId boosterId,
                                                                                const CommandContext& game) {
    const BoosterMeta* booster = game.tables.boosters.GetMetaById(boosterId);
    const bool isValid = booster && booster->requiresLevel == winLevelNumber;
    return isValid ? RequirementCheckResult::Ok : RequirementCheckResult::LevelNumberIsNotValidForUnlockBooster;
}
