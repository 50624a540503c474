#include "player/rewards/RewardLists.h"
#include <regex>
#include "engine/Errors.h"
#include "engine/json/JsonRead.h"
#include "foundation/Log.h"

static const Log rewardLog = Log::create("RewardUtils");

void WeightedGroup::Add(WeightedReward reward) {
    totalWeight += reward.weight;
    weightedRewards.push_back(std::move(reward));
}

Reward WeightedGroup::Choose(SplitMix& random) const {
    int place = random.NextInt(0, totalWeight);
    for (const WeightedReward& choice : weightedRewards) {
        if (place < choice.weight) return choice.rewardFactory(random.NextInt(choice.min, choice.max + 1));
        place -= choice.weight;
    }
    throw InvalidOperationError("No reward of the group has a weight");
}

UnresolvedRewardList::UnresolvedRewardList(std::vector<Reward> simpleRewards, const std::vector<WeightedReward>& weightedRewards)
    : simpleRewards(std::move(simpleRewards)) {
    OrderedMap<int, WeightedGroup> groups;
    for (const WeightedReward& reward : weightedRewards) groups[reward.grp].Add(reward);
    for (const auto& [number, group] : groups) weightedGroups.push_back(group);
}

std::vector<Reward> UnresolvedRewardList::Resolve(SplitMix& random) const {
    std::vector<Reward> rewards = simpleRewards;
    for (const WeightedGroup& group : weightedGroups)
        if (group.GetTotalWeight() > 0) rewards.push_back(group.Choose(random));
        else rewardLog.warn("A group of rewards without any weight is skipped");
    return rewards;
}

// Fixed and weighted rewards, converted from their records.
struct ParsedRewards {
    std::vector<Reward> simple;
    std::vector<WeightedReward> weighted;
};

static void AddWeighted(std::vector<WeightedReward>& list, const std::string& id, const WeightedRewardDto& dto) {
    if (RewardFactory factory = RewardUtils::RewardFactoryFromDtoItemId(id))
        list.push_back({factory, dto.group, dto.weight, dto.min, dto.max});
}

static ParsedRewards SafeParseRewards(const std::vector<RewardDto>& dtos) {
    ParsedRewards parsed;
    for (const RewardDto& dto : dtos)
        if (dto.simple) RewardUtils::SafeAddReward(parsed.simple, dto.simple->itemId, dto.simple->count);
        else if (dto.weighted) AddWeighted(parsed.weighted, dto.weighted->itemId, *dto.weighted);
    return parsed;
}

UnresolvedRewardList UnresolvedRewardList::FromDto(const std::vector<RewardDto>& dtos) {
    ParsedRewards parsed = SafeParseRewards(dtos);
    return {std::move(parsed.simple), parsed.weighted};
}

const UnresolvedRewardList& RewardList::Get() {
    if (!rewardList && !error) {
        std::string text = rewardsText;
        std::ranges::replace(text, '\n', ',');
        try {
            rewardList = RewardUtils::ParseFromString(text);
        } catch (...) {
            error = std::current_exception();
        }
    }
    if (error) std::rethrow_exception(error);
    return *rewardList;
}

static constexpr std::string_view unlimited = "unlim-";

static std::optional<ItemId> ItemOf(const std::string& dtoItemId) {
    return EnumValue<ItemId>(dtoItemId.starts_with(unlimited) ? std::string_view(dtoItemId).substr(unlimited.size()) : dtoItemId);
}

bool RewardUtils::IsRewardId(const std::string& dtoItemId) { return dtoItemId == "life" || ItemOf(dtoItemId); }

RewardFactory RewardUtils::RewardFactoryFromDtoItemId(const std::string& dtoItemId) {
    if (dtoItemId == "life") return [](int count) { return LifeReward(count); };
    bool isUnlimited = dtoItemId.starts_with(unlimited);
    auto itemId = ItemOf(dtoItemId);
    if (!itemId) {
        rewardLog.warn("Unknown reward item: " + dtoItemId);
        return {};
    }
    if (isUnlimited && ItemMetas::Get(*itemId).virtualItem) return [](int seconds) { return UnlimitedLivesReward(seconds); };
    if (isUnlimited) return [id = *itemId](int seconds) { return UnlimitedItemsReward(id, seconds); };
    return [id = *itemId](int count) { return ItemReward(id, count); };
}

std::optional<Reward> RewardUtils::SafeReward(const std::string& dtoItemId, int count) {
    RewardFactory factory = RewardFactoryFromDtoItemId(dtoItemId);
    return factory ? std::optional(factory(count)) : std::nullopt;
}

void RewardUtils::SafeAddReward(std::vector<Reward>& rewards, const std::string& itemIdStr, int amount) {
    if (auto reward = SafeReward(itemIdStr, amount)) rewards.push_back(*reward);
}

std::vector<Reward> RewardUtils::SafeParseSimpleRewardsFromDto(const std::vector<RewardDto>& dtos) {
    ParsedRewards parsed = SafeParseRewards(dtos);
    if (!parsed.weighted.empty()) rewardLog.warn("Cannot parse weighted reward as simple reward");
    return parsed.simple;
}

// Reward texts are typed by hand, mostly without quotes around names.
static std::string QuoteNames(const std::string& text) {
    static const std::regex name(R"re("([^"]*)"|\b([A-Za-z_][\w-]*))re");
    return std::regex_replace(text, name, "\"$1$2\"");
}

UnresolvedRewardList RewardUtils::ParseFromString(const std::string& text) {
    ParsedRewards parsed;
    for (const auto& [id, value] : JsonValue::Parse("{" + QuoteNames(text) + "}", "", JsonValue::Dialect::relaxed).Members()) {
        if (value.IsInteger()) {
            SafeAddReward(parsed.simple, id, static_cast<int>(value.Integer()));
        } else if (value.IsObject()) {
            WeightedRewardDto dto;
            ReadJson(value, dto);
            AddWeighted(parsed.weighted, id, dto);
        } else {
            rewardLog.warn("Invalid reward value type");
        }
    }
    return {std::move(parsed.simple), parsed.weighted};
}
