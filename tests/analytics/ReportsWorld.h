#pragma once
#include "analytics/StatsModuleImpl.h"
#include "tests/helpers/FakeWeb.h"
#include "tests/helpers/FreshDataFolder.h"
#include "tests/helpers/WithSettings.h"
#include "tests/level/ScreensWorld.h"

inline const std::string pushUrl = "POST https://all/api/v1/push", offersUrl = "POST https://all/zq/v1/process_events";

// A player who reports to servers that exist only in the test. `says` is true if the player has given consent.
struct ReportsWorld : ScreensWorld {
    explicit ReportsWorld(bool says = true, bool withServers = true) : ScreensWorld(says ? R"("tracking":{"isAcceptedGDPR":true})" : "") {
        if (withServers) GameSettings::UseServer("https://all");
        Begin();
    }
    void Begin() { // starts the reports; a second call simulates a restart
        stats.reset();
        stats = std::make_unique<StatsModuleImpl>();
        stats->SetApp(app);
    }
    std::string Folder(const char* name) const { return data / name; }
    std::vector<JsonValue> Sent(const std::string& route) const { // returns all events sent to this route, in order
        std::vector<JsonValue> events;
        for (auto& request : web.requests)
            if (request.method + " " + request.url == route)
                if (const JsonValue body = JsonValue::Parse(request.body); body.Find("events"))
                    for (auto& event : body["events"].Items()) events.push_back(event);
        return events;
    }

    const FreshDataFolder data;
    const WithSettings settings;
    FakeWeb web;
    std::unique_ptr<StatsModuleImpl> stats;
};
