#pragma once
#include "engine/Owner.h"
#include "events/core/EventPacks.h"
#include "foundation/http/HttpRoutine.h"
#include "player/gamedata/EventMetaDto.h"
#include "ui/services/LiveEventsInfo.h"

class JsonValue;
struct App;

// Fills app.game->events, the list of all live events, and starts them for the player. If the settings contain an address, it downloads
// the events file from there and keeps a copy of the last valid one. Otherwise it makes such a file from the game's own calendar.
class BundleEventManager : public Owner {
public:
    explicit BundleEventManager(App& app);
    std::string Describe() const override { return "BundleEventManager"; }
    void StartMetaLoader(); // call once; events of the calendar are running when it returns

    BundleEventMetaMode GetBundleEventMetaMode() const;
    static void AdmSetBundleEventMetaMode(BundleEventMetaMode mode); // takes effect at the next start
    bool AdmUpdateFakeEvent(const EventMetaDto& entry); // adds the event, or replaces the one with the same id; false: rejected

    // Seconds between two checks for events that begin or end, and from the first failed download to the next attempt.
    static constexpr float periodicInvokerPeriod = 5, firstPause = 30;

    EventPacks packs;

private:
    void UseCalendar();
    Task<> Download(std::string url);
    void ActivateEvents();
    void UseCachedCopy();
    void Use(const JsonValue& file);
    std::optional<BundleEventMeta> Read(const JsonValue& entry) const;

    App& app;
    HttpRoutine http;
    bool periodicInvokerStarted = false;
    bool isAsking = false;               // true during the first request to the server
    bool isCleaned = false;              // old events are removed once per start
    std::optional<DateTime> calendarDay; // the day on which the calendar's events were made; none: the events come from a server
};
