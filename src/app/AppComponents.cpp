#include "app/AppComponents.h"
#include "app/DemoPopup.h"
#include "engine/scene/ComponentFields.h"
#include "match3/screens/Match3Components.h"
#include "ui/UiComponents.h"

void AddAppComponentTypes() {
    AddUiComponentTypes();
    AddMatch3ComponentTypes();
    ComponentTypes::Add<DemoPopup, DemoTown>();
}
