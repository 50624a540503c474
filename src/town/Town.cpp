#include "engine/scene/ComponentFields.h"
#include "town/TownScene.h"
#include "ui/Feature.h"

Feature TownFeature() { return {.addComponents = ComponentTypes::Add<TownMain, RoomDecorScene, BuildingAvailablePopup>}; }
