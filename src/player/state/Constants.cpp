#include "player/state/Constants.h"
#include "engine/Errors.h"
#include "player/state/ZqConstants.h"

std::string TextureIdFn::GetLivesSprite(int townId, bool woodenLivesActive) {
    if (!woodenLivesActive || townId == TownInfos::firstTownId) return "Sprites/Icons/heart";
    if (townId == TownInfos::secondTownId) return "woodenHeart";
    throw OutOfRangeError(fmt::format("No heart sprite for town with id:{}", townId));
}

ItemId ZqConstants::MaterialItemId(int materialId) { return ItemIdTools::ParseOrFail(fmt::format("material{}", materialId)); }
