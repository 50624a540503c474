#include "ui/events/ClickPropagator.h"
#include "engine/draw/SceneDrawing.h"

SceneObject* HitBelow(const SceneObject& own, const PointerEvent& event) {
    for (Drawable* hit : Pointer::HitsAt(event.position))
        if (hit->object != &own) return hit->object;
    for (BoxCollider* box : SceneDrawing::BoxesAt(event.position)) // such as a house behind a speech bubble
        if (Pointer::HandlerFor<PointerClickHandler>(box->object)) return box->object;
    return nullptr;
}
