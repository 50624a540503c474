#pragma once
#include "commands/core/CommandContext.h"
#include "engine/Task.h"

struct StartLevel;

// What analytics hears, beside what commands report. Reporting never fails towards its caller.
struct StatsModule : Reports {
    virtual void OnAppActivityLaunch() {}
    virtual void OnAppActivity(const std::string& /*"focus" or "pause"*/, bool /*hasFocus*/, bool /*isPaused*/) {}
    virtual void UpdatePlayer() {}                      // another one was loaded
    virtual void OnInstallReferrerFb(const std::string& /*referrer*/) {}
    virtual void OnInstallReferrerVk(const std::string& /*referrer*/, const std::string& /*hash*/) {}
    virtual void OnInstallReferrerOk(const std::string& /*refPlace*/, const std::string& /*referrer*/, const std::string& /*customArgs*/) {}
    virtual void OnInstallReferrerMm(const std::string& /*type*/, const std::string& /*id*/) {}
    virtual void OnPreLevelStart(const StartLevel&) {}
    virtual void OnLevelStart() {}
    virtual void OnLevelWin() {}
    virtual void OnLevelLoss() {}
    virtual void OnInventory() {}
    virtual void OnBankShow(const std::string& /*cause*/) {}
    virtual void OnBankMoreShow(const std::string& /*cause*/) {}
    virtual void OnBankPurchaseClick(const std::string& /*cause*/, const std::string& /*productId*/) {}
    virtual void LogInAppPurchase(float /*amount*/, const std::string& /*currency*/) {}                    // to the social network
    virtual void SendAttributionPurchase(const std::string& /*event*/, const std::map<std::string, std::string>& /*values*/) {}
    virtual void OnItemSpend(const std::string& /*itemType*/, int /*amount*/) {}
    virtual void OnPredefeatConfirmShow() {}
    virtual void OnTutorEvent(int /*tutorialId*/, int /*stepId*/, const std::string& /*"show" or "hide"*/) {}
    virtual void OnHourCompetitionActivate(const std::string& /*startContext*/, int /*eventId*/, HourCompetitionType) {}
    virtual void OnRateUsShow() {}
    virtual void OnRateUsRate() {}
    virtual Pending<> TrackGameplayMarker(std::string /*marker*/) { return Pending<>::Done(); }            // on its way when the call returns, waited for or not
};

// What this player has spent with real money so far, as the profiles' server knows it.
struct UserAnalyticsDto {
    double avgGrossUsd = 0, maxGrossUsd = 0;
    std::optional<std::string> lastPurchaseDate;        // ISO 8601; none: never
    FIELDS(avgGrossUsd, maxGrossUsd, lastPurchaseDate)
    std::optional<DateTime> GetLastPurchaseDate() const;            // UTC
};
struct UserAnalyticsManager {
    virtual ~UserAnalyticsManager() = default;
    virtual Task<std::optional<UserAnalyticsDto>> GetPlayerInfo() { co_return std::nullopt; }              // none: no answer
    virtual const UserAnalyticsDto* GetCachedPlayerInfo() const { return nullptr; }
    virtual void GetDataOnReady(const Referable* /*owner*/, std::function<void(const UserAnalyticsDto&)> /*callback*/) {}     // never once its owner is gone
};
