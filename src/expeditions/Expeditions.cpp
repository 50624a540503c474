#include "engine/scene/ComponentFields.h"
#include "expeditions/GridCtl.h"
#include "expeditions/Quest.h"
#include "ui/Feature.h"

// Maps to explore. No screen of the game leads to them yet; `./run --scene Expedition` opens the only one.
Feature ExpeditionsFeature() {
    return {.addComponents = ComponentTypes::Add<GridCtl, ObstacleTilePref, ObstaclePopup, PlayerMovementCtl, ExpeditionGround, Quest>};
}
