#include "player/state/PlayerDto.h"
#include "engine/json/JsonRecord.h"

JSON_RECORD(PlayerDto)
JSON_RECORD(PlayerPatchDto)
