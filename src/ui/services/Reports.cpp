#include "ui/services/Reports.h"
#include "engine/json/JsonRecord.h"

JSON_RECORD(UserAnalyticsDto)
