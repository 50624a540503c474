#pragma once
#include <map>
#include <span>
#include "engine/Enums.h"
#include "engine/Observable.h"
#include "foundation/UIEvent.h"
#include "player/PlayerListener.h"
#include "player/state/PlayerDto.h"

// Everything countable that the player owns. Lives have item ids only so that they can be given as rewards like anything else;
// they are counted in PlayerLives.

#define MATERIALS                                                                                                                          \
    material1, material2, material3, material4, material5, material6, material7, material8, material9, material10, material11, material12, \
        material13, material14, material15, material16, material17, material18, material19, material20, material21, material22,            \
        material23, material24, material25, material26, material27, material28, material29, material30, material31, material32,            \
        material33, material34, material35, material36, material37, material38, material39, material40, material41, material42,            \
        material43, material44, material45, material46, material47, material48, material49, material50, material51, material52,            \
        material53, material54, material55, material56, material57, material58, material59, material60, material61, material62,            \
        material63, material64, material65, material66, material67, material68, material69, material70, material71, material72,            \
        material73, material74, material75, material76, material77, material78, material79, material80, material81, material82,            \
        material83, material84, material85, material86, material87, material88, material89, material90, material91, material92,            \
        material93, material94, material95, material96, material97, material98, material99, material100, material101, material102,         \
        material103, material104, material105, material106, material107, material108, material109, material110, material111, material112,  \
        material113, material114, material115, material116, material117, material118, material119, material120, material121, material122,  \
        material123, material124, material125, material126, material127, material128, material129, material130, material131, material132
enum class ItemId { coin, pick, hammer, hand, rocket, bomb, rainbow, decorCoupon, MATERIALS, live, unlimitedLives };
ENUM_NAMES(ItemId, coin, pick, hammer, hand, rocket, bomb, rainbow, decorCoupon, MATERIALS, live, unlimitedLives)
#undef MATERIALS

struct ItemAndCount {
    ItemId itemId{};
    int count = 0;
    friend bool operator==(const ItemAndCount&, const ItemAndCount&) = default;
};

struct Reward;

struct ItemMeta {
    ItemId itemId{};
    std::string iconPath;     // resource path of the icon
    std::string title;        // text key, or empty
    bool virtualItem = false; // whether the item represents lives

    Reward ToReward(int count) const; // for unlimited lives, `count` is in seconds
};

namespace ItemMetas {
std::span<const ItemMeta> Shared();  // tricks, boosters, coins, coupons, lives
std::span<const ItemMeta> ZqItems(); // the materials in number order
std::span<const ItemMeta> All();     // the shared items, then the materials
const ItemMeta& Get(ItemId itemId);
const ItemMeta& Get(std::string_view itemId);
}

namespace ItemIdTools {
ItemId ParseOrFail(std::string_view text);
bool IsValid(std::string_view text);
Reward Reward(ItemId itemId, int count);
const ItemMeta& Meta(ItemId itemId);
std::string Name(ItemId itemId);
}

struct ItemAmountChangedEvent : UIEvent {
    ItemAmountChangedEvent(std::string itemIdStr, int oldAmount, int amount)
        : itemIdStr(std::move(itemIdStr)),
          oldAmount(oldAmount),
          amount(amount) {}
    std::string itemIdStr;
    int oldAmount;
    int amount;
};

struct PlayerItem {
    std::string id; // the name of an ItemId; saves of newer clients may contain unknown names
    int count = 0;
    int64_t unlimitedTimeEndSeconds = 0; // Unix seconds; 0: never unlimited
};

class PlayerItems {
public:
    PlayerItems() = default;
    explicit PlayerItems(const std::vector<ItemDto>& items);
    std::vector<ItemDto> ToDtoList() const;

    int GetAmount(ItemId itemId) const; // 999 while the item is unlimited
    int GetItemCount(std::string_view id) const;
    int GetCoins() const { return GetAmount(ItemId::coin); }
    bool IsInfinite(std::string_view id) const;
    int64_t GetSecondsOfRemainUnlimited(std::string_view id) const; // negative once the period is over
    std::vector<std::string> GetAllItemIds() const;
    const PlayerItem* GetItemState(std::string_view id) const;

    // The stored count, which counters on screen can observe. The reference stays valid as long as this object exists.
    const Observable<int>& GetReactive(ItemId itemId) const;

    void SetAmount(ItemId itemId, int amount);
    void AddAmount(ItemId itemId, int delta);
    void AddInfinite(std::string_view id, int64_t durationSeconds);
    PlayerItem& GetOrCreateItemState(std::string_view id);

    PlayerListener* playerListener = nullptr;

private:
    std::vector<PlayerItem> items; // in the order in which they were read or added
    mutable std::map<std::string, Observable<int>, std::less<>> counters;
};
