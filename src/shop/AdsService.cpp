#include "shop/AdsService.h"
#include "engine/EngineLog.h"
#include "player/state/Constants.h"
#include "player/state/Player.h"
#include "ui/Consent.h"
#include "ui/screens/TextMessagePopup.h"
#include "ui/sound/Sounds.h"

// ---- the question instead of a video

static bool Ask(const char* text, int buttons, AdsProvider::OnResult onResult) {
    if (!FakeAdsProvider::fakeAdsEnabled) {
        if (onResult) onResult(false);
        return false;
    }
    auto answer = [onResult = std::move(onResult)](TextMessagePopup::ButtonType pressed) {
        if (onResult) onResult(pressed != TextMessagePopup::No);
    };
    Templates::Create<TextMessagePopup>().Init(text, buttons, std::move(answer)).StartTask();
    return true;
}
bool FakeAdsProvider::ShowRewardedVideo(AdRewardType, OnResult onResult) {
    return Ask("[EDITOR ONLY]\nFake rewarded video. \n Reward?", TextMessagePopup::Yes | TextMessagePopup::No, std::move(onResult));
}
bool FakeAdsProvider::ShowInterstitialVideo(AdInterstitialType, OnResult onResult) {
    return Ask("[EDITOR ONLY]\nFake interstitial video.", TextMessagePopup::Continue, std::move(onResult));
}

// ---- the service

AdsService::AdsService(App& app, std::unique_ptr<AdsProvider> provider) : app(app), adsProvider(std::move(provider)) { Start(Begin()); }
// Starts the advertising network only after the player has given consent.
Task<> AdsService::Begin() {
    co_await Until([this] { return HasConsent(app); });
    adsProvider->Init();
    adsProvider->SetUserId(app.player().userId);
    InvokeRepeating(0, preloadRepeatRate, [this] {
        try {
            PreLoadRewardedAd();
        } catch (...) {
            EngineLog::Error("PreLoadRewardedAd error", std::current_exception());
        }
    });
}

bool AdsService::CanShowAd() const {
    const Player& player = app.player();
    return app.platform.isIg && player.tracking.firstPurchaseProgress == 0 && player.CampaignProgress() > Constants::minProgressForAds &&
           player.timeInGame > Constants::minSecondsInGameForAds;
}
bool AdsService::CanUseRewardedAd() const { return CanShowAd() && app.player().CampaignProgress() > Constants::minProgressForRewardAds; }

// Shows a video with the music off until the result has arrived. Some networks don't call `onResult` if no video starts, others call it
// twice; the caller gets exactly one call in either case.
template<class Show> static bool InSilence(Show&& show, Ads::OnResult onResult) {
    const bool hadMusic = Sounds::IsMusicEnabled();
    const auto isOver = std::make_shared<bool>();
    const AdsProvider::OnResult end = [hadMusic, isOver, onResult = std::move(onResult)](bool result) {
        if (std::exchange(*isOver, true)) return;
        Sounds::EnableMusic(hadMusic);
        try {
            if (onResult) onResult(result);
        } catch (...) {
            EngineLog::Error("Result callback error", std::current_exception());
        }
    };
    const bool started = show(end);
    if (!started) end(false);
    else if (!*isOver) Sounds::EnableMusic(false);
    return started;
}
bool AdsService::ShowRewardedVideo(AdRewardType type, OnResult onResult) {
    return InSilence([&](AdsProvider::OnResult wrapped) { return adsProvider->ShowRewardedVideo(type, std::move(wrapped)); },
                     std::move(onResult));
}
bool AdsService::ShowInterstitialVideo(AdInterstitialType type, OnResult onResult) {
    return InSilence([&](AdsProvider::OnResult wrapped) { return adsProvider->ShowInterstitialVideo(type, std::move(wrapped)); },
                     std::move(onResult));
}
