#pragma once
#include "engine/draw/Camera.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/ui/Pointer.h"

namespace UIEventUtils {
// A tap with a single finger that didn't move.
inline bool IsSimpleClick(const PointerEvent& event) { return !event.dragging && event.isAlone; }

// Returns the frontmost T whose picture is opaque at this point. A lamp or a tree doesn't fill its box, so a tap into a gap is meant for
// the object that is visible through it.
template<class T> T* SeenAt(Vec2 screenPoint) {
    for (BoxCollider* box : SceneDrawing::BoxesAt(screenPoint))
        if (auto* one = box->object->Get<T>(); one && one->IsSeenAt(screenPoint)) return one;
    return nullptr;
}
}

// Receives the pointer's events and passes them to childListener, if there is one. Derived classes can do more with them.
class EventSystemListener : public Component,
                            public PointerClickHandler,
                            public PointerDownHandler,
                            public PointerUpHandler,
                            public DragHandler,
                            public ScrollHandler {
public:
    Optional<EventSystemListener> childListener;

    void OnPointerClick(PointerEvent& event) override {
        if (childListener) childListener->OnPointerClick(event);
    }
    void OnPointerDown(PointerEvent& event) override {
        if (childListener) childListener->OnPointerDown(event);
    }
    void OnPointerUp(PointerEvent& event) override {
        if (childListener) childListener->OnPointerUp(event);
    }
    void OnDrag(PointerEvent& event) override {
        if (childListener) childListener->OnDrag(event);
    }
    void OnScroll(PointerEvent& event) override {
        if (childListener) childListener->OnScroll(event);
    }
    FIELDS(childListener)
};
