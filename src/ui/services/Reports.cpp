#include "ui/services/Reports.h"
#include "foundation/JsonRecord.h"

JSON_RECORD(UserAnalyticsDto)
