#include "player/gamedata/DuvadeOffer.h"
#include <charconv>
#include "engine/json/JsonRecord.h"
#include "player/state/Lists.h"

JSON_RECORD(DuvadeOfferDto)

const DuvadeOfferBundleDto* DuvadeOfferDto::FindBundle(const std::string& bundleId) const {
    return FindBy(bundles, &DuvadeOfferBundleDto::bundleId, bundleId);
}

// `key` is the item's name or its number.
static std::optional<ItemId> FindItem(const std::string& key) {
    int number = 0;
    auto [end, error] = std::from_chars(key.data(), key.data() + key.size(), number);
    if (error == std::errc() && end == key.data() + key.size())
        return FindEnumName(static_cast<ItemId>(number)).empty() ? std::nullopt : std::optional(static_cast<ItemId>(number));
    return EnumValue<ItemId>(key);
}

std::vector<Reward> DuvadeTools::PrepareBundleItems(const OrderedMap<std::string, JsonValue>& items) {
    OrderedMap<ItemId, int> counts;
    for (const auto& [key, value] : items) {
        const std::optional<ItemId> item = FindItem(key);
        if (!item) throw ArgumentError("Unknown itemId: " + key);
        if (!value.IsInteger() || value.Integer() > INT32_MAX)
            throw ArgumentError(fmt::format("Invalid item value: {} for itemId: {}", value.ToText(), EnumName(*item)));
        if (value.Integer() < 1) throw ArgumentError(fmt::format("Invalid value: {} for itemId: {}", value.Integer(), EnumName(*item)));
        counts.Set(*item, static_cast<int>(value.Integer()));
    }
    std::vector<Reward> rewards;
    for (const auto& [item, count] : counts) rewards.push_back(ItemMetas::Get(item).ToReward(count));
    return rewards;
}

std::string DuvadeTools::FindFault(const DuvadeOfferDto& offer, const std::function<bool(const std::string&)>& isSold) {
    if (offer.offerId.empty()) return "offerId is null";
    if (offer.bundles.empty()) return "no bundles";
    for (const DuvadeOfferBundleDto& bundle : offer.bundles)
        if (!isSold(bundle.productId)) return "invalid productId " + bundle.productId;
    for (const DuvadeOfferBundleDto& bundle : offer.bundles) {
        try {
            if (PrepareBundleItems(bundle.items).empty()) return fmt::format("bundle {} is empty", bundle.bundleId);
        } catch (const Error& error) {
            return error.what();
        }
    }
    return "";
}
