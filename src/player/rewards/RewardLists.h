#pragma once
#include "engine/GlobalRandom.h"
#include "player/rewards/Rewards.h"

// Rewards that are partly random: fixed ones, and groups of which exactly one entry is drawn. The draws use the global random
// numbers, not those of a level, and differ each time. So code that shows rewards and then grants them resolves the list once
// and keeps the result. Rewards that an event shows long in advance are drawn by EventState::Draw instead.

using RewardFactory = std::function<Reward(int amount)>;

struct WeightedReward {
    RewardFactory rewardFactory;
    int grp = 0; // the number of the group to which this reward belongs
    int weight = 0;
    int min = 0;
    int max = 0; // inclusive
};

class WeightedGroup {
public:
    void Add(WeightedReward reward);
    int GetTotalWeight() const { return totalWeight; }
    Reward Choose(SplitMix& random) const;
    const std::vector<WeightedReward>& Entries() const { return weightedRewards; }

private:
    int totalWeight = 0;
    std::vector<WeightedReward> weightedRewards;
};

// Rewards as written in the events file. `itemId` is a reward id, see RewardUtils.
struct SimpleRewardDto {
    std::string itemId;
    int count = 0;
    FIELDS(itemId, count)
};
struct WeightedRewardDto {
    std::string itemId;
    int group = 0;
    int weight = 0;
    int min = 0;
    int max = 0;
    FIELDS(itemId, group, weight, min, max)
};
struct RewardDto {
    std::optional<SimpleRewardDto> simple; // takes precedence if both are given
    std::optional<WeightedRewardDto> weighted;
    FIELDS(simple, weighted)
};

class UnresolvedRewardList {
public:
    UnresolvedRewardList() = default;
    UnresolvedRewardList(std::vector<Reward> simpleRewards, const std::vector<WeightedReward>& weightedRewards);
    static UnresolvedRewardList FromDto(const std::vector<RewardDto>& dtos);

    bool IsEmpty() const { return simpleRewards.empty() && weightedGroups.empty(); }
    const std::vector<Reward>& GetSimpleRewards() const { return simpleRewards; }
    const std::vector<WeightedGroup>& GetWeightedGroups() const { return weightedGroups; }
    std::vector<Reward> Resolve(SplitMix& random = GlobalRandom()) const; // the fixed rewards, then one of each group

private:
    std::vector<Reward> simpleRewards;
    std::vector<WeightedGroup> weightedGroups; // in the order of their first entries
};

// A reward with a weight, such as a sector of the wheel of fortune.
struct OneWeightedReward {
    Reward reward;
    int weight = 0;
};

// Rewards as text, separated by commas or line breaks. The text is parsed on first use.
class RewardList {
public:
    explicit RewardList(std::string rewardsText) : rewardsText(std::move(rewardsText)) {}
    const UnresolvedRewardList& Get(); // throws the same error each time if the text can't be parsed

private:
    std::string rewardsText;
    std::optional<UnresolvedRewardList> rewardList;
    std::exception_ptr error;
};

// Reward ids, as used in the events file, in reward texts and by the game server: "life", "unlimitedLives", the name of an
// item, or "unlim-" and the name of an item for unlimited use of it. Unknown ids are skipped with a warning.
namespace RewardUtils {
bool IsRewardId(const std::string& dtoItemId);
RewardFactory RewardFactoryFromDtoItemId(const std::string& dtoItemId); // empty for an unknown id
std::optional<Reward> SafeReward(const std::string& dtoItemId, int count);
void SafeAddReward(std::vector<Reward>& rewards, const std::string& itemIdStr, int amount);
std::vector<Reward> SafeParseSimpleRewardsFromDto(const std::vector<RewardDto>& dtos); // for lists that may only contain fixed rewards

// Parses a text such as "coin: 100, hammer: {group: 1, weight: 3, min: 1, max: 2}, pick: {group: 1, weight: 1, min: 1, max: 1}".
UnresolvedRewardList ParseFromString(const std::string& text);
}
