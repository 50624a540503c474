#pragma once
#include <functional>

// Video ads that a screen can offer in return for a reward, or show before the game continues.

enum class AdRewardType { winScreenDoubleCoins, moreTurns };
enum class AdInterstitialType { loseMatch3, winMatch3 };

struct Ads { // by default there are no ads
    using OnResult = std::function<void(bool isWatched)>;
    virtual ~Ads() = default;
    virtual bool CanShowAd() const { return false; } // whether this player may see ads
    virtual bool CanUseRewardedAd() const { return false; }
    virtual bool IsRewardedVideoPreloaded() { return false; }
    // Both functions return false if no ad starts. `onResult` is always called, exactly once.
    virtual bool ShowRewardedVideo(AdRewardType, OnResult onResult) { return onResult(false), false; }
    virtual bool ShowInterstitialVideo(AdInterstitialType, OnResult onResult) { return onResult(false), false; }
};
