#include "player/state/PlayerDto.h"
#include "foundation/JsonRecord.h"

JSON_RECORD(PlayerDto)
JSON_RECORD(PlayerPatchDto)
