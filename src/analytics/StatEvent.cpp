#include "analytics/StatEvent.h"
#include "engine/json/JsonRecord.h"

JSON_RECORD(StatEvent)
