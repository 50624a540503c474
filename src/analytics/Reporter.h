#pragma once
#include <deque>
#include "analytics/StatisticsModule.h"
#include "analytics/ZideroReveRurori.h"
#include "foundation/Guid.h"

// Makes records of what is reported, and hands them to both services. Before the player has said yes they wait here, in memory
// only. Without an address nobody hears of them.
class Reporter : public Owner {
public:
    // Among the preferences: developers may send elsewhere.
    static constexpr const char* addressKey = "StatisticsModule.url";
    static constexpr const char* offersAddressKey = "ZideroReveRurori.url";

    explicit Reporter(App& app);
    ~Reporter() override { StopAll(); }
    std::string Describe() const override { return "Reporter"; }

    void TrackEvent(const std::string& eventType, JsonValue eventData, StatEventPriority priority);
    Pending<> TrackGameplayMarker(const std::string& marker);

    static std::optional<std::string> AddressOf(const std::string& server);         // none: the settings name no such server
    static std::string GetUrl();                        // of the reports; empty: none
    static bool HasAddress();                           // of either service
    void SetUrl(const std::optional<std::string>& url); // kept; none: the game's own again
    std::string GetLastResultMsg() const { return module ? module->LastResultMsg() : refusal; }

private:
    static constexpr size_t mostWaiting = 100;
    struct Waiting {
        StatEvent event;
        StatEventPriority priority;
    };
    StatEvent CreateStatEvent(const std::string& eventType, JsonValue eventData) const;
    Task<> BeginWithYes();
    bool TryBegin();                                    // false: nothing may leave yet
    void BeginOwnReports();
    void HandOver(StatEvent event, StatEventPriority priority);

    App& app;
    const std::string launchId = NewGuid();
    bool hasBegun = false;
    std::deque<Waiting> waiting;
    std::unique_ptr<StatisticsModule> module;           // each is null without its address
    std::string refusal;                                // why it is, if somebody has named one
    std::unique_ptr<ZideroReveRurori> zideroReveRurori;
};
