#include "engine/scene/ComponentFields.h"
#include "expeditions/GridCtl.h"
#include "expeditions/Quest.h"
#include "ui/Feature.h"

Feature ExpeditionsFeature() {
    return {.addComponents = ComponentTypes::Add<GridCtl, ObstacleTilePref, ObstaclePopup, PlayerMovementCtl, ExpeditionGround, Quest>};
}
