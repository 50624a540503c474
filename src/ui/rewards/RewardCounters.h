#pragma once
#include "ui/effects/FlyGroup.h"
#include "ui/rewards/RewardItems.h"

// One kind of thing and how many of it there are now, or for how long.
class RewardCounter : public Component {
public:
    Ref<Image> icon;
    Ref<Label> text;
    Ref<FlyGroupAnimatorImpl> flight;
    FIELDS(icon, text, flight)
    void Init(const App& app, const Reward& kind, int won, int later);          // begins at what there was before both
    void Receive(const Reward& reward, const Image& from, float delay);

private:
    bool isTime = false;
    int landed = 0;                                     // the number since then
};

// What was taken flies out of its cards to the edges of the screen, where it is counted in. This belongs to no screen: whatever comes
// next opens meanwhile. Coins and lives have their usual places there.
class RewardCounters : public Component {
public:
    static constexpr UseTemplate useTemplate{"RewardCounters"};
    std::vector<Ref<RectTransform>> rows;               // the first is for coins, the second for lives
    std::vector<Ref<RectTransform>> rowsAside;          // for the rest, in a wide window
    FIELDS(("row", rows), ("rowAside", rowsAside))

    // The rewards are the player's already; each comes out of the picture with its number. So are those of `later`, but they aren't
    // counted yet: another screen shows them.
    static void Collect(const App& app, const std::vector<Reward>& rewards, const std::vector<const Image*>& pictures,
                        const std::vector<Reward>& later = {});
    static constexpr float betweenRewards = 0.08f, longestFlight = 1.5f, rest = 0.5f, fading = 0.25f;       // seconds

private:
    static size_t UsualRow(const Reward& reward);
};
