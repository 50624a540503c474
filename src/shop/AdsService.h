#pragma once
#include "engine/Owner.h"
#include "ui/adm/AdmServices.h"
#include "ui/services/Ads.h"

struct App;

// An advertising network. `Show…` returns whether a video has started. Then `onResult` is called once, later, and says whether the
// video was watched to its end. If none starts, `onResult(false)` may be called immediately. The network reports its videos to
// analytics itself: docs/shop.md.
struct AdsProvider {
    using OnResult = Ads::OnResult;
    virtual ~AdsProvider() = default;
    virtual std::string Name() const = 0;
    virtual bool IsRewardedVideoPreloaded() const = 0;
    virtual bool IsInterstitialVideoPreloaded() const = 0;
    virtual void Init() {}
    virtual void SetUserId(const std::string&) {}
    virtual void PreLoadRewardedAd() {}
    virtual bool ShowRewardedVideo(AdRewardType type, OnResult onResult) = 0;
    virtual bool ShowInterstitialVideo(AdInterstitialType type, OnResult onResult) = 0;
    virtual std::vector<std::string> AdmGetUnitsStatus() const { return {}; }
    virtual void AdmRemovePreloaded() {}
    virtual void AdmShowMediationDebugger() {}
};

// Asks a question instead of showing a video, for developers.
struct FakeAdsProvider : AdsProvider {
    static inline bool fakeAdsEnabled = false;
    std::string Name() const override { return "FakeAdsProvider"; }
    bool IsRewardedVideoPreloaded() const override { return fakeAdsEnabled; }
    bool IsInterstitialVideoPreloaded() const override { return fakeAdsEnabled; }
    bool ShowRewardedVideo(AdRewardType type, OnResult onResult) override;
    bool ShowInterstitialVideo(AdInterstitialType type, OnResult onResult) override;
};

class AdsService : public Ads, public AdmAds, public Owner {
public:
    static constexpr float preloadRepeatRate = 5; // seconds
    AdsService(App& app, std::unique_ptr<AdsProvider> adsProvider);
    std::string Describe() const override { return "AdsService"; }

    // True only in instant games, for players who have never paid and aren't new.
    bool CanShowAd() const override;
    bool CanUseRewardedAd() const override;
    bool IsRewardedVideoPreloaded() override { return adsProvider->IsRewardedVideoPreloaded(); }
    bool ShowRewardedVideo(AdRewardType type, OnResult onResult) override; // turns the music off during the video
    bool ShowInterstitialVideo(AdInterstitialType type, OnResult onResult) override;

    // ---- for the console
    bool IsAvailable() const override { return true; }
    bool IsInterstitialVideoPreloaded() override { return adsProvider->IsInterstitialVideoPreloaded(); }
    void PreLoadRewardedAd() override { adsProvider->PreLoadRewardedAd(); }
    std::string GetProviderName() override { return adsProvider->Name(); }
    std::vector<std::string> AdmGetUnitsStatus() override { return adsProvider->AdmGetUnitsStatus(); }
    void AdmRemovePreloaded() override { adsProvider->AdmRemovePreloaded(); }
    void AdmShowMediationDebugger() override { adsProvider->AdmShowMediationDebugger(); }
    bool IsFakeAdsEnabled() override { return FakeAdsProvider::fakeAdsEnabled; }
    void SetFakeAdsEnabled(bool enabled) override { FakeAdsProvider::fakeAdsEnabled = enabled; }

private:
    Task<> Begin();
    App& app;
    std::unique_ptr<AdsProvider> adsProvider;
};
