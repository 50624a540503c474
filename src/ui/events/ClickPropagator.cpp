#include "ui/events/ClickPropagator.h"

SceneObject* HitBelow(const SceneObject& own, const PointerEvent& event) {
    for (Drawable* hit : Pointer::HitsAt(event.position))
        if (hit->object != &own) return hit->object;
    return nullptr;
}
