#include "app/AppComponents.h"
#include "app/DemoPopup.h"
#include "engine/scene/ComponentFields.h"
#include "ui/UiComponents.h"

void AddAppComponentTypes() {
    AddUiComponentTypes();
    ComponentTypes::Add<DemoPopup, DemoTown>();
}
