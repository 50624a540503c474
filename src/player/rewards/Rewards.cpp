#include "player/rewards/Rewards.h"
#include "engine/Errors.h"
#include "foundation/CommonUtils.h"
#include "foundation/time/TimeFormat.h"
#include "player/state/Player.h"

ItemReward::ItemReward(ItemId itemId, int count) : Reward{RewardType::Item, itemId, count} {
    if (itemId == ItemId::live) type = RewardType::Life;
    else if (itemId == ItemId::unlimitedLives) type = RewardType::UnlimitedLives;
}

std::string Reward::GetShortNlsString() const {
    return type == RewardType::UnlimitedLives ? TimeFormatUtils::FormatSecondsToMinutesTxt(amount) : std::to_string(amount);
}

std::string Reward::StatisticsKey() const { return type == RewardType::Life ? "life" : ItemIdTools::Name(itemId); }

std::string Reward::ToString() const {
    bool named = type == RewardType::Item || type == RewardType::UnlimitedItems;
    return fmt::format("{}Reward {}{}{}", EnumName(type), named ? ItemIdTools::Name(itemId) : "", named ? ":" : "", amount);
}

void Reward::Apply(Player& player, RewardReports& reports) const {
    switch (type) {
    case RewardType::Item:
        player.items.AddAmount(itemId, amount);
        if (IsCoins() && amount > 0) reports.OnCoinsEarned(amount);
        else if (IsCoins() && amount < 0) reports.OnCoinsSpent(-std::max(amount, -INT32_MAX));
        break;
    case RewardType::UnlimitedItems: player.items.AddInfinite(ItemIdTools::Name(itemId), amount); break;
    case RewardType::Life: player.lives.ContextNow(player.ActiveTownId(), player.woodenLives.active).AddLives(amount); break;
    case RewardType::UnlimitedLives:
        player.lives.ContextNow(player.ActiveTownId(), player.woodenLives.active).AddUnlimitedLives(amount);
        break;
    }
}

std::string OldReward::ToString() const { return fmt::format("{}, id: {}, count: {}", EnumName(Type), Id, Count); }

Price CommonUtils::GetPrice(std::string_view text) {
    size_t mark = text.find('=');
    if (mark == text.npos) throw ArgumentError(fmt::format("\"{}\" isn't a price such as coin=50", text));
    return {std::string(TextParser::Trim(text.substr(0, mark))), GetInt(text.substr(mark + 1))};
}

static Reward ToReward(const OldReward& old) {
    switch (old.Type) {
    case RewardType::Item: return ItemReward(ItemIdTools::ParseOrFail(old.Id), old.Count);
    case RewardType::Life: return LifeReward(old.Count);
    case RewardType::UnlimitedLives: return UnlimitedLivesReward(old.Count);
    default: throw OutOfRangeError(fmt::format("ApplyReward: unknown type: {}", EnumName(old.Type)));
    }
}

// Adds to the amount that is reported for an item. Like the player's own amounts, the sum is clamped, so that it can't overflow.
static void Count(OrderedMap<std::string, int>& items, const std::string& id, int count) {
    const int64_t sum = static_cast<int64_t>(items[id]) + count;
    items[id] = static_cast<int>(std::clamp<int64_t>(sum, -INT32_MAX, INT32_MAX));
}

void RewardHelper::ApplyRewards(Player& player, RewardReports& reports, const std::vector<Reward>& rewards,
                                std::optional<StatRewardType> source, std::optional<int> tier) {
    OrderedMap<std::string, int> items;
    for (const Reward& reward : rewards) {
        reward.Apply(player, reports);
        Count(items, reward.StatisticsKey(), reward.StatisticsValue());
    }
    if (source) reports.OnReward(items, *source, tier);
}

void RewardHelper::ApplyRewardsOld(Player& player, RewardReports& reports, const std::vector<OldReward>& rewards,
                                   std::optional<StatRewardType> source, std::optional<int> tier) {
    std::vector<Reward> parsed;
    OrderedMap<std::string, int> items;
    for (const OldReward& reward : rewards) {
        parsed.push_back(ToReward(reward));
        Count(items, reward.Id, reward.Count);
    }
    ApplyRewards(player, reports, parsed, std::nullopt);
    if (source) reports.OnReward(items, *source, tier);
}
