#pragma once
#include "commands/core/CommandContext.h"
#include "engine/Task.h"

struct DuvadeOfferDto;
struct StartLevel;

// Events that are reported to analytics, in addition to those that commands report. A failing report never throws to its caller.
// docs/reports.md explains how to add one.
struct StatsModule : Reports {
    // ---- the program
    virtual void OnAppActivityLaunch() {}
    virtual void OnAppActivity(const std::string& /*"focus" or "pause"*/, bool /*hasFocus*/, bool /*isPaused*/) {}
    virtual void UpdatePlayer() {} // called when a player was loaded
    virtual void OnPrevSession(const std::string& /*userId*/, const std::string& /*anonymousUserId*/) {}
    virtual void OnInstallReferrerFb(const std::string& /*referrer*/) {}
    virtual void OnInstallReferrerVk(const std::string& /*referrer*/, const std::string& /*hash*/) {}
    virtual void OnInstallReferrerOk(const std::string& /*refPlace*/, const std::string& /*referrer*/, const std::string& /*customArgs*/) {}
    virtual void OnInstallReferrerMm(const std::string& /*type*/, const std::string& /*id*/) {}

    // ---- levels
    virtual void OnPreLevelStart(const StartLevel&) {}
    virtual void OnLevelStart() {}
    virtual void OnLevelWin() {}
    virtual void OnLevelLoss() {}
    virtual void OnInventory() {}
    virtual void OnItemSpend(const std::string& /*itemType*/, int /*amount*/) {}
    virtual void OnPredefeatConfirmShow() {}
    virtual void OnTutorEvent(int /*tutorialId*/, int /*stepId*/, const std::string& /*"show" or "hide"*/) {}

    // ---- shop
    virtual void OnBankShow(const std::string& /*cause*/) {}
    virtual void OnBankMoreShow(const std::string& /*cause*/) {}
    virtual void OnBankPurchaseClick(const std::string& /*cause*/, const std::string& /*productId*/) {}
    // Reports a purchase to the player's social network.
    virtual void LogInAppPurchase(float /*amount*/, const std::string& /*currency*/) {}

    // ---- town, rooms, live events
    virtual void OnDecorItem(int /*roomId*/, const std::string& /*step*/, int /*variant*/, int /*cost*/, int /*coupons left*/) {}
    virtual void OnHourCompetitionActivate(const std::string& /*startContext*/, int /*eventId*/, HourCompetitionType) {}
    virtual void OnActivateGemFeverRewardEvent(int /*level*/, int /*step*/, const std::string& /*liveOpsId*/,
                                               const std::string& /*productId*/) {}
    virtual void OnActivateGemRiverRewardEvent(int /*level*/, int /*step*/, const std::string& /*liveOpsId*/,
                                               const std::string& /*productId*/) {}
    virtual void OnWoodenLivesPopupShown() {}
    virtual void OnWheelOfFortuneShow() {}
    virtual void OnWheelOfFortuneSpin() {}
    virtual void OnSegmentOfferPopupShow(int /*eventId*/, const std::string& /*soFilterString*/) {}
    virtual void TrackClickEvent(const std::string& /*buttonId*/, int /*count*/, const JsonValue& /*context*/ = {}) {}
    virtual void OnRateUsShow() {}
    virtual void OnRateUsRate() {}

    // ---- personal offers
    virtual void OnDuvadeOfferGet(const DuvadeOfferDto&) {}
    virtual void OnDuvadeOfferShow(const std::string& /*offerId*/, int /*showCount*/) {}
    virtual void OnDuvadeOfferClose(const std::string& /*offerId*/) {}
    virtual void OnDuvadeOfferBuyClick(const std::string& /*offerId*/, const std::string& /*bundleId*/) {}
    virtual void OnDuvadeOfferResponse(const std::string& /*offerId*/, const std::string& /*offerResponse*/,
                                       const std::optional<std::string>& /*purchasedBundleId*/ = {}) {}
    virtual void OnDuvadeOfferTest(const std::string& /*testStatus*/) {}
    // The report is already on its way when the call returns, whether or not the caller awaits it. The result always completes, never
    // with an error.
    virtual Pending<> TrackGameplayMarker(std::string /*marker*/) { return Pending<>::Done(); }

    // ---- videos
    virtual void OnAdStart(const std::string& /*placement*/, const std::string& /*provider*/) {}
    virtual void OnAdBreak(const std::string& /*placement*/, const std::string& /*provider*/) {}
    virtual void OnAdFinish(const std::string& /*placement*/, const std::string& /*provider*/) {}
    virtual void OnAdError(const std::string& /*placement*/, const std::string& /*provider*/, const std::string& /*error*/,
                           const std::string& /*errorCode*/) {}
    // The four reports below are about videos between levels, which give no reward.
    virtual void OnAdIntStart(const std::string& /*placement*/, const std::string& /*provider*/) {}
    virtual void OnAdIntBreak(const std::string& /*placement*/, const std::string& /*provider*/) {}
    virtual void OnAdIntFinish(const std::string& /*placement*/, const std::string& /*provider*/) {}
    virtual void OnAdIntError(const std::string& /*placement*/, const std::string& /*provider*/, const std::string& /*error*/,
                              const std::string& /*errorCode*/) {}
};

// How much real money this player has spent so far, according to the profile server.
struct UserAnalyticsDto {
    double avgGrossUsd = 0, maxGrossUsd = 0;
    std::optional<std::string> lastPurchaseDate; // empty if the player has never bought anything
    FIELDS(avgGrossUsd, maxGrossUsd, lastPurchaseDate)
    std::optional<DateTime> GetLastPurchaseDate() const { // UTC; throws if the text isn't a date
        return lastPurchaseDate ? std::optional(DateTime::Parse(*lastPurchaseDate)) : std::nullopt;
    }
};
struct UserAnalyticsManager {
    virtual ~UserAnalyticsManager() = default;
    virtual Task<std::optional<UserAnalyticsDto>> GetPlayerInfo() { co_return std::nullopt; } // empty without a usable reply
    virtual const UserAnalyticsDto* GetCachedPlayerInfo() const { return nullptr; }
    // Calls back once, as soon as the data is there, but not if the owner no longer exists by then.
    virtual void GetDataOnReady(const Referable* /*owner*/, std::function<void(const UserAnalyticsDto&)> /*callback*/) {}
};
