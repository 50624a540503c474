#include "offers/SegmentRows.h"
#include "player/state/Player.h"
#include "ui/App.h"

SegmentOfferPayer SegmentRows::GetPayerType(const UserAnalyticsDto& profile, DateTime now, const Warn& warn) {
    std::optional<DateTime> last;
    try {
        last = profile.GetLastPurchaseDate();
    } catch (const std::exception& error) {
        warn(fmt::format("The date of the last purchase in the player's profile is invalid: {}", error.what()));
    }
    const int64_t days = last ? (now - *last).Days() : 61;
    return days < 31 ? SegmentOfferPayer::payer : days <= 60 ? SegmentOfferPayer::mid : SegmentOfferPayer::zero;
}

std::string SegmentRows::FindFault(const SegmentOfferRow& row) {
    if (row.products.size() < 2 || row.products.size() > 3) return fmt::format("it has {} products", row.products.size());
    for (auto& product : row.products) {
        if (product.rewards.empty()) return "a product has no rewards";
        if (product.iap && !product.iap->delayed) // its payment would bring the bank's goods, not those in the window
            return fmt::format("the house can't sell {} (docs/events.md says what it can)", product.iap->productId);
        for (auto& reward : product.rewards)
            if (reward.type == RewardType::UnlimitedItems || reward.type == RewardType::Life || reward.amount < 1)
                return "the house can't show " + reward.ToString();
    }
    return "";
}

const SegmentOfferRow* SegmentRows::Select(const SegmentOffer& offer, int level, const UserAnalyticsDto& profile, DateTime now,
                                           const Warn& warn) {
    const SegmentOfferPayer payer = GetPayerType(profile, now, warn);
    for (auto& row : offer.rows) {
        if (row.payer != payer || !row.IsInLevelRange(level) || !row.IsInAvgGrossUsdRange(profile.avgGrossUsd) ||
            !row.IsInMaxGrossUsdRange(profile.maxGrossUsd))
            continue;
        const std::string fault = FindFault(row);
        if (fault.empty()) return &row;
        warn(fmt::format("The row {} is left out: {}", row.MakeRowFilterString(), fault));
    }
    warn(fmt::format("Cannot select segmentOfferRow for type: {}, level: {}, avgGrossUsd: {}, maxGrossUsd: {}", EnumName(payer), level,
                     profile.avgGrossUsd, profile.maxGrossUsd));
    return nullptr;
}

const SegmentOfferRow* SegmentRows::For(const App& app, const BundleEventMeta& meta, const std::string& keptSegment, const Warn& warn) {
    if (!meta.segmentOffer) return nullptr;
    for (auto& row : meta.segmentOffer->rows)
        if (!keptSegment.empty() && row.MakeRowFilterString() == keptSegment && FindFault(row).empty()) return &row;
    const UserAnalyticsDto* profile = app.Get<UserAnalyticsManager>().GetCachedPlayerInfo();
    return profile ? Select(*meta.segmentOffer, app.player().CampaignProgress(), *profile, ServerTime::GetUtcNow(), warn) : nullptr;
}
