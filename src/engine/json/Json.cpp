#include "engine/json/JsonRecord.h"

JSON_RECORD(std::string)
JSON_RECORD(JsonValue)
