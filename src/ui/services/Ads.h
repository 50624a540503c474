#pragma once
#include <functional>

// Films that a screen may offer: for a reward, or before the player goes on.

enum class AdRewardType { winScreenDoubleCoins, moreTurns };
enum class AdInterstitialType { loseMatch3, winMatch3 };

struct Ads {                                            // silent: there are none
    using OnResult = std::function<void(bool isWatched)>;
    virtual ~Ads() = default;
    virtual bool CanShowAd() const { return false; }    // may this player see any?
    virtual bool CanUseRewardedAd() const { return false; }
    virtual bool IsRewardedVideoPreloaded() { return false; }
    // False: none starts. Either way the result comes, and only once.
    virtual bool ShowRewardedVideo(AdRewardType, OnResult onResult) { return onResult(false), false; }
    virtual bool ShowInterstitialVideo(AdInterstitialType, OnResult onResult) { return onResult(false), false; }
};
