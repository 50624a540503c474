#pragma once
#include <optional>
#include "engine/json/JsonValue.h"
#include "engine/json/OrderedMap.h"

struct App;
struct Machine;
struct StartLevel;

// The parameters of one report, filled piece by piece. A key that is set again keeps the last value.
class EventParams {
public:
    explicit EventParams(const App* app) : app(app) {} // `app` is null while the game is being created
    JsonValue data = JsonValue::Object();

    EventParams& Set(const char* key, JsonValue value);
    template<class T> EventParams& SetIfKnown(const char* key, const std::optional<T>& value) {
        return value ? Set(key, JsonValue(*value)) : *this;
    }
    EventParams& Set(const char* key, const OrderedMap<std::string, int>& counts);

    EventParams& FillLevelParams(const StartLevel& start);
    EventParams& FillGameIdParam();
    EventParams& FillLevelAndGameParams(); // adds the level that is being played
    EventParams& FillTownParams();
    EventParams& FillContextAndGameParams(); // adds whether the player is in a level or in the town
    EventParams& FillActiveLiveOpsParams();
    EventParams& FillInventory();
    EventParams& FillObjectivesLeft();
    EventParams& FillHelp(); // adds how often extra moves were bought in this level
    EventParams& FillSysInfo(const Machine& machine);

private:
    bool HasPlayer() const;
    const App* app;
};
