#pragma once
#include "analytics/EventParams.h"
#include "analytics/Reporter.h"
#include "analytics/SdkManager.h"
#include "ui/adm/AdmServices.h"
#include "ui/services/Reports.h"

// One function for each report. It fills in the event's parameters; Reporter sends the event.
class StatsModuleImpl : public StatsModule, public AdmReports {
public:
    void SetApp(App& newApp); // called once; reports before this call are dropped

    // ---- the program
    void UpdatePlayer() override { sdks->OnPlayerLoaded(); }
    void OnAppActivityLaunch() override;
    void OnAppActivity(const std::string& actionType, bool hasFocus, bool pauseStatus) override;
    void OnPrevSession(const std::string& userId, const std::string& anonymousUserId) override;
    void OnInstallReferrerFb(const std::string& referrer) override;
    void OnInstallReferrerVk(const std::string& referrer, const std::string& hash) override;
    void OnInstallReferrerOk(const std::string& refPlace, const std::string& referrer, const std::string& customArgs) override;
    void OnInstallReferrerMm(const std::string& refererType, const std::string& refererId) override;

    // ---- levels
    void OnPreLevelStart(const StartLevel& startLevel) override;
    void OnLevelStart() override;
    void OnLevelWin() override;
    void OnLevelLoss() override;
    void OnInventory() override;
    void OnItemSpend(const std::string& itemType, int amount) override;
    void OnPredefeatConfirmShow() override;
    void OnTutorEvent(int tutorialId, int stepId, const std::string& action) override;
    void OnLevelOfTheDayAttempt(bool success, int attemptNum, int seTier) override;

    // ---- rewards and purchases
    void OnReward(const Items& items, StatRewardType rewardType, std::optional<int> rewardTier) override;
    void OnVirtualCurrencyPurchase(const std::string& productId, const Items& purchase, const Items& payment,
                                   const std::string& uiContext) override;
    void OnInAppPurchase(const InAppPurchaseReport& report) override;
    void OnInAppPurchasePayment(const InAppPurchaseReport& report) override;
    void OnInAppPurchaseItems(const InAppPurchaseReport& report) override;
    void OnInAppPurchaseConfirmed(const SimpleProduct& sp) override;
    void OnBankShow(const std::string& cause) override;
    void OnBankMoreShow(const std::string& cause) override;
    void OnBankPurchaseClick(const std::string& cause, const std::string& purchaseType) override;

    // ---- town, rooms, live events
    void OnRestoreBuilding(const PlayerBuilding& building) override;
    void OnChangeActiveTown(int townId) override;
    void OnDecorRoomActivation(int roomId) override;
    void OnDecorRoomDeactivation(int roomId, RoomDecorState state) override;
    void OnDecorItem(int roomId, const std::string& decorStepName, int variant, int cost, int couponBalanceAfter) override;
    void OnSpecialEvent(const std::string& action, int eventId, const std::string& eventName) override;
    void OnActivateGemFeverRewardEvent(int level, int step, const std::string& liveOpsId, const std::string& productId) override;
    void OnActivateGemRiverRewardEvent(int level, int step, const std::string& liveOpsId, const std::string& productId) override;
    void OnBoatRaceReady(int liveOpsId) override;
    void OnBoatRaceActive(int liveOpsId, const std::string& startContext, int tryCount) override;
    void OnBoatRaceComplete(int liveOpsId, bool win, std::optional<int> winPlace, int tryCount) override;
    void OnHourCompetitionReady(int liveOpsId, HourCompetitionType hcType) override;
    void OnHourCompetitionActivate(const std::string& startContext, int liveOpsId, HourCompetitionType hcType) override;
    void OnHourCompetitionComplete(bool win, int score, int liveOpsId, HourCompetitionType hcType) override;
    void OnWoodenLivesStatus(int woodenLivesCount, std::optional<int64_t> infinityLivesEnd) override;
    void OnWoodenLivesPopupShown() override;
    void OnWheelOfFortuneShow() override;
    void OnWheelOfFortuneSpin() override;
    void OnSegmentOfferPopupShow(int eventId, const std::string& soFilterString) override;
    void TrackClickEvent(const std::string& buttonId, int count, const JsonValue& context) override;
    void OnRateUsShow() override;
    void OnRateUsRate() override;

    // ---- personal offers
    void OnDuvadeOfferGet(const DuvadeOfferDto& offer) override;
    void OnDuvadeOfferShow(const std::string& offerId, int showCount) override;
    void OnDuvadeOfferClose(const std::string& offerId) override;
    void OnDuvadeOfferBuyClick(const std::string& offerId, const std::string& bundleId) override;
    void OnDuvadeOfferResponse(const std::string& offerId, const std::string& offerResponse,
                               const std::optional<std::string>& purchasedBundleId) override;
    void OnDuvadeOfferTest(const std::string& testStatus) override;
    Pending<> TrackGameplayMarker(std::string marker) override;

    // ---- videos
    void OnAdStart(const std::string& placement, const std::string& provider) override;
    void OnAdBreak(const std::string& placement, const std::string& provider) override;
    void OnAdFinish(const std::string& placement, const std::string& provider) override;
    void OnAdError(const std::string& placement, const std::string& provider, const std::string& error,
                   const std::string& errorCode) override;
    void OnAdIntStart(const std::string& placement, const std::string& provider) override;
    void OnAdIntBreak(const std::string& placement, const std::string& provider) override;
    void OnAdIntFinish(const std::string& placement, const std::string& provider) override;
    void OnAdIntError(const std::string& placement, const std::string& provider, const std::string& error,
                      const std::string& errorCode) override;

    // ---- to third-party libraries
    std::string PlayGamesUserId() const override;
    void OnCoinsEarned(int count) override { LogToFirebase({"earn_virtual_currency", "virtual_currency_name", count}); }
    void OnCoinsSpent(int count) override { LogToFirebase({"spend_virtual_currency", "virtual_currency_name", count}); }
    void LogStandardEvent(const std::string& name) override { LogToFirebase({name}); }
    void SendAttributionEvent(const std::string& name, const std::map<std::string, std::string>& values) override;
    void LogInAppPurchase(float amount, const std::string& currency) override;
    bool RequestAdvertisingId(AdvertisingAnswer onAnswer) override;

    // ---- for the developer console
    bool IsAvailable() const override { return app; }
    std::string GetUrl() override { return Reporter::GetUrl(); }
    void SetUrl(const std::optional<std::string>& url) override;
    std::optional<std::string> GetDevUrl() override;
    std::optional<std::string> GetProdUrl() override;
    std::string GetLastResultMsg() override;
    void OnTestEvent() override;

private:
    Task<> ReportLaunch();
    EventParams Params() const { return EventParams(app); }
    void LogToFirebase(FirebaseEvent event) const;
    void TrackEvent(const char* eventType, const EventParams& eventParams = EventParams(nullptr));
    void OnUiAction(const std::string& actionType, const std::string& cause, std::optional<JsonValue> additionalParams = {});
    EventParams InstallReferrer(const std::string& referrer) const;
    EventParams Purchase(const InAppPurchaseReport& report) const;
    EventParams Ad(const std::string& placement, const std::string& provider) const;

    App* app = nullptr;
    std::unique_ptr<Reporter> reporter;
    std::shared_ptr<SdkManager> sdks;
    int lastWoodenLivesCount = 0;
    std::optional<int64_t> lastInfinityLivesEnd;
};
