#include "level/VideoAds.h"
#include "ui/App.h"
#include "ui/services/Developers.h"
#include "ui/widgets/Btn.h"

bool VideoAds::CanWatchForReward(const App& app) { return app.Get<AbTestModule>().IsShowIgAds() && app.Get<Ads>().CanUseRewardedAd(); }

static Task<> WaitForFilm(Ads& ads, Button& watchBtn) {
    for (watchBtn.SetInteractable(false); !ads.IsRewardedVideoPreloaded();) co_await Seconds(0.2f);
    watchBtn.SetInteractable(true);
}
void VideoAds::EnableOnceReady(const App& app, Button& watchBtn) {
    watchBtn.isCostly = true; // an ad costs time
    watchBtn.Start(WaitForFilm(app.Get<Ads>(), watchBtn));
}

void VideoAds::ShowBeforeGoingOn(const App& app, AdInterstitialType type, std::function<void()> goOn) {
    if (!app.Get<AbTestModule>().IsShowIgAds() || !app.Get<Ads>().CanShowAd()) return goOn();
    app.Get<Ads>().ShowInterstitialVideo(type, [goOn = std::move(goOn)](bool) { goOn(); });
}
