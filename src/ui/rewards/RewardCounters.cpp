#include "ui/rewards/RewardCounters.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Screen.h"
#include "foundation/time/TimeFormat.h"
#include "player/PlayerProxy.h"
#include "ui/App.h"

static int AmountNow(const App& app, const Reward& kind) {
    const auto lives = app.playerProxy.GetActiveTownLivesContext();
    switch (kind.type) {
    case RewardType::Item: return app.player().items.GetReactive(kind.itemId); // GetAmount would be 999 while the item is unlimited
    case RewardType::Life: return lives.GetCurrentLivesNoInf();
    case RewardType::UnlimitedLives: return lives.IsUnlimitedLives() ? static_cast<int>(lives.GetSecondsOfRemainUnlimited()) : 0;
    case RewardType::UnlimitedItems:
        return static_cast<int>(app.player().items.GetSecondsOfRemainUnlimited(ItemIdTools::Name(kind.itemId)));
    }
    return 0;
}

void RewardCounter::Init(const App& app, const Reward& kind, int won, int later) {
    icon->sprite = ResourcesHelper::LoadSprite(ItemIdTools::Meta(kind.GetItemId()).iconPath);
    isTime = kind.type == RewardType::UnlimitedLives || kind.type == RewardType::UnlimitedItems;
    const int all = AmountNow(app, kind) - later;
    flight->number.Subscribe(this, [this](int value) {
        const int shown = std::max(value, landed);
        text->SetText(isTime ? TimeFormatUtils::SecondsDurationToFormatHourMinSecOrMinSec(shown) : std::to_string(shown));
    });
    flight->number = all - won; // below zero if a part of the won time has already passed
    // Items and lives fly as a single icon, so their number changes as soon as the icon lands.
    if (!isTime && !kind.IsCoins())
        flight->onIconReachedDestination.Add(this, [this, all] {
            landed = all;
            text->SetText(std::to_string(all));
        });
}

// Coins burst into a heap; anything else flies as the single icon that was on its card.
void RewardCounter::Receive(const Reward& reward, const Image& from, float delay) {
    auto height = [](const Transform& object) { return object.GetRectTransform().WorldRect().height; };
    const float size = height(*from.transform) / height(*icon->transform);
    const bool isHeap = reward.IsCoins() && reward.amount > 1;
    flight->itemsFromDelta = [isHeap](int amount) { return isHeap ? std::min(amount, 12) : 1; };
    flight->initialItemScale = isHeap ? Vec3{1, 1} : Vec3{size, size};
    flight->scatterItemScale = isHeap ? Vec3{1.5f, 1.5f} : Vec3{size * 1.1f, size * 1.1f};
    flight->animScatterRadius = isHeap ? height(*from.transform) * 0.7f : 0;
    SceneObject& place = SceneObject::New("From", transform); // an object of its own, because the card is destroyed with its screen
    place.transform->SetPosition(from.transform->Position());
    FlyGroup group(reward.amount, *place.transform, {.delay = delay, .maxRotation = isHeap ? 45.0f : 0.0f, .spreadEvenly = true});
    flight->RunItemsAnim(group);
}

static int AmountIn(const std::vector<Reward>& rewards, const Reward& kind) {
    int amount = 0;
    for (auto& reward : rewards)
        if (reward.type == kind.type && reward.itemId == kind.itemId) amount += reward.amount;
    return amount;
}
size_t RewardCounters::UsualRow(const Reward& reward) {
    if (reward.IsCoins()) return 0;
    return reward.type == RewardType::Life || reward.type == RewardType::UnlimitedLives ? 1 : std::string::npos;
}
void RewardCounters::Collect(const App& app, const std::vector<Reward>& rewards, const std::vector<const Image*>& pictures,
                             const std::vector<Reward>& later) {
    // The first rows are for coins and lives. These rows cover the town's counters, so other rewards use them only if all other
    // rows are full.
    constexpr ptrdiff_t usualRows = 2;
    constexpr float wide = 1.4f; // from this ratio of width to height on, there is room beside the popups
    auto& self = Templates::Create<RewardCounters>();
    if (Screen::Size().x > Screen::Size().y * wide) std::ranges::copy(self.rowsAside, self.rows.begin() + usualRows);
    std::map<std::pair<RewardType, ItemId>, RewardCounter*> counters;
    std::vector<const Reward*> inRow(self.rows.size());
    for (auto& reward : rewards)
        if (const size_t row = UsualRow(reward); row < inRow.size() && !inRow[row]) inRow[row] = &reward;
    float delay = 0;
    for (size_t i = 0; i < std::min(rewards.size(), pictures.size()); ++i, delay += betweenRewards) {
        const Reward& reward = rewards[i];
        auto& counter = counters[{reward.type, reward.itemId}];
        if (!counter) {
            auto row = std::ranges::find(inRow, &reward);
            if (row == inRow.end()) row = std::find(inRow.begin() + usualRows, inRow.end(), nullptr);
            if (row == inRow.end()) row = std::ranges::find(inRow, nullptr);
            if (row == inRow.end()) continue; // no row is free, so this kind of reward isn't shown here
            *row = &reward;
            counter =
                &Templates::Create<RewardCounter>("RewardCounter", Templates::Under(*self.rows[static_cast<size_t>(row - inRow.begin())]));
            counter->Init(app, reward, AmountIn(rewards, reward), AmountIn(later, reward));
        }
        counter->Receive(reward, *pictures[i], delay);
    }
    self.Invoke(delay + longestFlight + rest, [&self] {
        Tweens::Fade(&self.object->GetOrAdd<CanvasGroup>(), 0, fading).OnComplete([&self] { self.object->Destroy(); });
    });
}
