#pragma once
#include <deque>
#include "analytics/StatisticsModule.h"
#include "analytics/ZideroReveRurori.h"
#include "foundation/Guid.h"

// Makes an event of each report and passes it to both services, the one for statistics and the one for personal offers. Until the player
// has given consent, events wait here, in memory only. If neither service has an address, events are dropped.
class Reporter : public Owner {
public:
    // Preferences with which developers can send reports to another address.
    static constexpr const char* addressKey = "StatisticsModule.url";
    static constexpr const char* offersAddressKey = "ZideroReveRurori.url";

    explicit Reporter(App& app);
    ~Reporter() override { StopAll(); }
    std::string Describe() const override { return "Reporter"; }

    void TrackEvent(const std::string& eventType, JsonValue eventData, StatEventPriority priority);
    Pending<> TrackGameplayMarker(const std::string& marker);

    static std::optional<std::string> AddressOf(const std::string& server); // empty if `server` is empty
    static std::string GetUrl();                                            // where reports are sent; empty if nowhere
    static bool HasAddress();                                               // whether at least one of the services has an address
    // Stores another address, which also applies after a restart; nullopt restores the address in the settings.
    void SetUrl(const std::optional<std::string>& url);
    std::string GetLastResultMsg() const { return module ? module->LastResultMsg() : refusal; }

private:
    static constexpr size_t mostWaiting = 100;
    struct Waiting {
        StatEvent event;
        StatEventPriority priority;
    };
    StatEvent CreateStatEvent(const std::string& eventType, JsonValue eventData) const;
    Task<> StartAfterConsent();
    bool TryBegin(); // returns false while nothing may be sent
    void BeginOwnReports();
    void PassToServices(StatEvent event, StatEventPriority priority);

    App& app;
    const std::string launchId = NewGuid();
    bool hasBegun = false;
    std::deque<Waiting> waiting;
    std::unique_ptr<StatisticsModule> module; // this and `zideroReveRurori` are null without an address
    std::string refusal;                      // why `module` is null although an address is set
    std::unique_ptr<ZideroReveRurori> zideroReveRurori;
};
