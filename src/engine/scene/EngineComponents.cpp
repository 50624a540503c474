#include "engine/Engine.h"
#include "engine/scene/ComponentFields.h"
#include "engine/scene/RectTransform.h"

void Engine::AddComponentTypes() {
    ComponentTypes::Add<Transform, RectTransform>();
}
