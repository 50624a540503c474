#pragma once
#include "engine/Owner.h"
#include "events/EventPacks.h"
#include "foundation/HttpRoutine.h"
#include "player/gamedata/EventMetaDto.h"
#include "ui/services/LiveEventsInfo.h"

class JsonValue;
struct App;

// Fills app.game->events, the list of all live events, and begins them for the player. With an address in the settings it
// fetches the events file there and keeps a copy of the last good one; without, the game's own calendar makes the same file.
class BundleEventManager : public Owner {
public:
    explicit BundleEventManager(App& app);
    std::string Describe() const override { return "BundleEventManager"; }
    void StartMetaLoader();                             // once; events of the calendar run when it returns

    BundleEventMetaMode GetBundleEventMetaMode() const;
    static void AdmSetBundleEventMetaMode(BundleEventMetaMode mode);           // for the next start
    bool AdmUpdateFakeEvent(const EventMetaDto& entry);                        // new, or in place of the one with its id; false: refused

    static constexpr float periodicInvokerPeriod = 5, firstPause = 30;         // seconds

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
    bool isAsking = false;                              // the server, for the first time
    bool isCleaned = false;                             // old events are forgotten once a start
    std::optional<DateTime> calendarDay;                // the day for which the calendar made the events; none: they come from a server
};
