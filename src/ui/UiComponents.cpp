#include "ui/UiComponents.h"
#include "engine/scene/ComponentFields.h"
#include "ui/events/EventSystemListener.h"
#include "ui/events/GameEvents.h"
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"

void AddUiComponentTypes() {
    ComponentTypes::Add<UIEventProxy, EventSystemListener, GameEventHandler, TweenKeeper, Templates, CommonPopup>();
}
