#include "app/AppComponents.h"
#include "app/DemoPopup.h"
#include "engine/scene/ComponentFields.h"

void AddAppComponentTypes() {
    ComponentTypes::Add<DemoPopup, DemoTown>();
}
