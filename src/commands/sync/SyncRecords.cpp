#include "commands/sync/SyncRecords.h"
#include "engine/json/JsonRecord.h"

JSON_RECORD(InitReq)
JSON_RECORD(InitResp)
JSON_RECORD(SaveReq)
JSON_RECORD(SaveResp)
JSON_RECORD(InstantGamesAuthReq)
JSON_RECORD(InstantGamesAuthResp)
JSON_RECORD(InstantGamesPaymentReq)
JSON_RECORD(InstantGamesPaymentResp)
JSON_RECORD(QvInitPaymentRequestContent)
JSON_RECORD(QvInitPaymentReq)
JSON_RECORD(QvInitPaymentResp)
JSON_RECORD(ResponsePayloadDto)
JSON_RECORD(DeveloperToolsDto)
