#include "player/state/Items.h"
#include "engine/Errors.h"
#include "foundation/CommonUtils.h"
#include "foundation/Log.h"
#include "foundation/time/ServerTime.h"
#include "player/rewards/Rewards.h"
#include "player/state/Constants.h"
#include "player/state/Lists.h"
#include "player/state/ZqConstants.h"

static const Log itemsLog = Log::create("PlayerItems");

static constexpr int materialCount = ZqConstants::lastMaterialId;

static std::vector<ItemMeta> MakeMetas() {
    std::vector<ItemMeta> metas = {
        {ItemId::pick, "Sprites/Icons/trick_pick", "pick.title"},
        {ItemId::hammer, "Sprites/Icons/trick_hammer", "hammer.title"},
        {ItemId::hand, "Sprites/Icons/trick_hand", "hand.title"},
        {ItemId::rocket, "Sprites/Icons/task/bonus_rocket", "rocket.title"},
        {ItemId::bomb, "Sprites/Icons/task/bonus_bomb", "bomb.title"},
        {ItemId::rainbow, "Sprites/Icons/task/bonus_rainbow", "rainbow.title"},
        {ItemId::coin, "Sprites/Icons/hard_coin", "coin.title"},
        {ItemId::decorCoupon, "Sprites/Icons/decorCoupon", "coin.title"},
        {ItemId::live, "Sprites/Icons/heart", "life.title", true},
        {ItemId::unlimitedLives, "Sprites/Icons/heart_infinity", "life.title", true},
    };
    for (int number = 1; number <= materialCount; ++number) {
        metas.push_back({static_cast<ItemId>(static_cast<int>(ItemId::material1) + number - 1),
                         fmt::format("Sprites/Icons/materials/material{}", number), ""});
    }
    return metas;
}

std::span<const ItemMeta> ItemMetas::All() {
    static const std::vector<ItemMeta> metas = MakeMetas();
    return metas;
}

std::span<const ItemMeta> ItemMetas::Shared() { return All().first(All().size() - materialCount); }

std::span<const ItemMeta> ItemMetas::ZqItems() { return All().last(materialCount); }

const ItemMeta& ItemMetas::Get(ItemId itemId) {
    if (ItemId::material1 <= itemId && itemId <= ItemId::material132)
        return ZqItems()[static_cast<int>(itemId) - static_cast<int>(ItemId::material1)];
    for (const ItemMeta& meta : Shared())
        if (meta.itemId == itemId) return meta;
    throw ArgumentError(fmt::format("No ItemMeta for itemId: {}", ItemIdTools::Name(itemId)));
}

const ItemMeta& ItemMetas::Get(std::string_view itemId) { return Get(ItemIdTools::ParseOrFail(itemId)); }

Reward ItemMeta::ToReward(int count) const { return ItemReward(itemId, count); }

ItemId ItemIdTools::ParseOrFail(std::string_view text) {
    if (auto itemId = EnumValue<ItemId>(text)) return *itemId;
    throw InvalidOperationError(fmt::format("Cannot parse itemId: {}", text));
}

bool ItemIdTools::IsValid(std::string_view text) { return EnumValue<ItemId>(text).has_value(); }

Reward ItemIdTools::Reward(ItemId itemId, int count) { return ItemMetas::Get(itemId).ToReward(count); }

const ItemMeta& ItemIdTools::Meta(ItemId itemId) { return ItemMetas::Get(itemId); }

std::string ItemIdTools::Name(ItemId itemId) { return EnumName(itemId); }

static bool IsUnlimited(const PlayerItem& item) { return ServerTime::GetTimeUnixSeconds() < item.unlimitedTimeEndSeconds; }

PlayerItems::PlayerItems(const std::vector<ItemDto>& dtos) {
    for (const ItemDto& dto : dtos) items.push_back({dto.id, dto.count.value_or(0), dto.infiniteTimeEnd.value_or(0)});
}

std::vector<ItemDto> PlayerItems::ToDtoList() const {
    std::vector<ItemDto> dtos;
    for (const PlayerItem& item : items)
        if (item.count != 0 || item.unlimitedTimeEndSeconds != 0)
            dtos.push_back({item.id, CommonUtils::IntOrNull(item.count), CommonUtils::LongOrNull(item.unlimitedTimeEndSeconds)});
    return dtos;
}

int PlayerItems::GetAmount(ItemId itemId) const { return GetItemCount(EnumName(itemId)); }

int PlayerItems::GetItemCount(std::string_view id) const {
    const PlayerItem* item = GetItemState(id);
    if (!item) return 0;
    return IsUnlimited(*item) ? Constants::InfiniteItemsCount : item->count;
}

bool PlayerItems::IsInfinite(std::string_view id) const {
    const PlayerItem* item = GetItemState(id);
    return item && IsUnlimited(*item);
}

int64_t PlayerItems::GetSecondsOfRemainUnlimited(std::string_view id) const {
    const PlayerItem* item = GetItemState(id);
    return item ? item->unlimitedTimeEndSeconds - ServerTime::GetTimeUnixSeconds() : 0;
}

std::vector<std::string> PlayerItems::GetAllItemIds() const {
    std::vector<std::string> ids;
    for (const PlayerItem& item : items) ids.push_back(item.id);
    return ids;
}

const PlayerItem* PlayerItems::GetItemState(std::string_view id) const { return FindBy(items, &PlayerItem::id, id); }

PlayerItem& PlayerItems::GetOrCreateItemState(std::string_view id) {
    PlayerItem* item = FindBy(items, &PlayerItem::id, id);
    return item ? *item : items.emplace_back(std::string(id));
}

const Observable<int>& PlayerItems::GetReactive(ItemId itemId) const {
    std::string id = ItemIdTools::Name(itemId);
    auto found = counters.find(id);
    if (found == counters.end()) {
        const PlayerItem* item = GetItemState(id);
        found = counters.try_emplace(id, item ? item->count : 0).first;
    }
    return found->second;
}

void PlayerItems::AddAmount(ItemId itemId, int delta) {
    const PlayerItem* item = GetItemState(EnumName(itemId));
    int64_t amount = static_cast<int64_t>(item ? item->count : 0) + delta;
    SetAmount(itemId, static_cast<int>(std::clamp<int64_t>(amount, INT32_MIN, INT32_MAX)));
}

void PlayerItems::SetAmount(ItemId itemId, int amount) {
    if (ItemMetas::Get(itemId).virtualItem) throw ArgumentError("Cannot set virtual item in PlayerItems (id)");
    std::string id = ItemIdTools::Name(itemId);
    PlayerItem* item = FindBy(items, &PlayerItem::id, id);
    int old = item ? item->count : 0;
    int64_t delta = static_cast<int64_t>(amount) - old;
    if (item && delta <= 0 && IsUnlimited(*item)) return; // using an unlimited item costs nothing
    if (amount < 0) {
        itemsLog.warn(fmt::format("Item count < 0: {} delta: {} value: {}", id, delta, amount));
        amount = 0;
    }
    if (item && amount == 0) items.erase(items.begin() + (item - items.data()));
    else if (item) item->count = amount;
    else if (amount > 0) items.push_back({id, amount});
    if (auto counter = counters.find(id); counter != counters.end()) counter->second.Set(amount);
    Raise(playerListener, ItemAmountChangedEvent(id, old, amount));
}

void PlayerItems::AddInfinite(std::string_view id, int64_t durationSeconds) {
    PlayerItem& item = GetOrCreateItemState(id);
    int64_t from = IsUnlimited(item) ? item.unlimitedTimeEndSeconds : ServerTime::GetTimeUnixSeconds();
    item.unlimitedTimeEndSeconds = from + durationSeconds;
}
