#include "devconsole/AdsAdm.h"
#include "engine/Device.h"
#include "engine/overlay/Gui.h"
#include "player/state/Player.h"
#include "ui/App.h"
#include "ui/services/Ads.h"
#include "ui/tasks/UITaskManager.h"

static const char* Text(bool value) { return value ? "True" : "False"; }

void AdsAdm::AdmGui(App& app, const HideAdm& hideAdm, UITaskManager& taskManager) {
    Ads& videos = app.Get<Ads>();
    AdmAds& ads = app.Get<AdmAds>();
    Gui::Label("[AdsService]", {.width = 300});
    Gui::Label("deviceUniqueIdentifier: " + Device::UniqueId());
    for (auto& [name, value] :
         {std::pair("IsAdsSupported", ads.IsAvailable()), std::pair("IsRewardedVideoPreloaded", videos.IsRewardedVideoPreloaded()),
          std::pair("IsInterstitialVideoPreloaded", ads.IsInterstitialVideoPreloaded()),
          std::pair("IsPayer", app.player().tracking.IsPayer())})
        Gui::Label(fmt::format("{}: {}", name, Text(value)), {.width = 300});
    if (Gui::Button("AdmRemovePreloaded", {.width = 150})) ads.AdmRemovePreloaded();
    if (Gui::Button("PreLoadRewardedAd", {.width = 150})) ads.PreLoadRewardedAd();
    auto tell = [&app, &taskManager](bool isRewarded) {
        taskManager.EnqueueNullable(
            app.Get<AdmShell>().CreatePopup(app, ShellPopup::textMessage, fmt::format("Rewarded video result: {}", Text(isRewarded))));
    };
    if (Gui::Button("ShowRewardedVideo", {.width = 150}) && videos.ShowRewardedVideo(AdRewardType::winScreenDoubleCoins, tell)) hideAdm();
    Gui::Space(10);
    Gui::Label(fmt::format("[AdsProvider - {}]", ads.GetProviderName()), {.width = 300});
    Gui::Label("[Placements Status (unitId - isReady)]", {.width = 300});
    for (auto& line : ads.AdmGetUnitsStatus()) Gui::Label(line, {.width = 600});
    if (Gui::Button("Mediation Debugger", {.width = 150})) ads.AdmShowMediationDebugger();
    Gui::Label("[FakeAds]", {.width = 300});
    Gui::Label(fmt::format("fakeAdsEnabled : {}", Text(ads.IsFakeAdsEnabled())), {.width = 300});
    if (Gui::Button("Toggle fakeAdsEnabled", {.width = 150})) ads.SetFakeAdsEnabled(!ads.IsFakeAdsEnabled());
}
