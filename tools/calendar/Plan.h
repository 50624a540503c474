#pragma once
#include "engine/json/JsonValue.h"
#include "player/gamedata/BundleEventMeta.h"

// The events of a file, as the game would read them, and the mistakes in it.
struct Plan {
    struct Event {
        BundleEventMeta meta;
        std::string place; // such as "calendar.json:12:3: "
    };
    std::vector<Event> events;       // sorted by start
    std::vector<std::string> faults; // messages, each only once; most begin with the event's `place`

    void Read(const JsonValue& file);
    void CheckWeeks(DateTime from, DateTime until);
    void Fault(const std::string& text);

    int mostOnASide = 0;
};

DateTime PlayedUntil(const BundleEventMeta& meta); // after this time, players can only collect the event's prize
