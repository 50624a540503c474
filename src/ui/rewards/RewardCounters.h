#pragma once
#include "ui/effects/FlyGroup.h"
#include "ui/rewards/RewardItems.h"

// Shows the icon of one kind of reward, and how much of it the player has now, or for how long it is still unlimited.
class RewardCounter : public Component {
public:
    Ref<Image> icon;
    Ref<Label> text;
    Ref<FlyGroupAnimatorImpl> flight;
    FIELDS(icon, text, flight)
    // Shows the player's amount without `won`, which the flying icons add, and without `later`, which is shown elsewhere.
    void Init(const App& app, const Reward& kind, int won, int later);
    void Receive(const Reward& reward, const Image& from, float delay);

private:
    bool isTime = false;
    int landed = 0; // the new amount, once the icon of an item or life has landed; 0 before
};

// When the player takes rewards, they fly out of their cards to counters at the edges of the screen. The counters belong to no screen, so
// that the next screen can open meanwhile. The counters of coins and lives are in the same places as in the town.
class RewardCounters : public Component {
public:
    static constexpr UseTemplate useTemplate{"RewardCounters"};
    std::vector<Ref<RectTransform>> rows;      // for coins, for lives, and then for other rewards
    std::vector<Ref<RectTransform>> rowsAside; // in a wide window, these replace the rows for other rewards
    FIELDS(("row", rows), ("rowAside", rowsAside))

    // Opens the counters and lets each reward fly to its counter, out of the picture with the same index. The player must
    // already have `rewards` and `later`. The counters don't include `later` yet, because another screen shows it.
    static void Collect(const App& app, const std::vector<Reward>& rewards, const std::vector<const Image*>& pictures,
                        const std::vector<Reward>& later = {});
    static constexpr float betweenRewards = 0.08f, longestFlight = 1.5f, rest = 0.5f, fading = 0.25f; // seconds

private:
    static size_t UsualRow(const Reward& reward);
};
