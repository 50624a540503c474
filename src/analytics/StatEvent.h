#pragma once
#include <optional>
#include <string>
#include "engine/Enums.h"
#include "engine/Fields.h"
#include "engine/json/JsonValue.h"

// A report, in the form in which it is sent. Two services receive each report, with different values of `uuid` and `eventId`.
struct StatEvent {
    std::string uuid; // the server counts an event once, even if it arrives twice
    std::string appId, platform;
    std::optional<std::string> socialId, deviceId, fbId, playerId;
    std::string launchId;
    std::string clientDT; // the device's time, in UTC: "2024-05-01T12:00:00.000"
    std::string clientVer;
    std::string clientTZ;  // the device's time zone: "+03:00"
    int64_t timeDelta = 0; // milliseconds from the device's clock to the game server's
    int64_t eventId = 0;   // a running number, separate for each service
    std::string eventType;
    JsonValue eventData = JsonValue::Object(), extraParams = JsonValue::Object();
    FIELDS(uuid, appId, platform, socialId, deviceId, fbId, playerId, launchId, clientDT, clientVer, clientTZ, timeDelta, eventId,
           eventType, eventData, extraParams)
};

enum class StatEventPriority { minor, common, immediate }; // sent after up to 90 seconds; after a second; immediately
