#include "analytics/StatEvent.h"
#include "foundation/JsonRecord.h"

JSON_RECORD(StatEvent)
