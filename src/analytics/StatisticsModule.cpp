#include "analytics/StatisticsModule.h"
#include "engine/json/JsonRecord.h"

struct StatMessage {
    std::string version = "1.0";
    std::vector<JsonRaw> events;
    int attempt = 1;
    FIELDS(version, events, attempt)
};
JSON_RECORD(StatMessage)

WebRequest StatisticsModule::MakeRequest(const Message& message) const {
    return {.body = JsonHelper::ToJson(StatMessage{.events = message.events, .attempt = message.attempt})};
}
