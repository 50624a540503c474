#include "offers/OfferClicks.h"
#include "commands/sync/AccountFiles.h"
#include "engine/files/Files.h"
#include "engine/json/JsonRecord.h"
#include "foundation/FileUtils.h"
#include "foundation/Log.h"
#include "player/rewards/RewardLists.h"

static const Log logger = Log::create<OfferClicks>();
static constexpr size_t mostClicks = 200, mostSegments = 20; // more than any player can have open

// ---- the file

struct SavedClick {
    std::string productId;
    OfferPlace place;
    std::vector<SimpleRewardDto> goods;
    std::string segment, transaction;
    FIELDS(productId, place, goods, segment, transaction)
};
struct SavedSegment {
    int eventId = 0;
    std::string segment;
    FIELDS(eventId, segment)
};
struct SavedClicks {
    std::vector<JsonValue> clicks, segments; // read one by one, so that a broken one doesn't affect the others
    FIELDS(clicks, segments)
};

static std::string RewardId(const Reward& reward) {
    if (reward.type == RewardType::Life) return "life";
    return (reward.type == RewardType::UnlimitedItems ? "unlim-" : "") + EnumName(reward.itemId);
}

JSON_RECORD(SavedClick)
JSON_RECORD(SavedSegment)
JSON_RECORD(SavedClicks)

template<class T> static void ForEach(const std::vector<JsonValue>& entries, const std::string& path, const std::function<void(T)>& take) {
    for (auto& entry : entries) {
        try {
            T one;
            ReadJson(entry, one);
            take(std::move(one));
        } catch (const std::exception& error) {
            logger.warn(fmt::format("{}: an entry is left out: {}", path, error.what()));
        }
    }
}

OfferClicks::OfferClicks(std::string dataFolder) : path(dataFolder + "/" + AccountFiles::offerClicks) { Load(); }

void OfferClicks::Load() {
    clicks.clear();
    segments.clear();
    SavedClicks saved;
    try {
        if (const auto text = Files::Read(path)) ReadJson(JsonValue::Parse(*text, path), saved);
    } catch (const std::exception& error) {
        logger.warn(
            fmt::format("The recorded clicks on offers can't be read and are ignored: {}. {}", error.what(), FileUtils::SetAside(path)));
    }
    ForEach<SavedClick>(saved.clicks, path, [this](SavedClick click) {
        std::vector<Reward> goods;
        for (auto& one : click.goods) {
            if (one.count < 1) throw ArgumentError(fmt::format("the count of {} is {}", one.itemId, one.count));
            RewardUtils::SafeAddReward(goods, one.itemId, one.count);
        }
        if (goods.empty() && click.place.kind != OfferKind::piggy) throw ArgumentError(click.productId + " has no goods");
        clicks.push_back({click.productId, click.place, goods, click.segment, click.transaction});
    });
    ForEach<SavedSegment>(saved.segments, path, [this](SavedSegment one) { segments.emplace_back(one.eventId, one.segment); });
}

void OfferClicks::Save() const {
    SavedClicks saved;
    for (auto& click : clicks) {
        SavedClick one{click.productId, click.place, {}, click.segment, click.transaction};
        for (auto& reward : click.goods) one.goods.push_back({RewardId(reward), reward.amount});
        saved.clicks.push_back(WriteJsonTree(one, JsonProfile::plain));
    }
    for (auto& [eventId, segment] : segments) saved.segments.push_back(WriteJsonTree(SavedSegment{eventId, segment}, JsonProfile::plain));
    try {
        FileUtils::WriteAllText(path, WriteJsonText(saved, JsonProfile::plain));
    } catch (const std::exception& error) {
        // Not fatal: the goods of a purchase without a recorded click are looked up in the current offers.
        logger.warn(fmt::format("The recorded clicks on offers can't be saved: {}", error.what()));
    }
}

// ---- clicks

void OfferClicks::Note(OfferClick click) {
    clicks.push_back(std::move(click));
    if (clicks.size() > mostClicks) clicks.erase(clicks.begin());
    Save();
}

static auto FindNewest(auto& clicks, auto&& isIt) {
    const auto found = std::ranges::find_if(clicks.rbegin(), clicks.rend(), isIt);
    return found == clicks.rend() ? nullptr : &*found;
}

void OfferClicks::ForgetUnpaid(const std::string& productId) {
    const OfferClick* unpaid = FindNewest(clicks, [&](auto& click) { return click.productId == productId && click.transaction.empty(); });
    if (!unpaid) return;
    clicks.erase(clicks.begin() + (unpaid - clicks.data()));
    Save();
}

// Identifies a payment by the store's receipt, which never changes. Without a receipt, returns "#" and our own id, which is new
// with each delivery.
static std::string TransactionOf(const InAppDelayedDto& paid) {
    const std::string receipt = paid.receiptId.value_or("");
    return receipt.empty() ? "#" + paid.orderId.value_or(std::to_string(paid.purchaseId)) : receipt;
}

const OfferClick* OfferClicks::Of(const InAppDelayedDto& paid) const {
    for (const std::string& transaction : {TransactionOf(paid), std::string()})
        if (auto* click =
                FindNewest(clicks, [&](auto& click) { return click.productId == paid.productId && click.transaction == transaction; }))
            return click;
    return FindNewest(clicks, [&](auto& click) { return click.productId == paid.productId; });
}
const OfferClick* OfferClicks::AssignClick(const InAppDelayedDto& paid) {
    const OfferClick* click = Of(paid);
    const std::string transaction = TransactionOf(paid);
    if (!click || click->transaction == transaction) return click;
    if (click->transaction.empty()) {
        clicks[static_cast<size_t>(click - clicks.data())].transaction = transaction;
        Save();
    } else { // the click belongs to another payment, so this payment gets a copy
        Remember(paid, *click);
    }
    return Of(paid);
}
void OfferClicks::Remember(const InAppDelayedDto& paid, OfferClick found) {
    found.productId = paid.productId;
    found.transaction = TransactionOf(paid);
    if (std::ranges::none_of(clicks,
                             [&](auto& click) { return click.productId == found.productId && click.transaction == found.transaction; }))
        Note(std::move(found));
}

// Removes the clicks whose goods the player has received, and calls onDone for each of them. If the player's state lists a
// receipt neither as delayed nor as credited, an older state was restored. The click is kept then, because the store will deliver
// the purchase again.
void OfferClicks::RemoveHandedOver(const PlayerInAppProducts& purchases, const std::function<void(const OfferPlace&)>& onDone) {
    auto isDone = [&](const OfferClick& click) {
        const std::string& paid = click.transaction;
        if (click.place.kind == OfferKind::piggy || paid.empty() || std::ranges::count(purchases.delayed, paid, TransactionOf) > 0)
            return false;
        return paid.starts_with('#') || std::ranges::count(purchases.credited, paid) > 0;
    };
    for (auto& click : clicks)
        if (isDone(click)) onDone(click.place);
    if (std::erase_if(clicks, isDone) > 0) Save();
}

// ---- rows of offer houses

std::string OfferClicks::SegmentOf(int eventId) const {
    const auto found = std::ranges::find(segments, eventId, &std::pair<int, std::string>::first);
    return found == segments.end() ? "" : found->second;
}
void OfferClicks::KeepSegment(int eventId, const std::string& segment) {
    if (!SegmentOf(eventId).empty()) return;
    segments.emplace_back(eventId, segment);
    if (segments.size() > mostSegments) segments.erase(segments.begin());
    Save();
}
