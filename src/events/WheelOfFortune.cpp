#include "events/WheelOfFortune.h"
#include "engine/Clock.h"
#include "foundation/Log.h"
#include "ui/services/Ads.h"
#include "ui/services/Reports.h"

static const Log logger = Log::create<WheelOfFortuneCtl>();

// ---- when it can be spun

static TimeSpan SinceSpin(const Player& player, DateTime now) { return now - *player.wheelOfFortune.payerLastSpinTime; }
static bool HasSpunToday(const Player& player, DateTime now) {
    return player.wheelOfFortune.payerLastSpinTime && player.wheelOfFortune.payerLastSpinTime->Date() == now.Date();
}

bool WithoutVideoSpinStrategy::IsAvailableAndNotCapped(DateTime now) const {
    const Player& player = app.player();
    if (!HasSpunToday(player, now)) return true;
    return player.wheelOfFortune.payerSpinCountLastDay < dailyCap && SinceSpin(player, now).TotalSeconds() >= cappedVideoTimeoutSec;
}
std::optional<double> WithoutVideoSpinStrategy::GetCapEndTime(DateTime now) const {
    const Player& player = app.player();
    if (!HasSpunToday(player, now) || player.wheelOfFortune.payerSpinCountLastDay >= dailyCap) return {};
    return Clock::RealTime() + cappedVideoTimeoutSec - SinceSpin(player, now).TotalSeconds();
}

bool UsingVideoSpinStrategy::IsAvailableAndNotCapped(DateTime) const { return app.Get<Ads>().IsRewardedVideoPreloaded(); }
void UsingVideoSpinStrategy::ShowVideo(std::function<void()> onWatched) {
    // Ad networks distinguish only two places where the game offers videos. The wheel isn't one of them, so it uses that of the
    // win screen.
    app.Get<Ads>().ShowRewardedVideo(AdRewardType::winScreenDoubleCoins, [onWatched = std::move(onWatched)](bool isWatched) {
        if (isWatched) onWatched();
    });
}

// ---- the prizes

const std::vector<OneWeightedReward> WheelOfFortunePayerConstants::wheelRewards = {
    {UnlimitedLivesReward(300), 1}, {ItemReward::Coins(10), 1}, {UnlimitedLivesReward(600), 1}, {ItemReward::Coins(15), 1},
    {UnlimitedLivesReward(900), 1}, {ItemReward::Coins(20), 1}, {UnlimitedLivesReward(300), 1}, {ItemReward::Coins(25), 1}};
const UnresolvedRewardList WheelOfFortunePayerConstants::boxRewards{
    {UnlimitedLivesReward(1800), ItemReward::Coins(50)},
    {{[](int count) { return ItemReward(ItemId::bomb, count); }, 1, 1, 1, 1},
     {[](int count) { return ItemReward(ItemId::rocket, count); }, 1, 1, 1, 1}}};

// ---- who has a wheel

void WheelOfFortuneCtl::OnReadyAndEnabled(const Referable* owner, std::function<void()> callback) {
    if (spinStrategy) return callback();
    initAndEnabledCallbacks.Add(owner, std::move(callback));
    // Each call requests the profile, because a failed request isn't repeated automatically.
    app.Get<UserAnalyticsManager>().GetDataOnReady(this, [this](const UserAnalyticsDto& profile) {
        if (spinStrategy || !profile.lastPurchaseDate) return;
        spinStrategy = std::make_shared<WithoutVideoSpinStrategy>(app);
        wheelRewards = WheelOfFortunePayerConstants::wheelRewards;
        boxRewards = WheelOfFortunePayerConstants::boxRewards;
        initAndEnabledCallbacks.InvokeAll("WheelOfFortuneCtl");
        initAndEnabledCallbacks.Clear();
        logger.info("Initialized wheel of fortune");
    });
}

void WheelOfFortuneEventBtn::Init(App& newApp, const WheelOfFortuneCtl& ctl) {
    BaseInit(newApp);
    UpdateVisible(ctl);
    InvokeRepeating(WheelOfFortuneCtl::townBtnUpdatePeriodSec, WheelOfFortuneCtl::townBtnUpdatePeriodSec,
                    [this, &ctl] { UpdateVisible(ctl); });
}
void WheelOfFortuneEventBtn::UpdateVisible(const WheelOfFortuneCtl& ctl) {
    object->SetActive(ctl.spinStrategy->IsAvailableAndNotCapped(ServerTime::GetUtcNow()));
}
