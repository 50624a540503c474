#pragma once
#include "commands/core/Command.h"

// The requirements that commands of the older kind check before they run.

// clang-format off
enum class RequirementCheckResult {
    Ok = 1, NotEnoughItems, LastVisitTimeIsBiggerCurrentTime, OldVersionIsHigherNewVersion, NotEnoughLivesForStartMatch3,
    NewTimestampIsOlderThanOldTimestamp, InAppProductDoesntExist, LevelNumberIsNotValidForUnlockBooster, NoSocialUser,
    LimitReached, Already
};
ENUM_NAMES(RequirementCheckResult,
    Ok, NotEnoughItems, LastVisitTimeIsBiggerCurrentTime, OldVersionIsHigherNewVersion, NotEnoughLivesForStartMatch3,
    NewTimestampIsOlderThanOldTimestamp, InAppProductDoesntExist, LevelNumberIsNotValidForUnlockBooster, NoSocialUser,
    LimitReached, Already)
// clang-format on

// If a check with Continue fails, the remaining ones still run, so that the log shows everything that is missing.
enum class RequirementCheckFailureBehavior { Continue, Stop };
struct RequirementCheckFunc {
    std::function<RequirementCheckResult()> CheckFunc;
    RequirementCheckFailureBehavior FailureBehavior{};

    static RequirementCheckFunc WithContinue(std::function<RequirementCheckResult()> check) {
        return {std::move(check), RequirementCheckFailureBehavior::Continue};
    }
    static RequirementCheckFunc WithStop(std::function<RequirementCheckResult()> check) {
        return {std::move(check), RequirementCheckFailureBehavior::Stop};
    }
};
using RequirementList = std::vector<RequirementCheckFunc>;

bool CheckFast(const RequirementList& checks); // whether all checks return Ok
// Runs the checks in order and returns their results. If a check with Stop fails, its result is the last one.
std::vector<RequirementCheckResult> GetResults(const RequirementList& checks);
bool CheckPreconditions(const RequirementList& checks, const CommandName& command); // logs what failed

namespace RequirementChecks {
RequirementCheckResult CheckEnoughItems(const Player& player, const OrderedMap<std::string, int>& price);
RequirementCheckResult CheckEnoughItemsToBuyExtraTurns(const Player& player, const RebuyMovesMeta& rebuyMoves);
RequirementCheckResult CheckLifeExists(const Player& player);
RequirementCheckResult CheckEnoughtItemsBooster(const CommandContext& game, const std::vector<BoosterId>& boosters);
RequirementCheckResult JustWonLevelIsValidForUnlockBoosterId(int winLevelNumber, BoosterId boosterId, const CommandContext& game);
}
