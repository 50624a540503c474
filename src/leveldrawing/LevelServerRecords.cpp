#include "leveldrawing/LevelServerRecords.h"
#include "engine/json/JsonRecord.h"

JSON_RECORD(LoginReq)
JSON_RECORD(LoginResp)
JSON_RECORD(ProjectData)
JSON_RECORD(LevelQueryReq)
JSON_RECORD(LevelQueryResp)
JSON_RECORD(LevelDataResp)
JSON_RECORD(LevelPostReq)
JSON_RECORD(LevelPostResp)
JSON_RECORD(GameStatReq)
JSON_RECORD(GameStatResp)
