#pragma once
#include "engine/files/Files.h"
#include "events/core/BundleEventManager.h"
#include "events/core/EventKind.h"
#include "tests/helpers/ContentFolder.h"
#include "tests/helpers/FakeWeb.h"
#include "tests/helpers/WithSettings.h"
#include "tests/level/ScreensWorld.h"

inline constexpr const char* eventsUrl = "https://events";

Feature EventsFeature();

struct TestCalendar {
    static std::string Text() { return Files::ReadOrFail(SOURCE_DIR "/tests/events/calendar.json"); }
    ContentFolder content{"events/calendar.json", Text()};
};

// A game whose player has won 40 levels. `server` is the address from which the live events are loaded; if it is empty, they
// come from the test calendar.
struct EventsWorld : TestCalendar, ScreensWorld {
    explicit EventsWorld(const std::string& server = "", DateTime when = DateTime::Of(2026, 1, 7, 12))
        : ScreensWorld(PlayerWith(40)),
          settings([&](GameSettings& settings) { settings.eventsUrl = server; }) {
        EventsFeature().addComponents();
        Files::SetDataFolder(player.folder.Text());
        TestGame::SetNow(when);
        player.events.reset();
        app.changes = &player.changes;
    }
    static std::string PlayerWith(int levels) {
        std::string won;
        for (int i = 1; i <= levels; ++i) won += fmt::format(R"({}{{"id":{},"complete":true}})", i > 1 ? "," : "", i);
        return "\"levels\":[" + won + "]";
    }

    // Does what happens when the game starts.
    BundleEventManager& StartLoader() {
        manager.reset();
        manager = std::make_unique<BundleEventManager>(app);
        manager->StartMetaLoader();
        return *manager;
    }
    std::string Running() const {
        std::string names;
        for (auto* meta : player.liveEvents.GetActive(player.player(), ServerTime::GetUtcNow()))
            names += (names.empty() ? "" : " ") + meta->name;
        return names;
    }
    std::string Loaded() const {
        std::string names;
        if (player.events)
            for (auto& meta : *player.events) names += (names.empty() ? "" : " ") + meta.ToString();
        return names;
    }

    const WithSettings settings;
    FakeWeb web;
    std::unique_ptr<BundleEventManager> manager;
};
