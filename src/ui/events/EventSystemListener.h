#pragma once
#include "engine/draw/Camera.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/ui/Pointer.h"

namespace UIEventUtils {
// One finger, which stayed where it was.
inline bool IsSimpleClick(const PointerEvent& event) { return !event.dragging && event.isAlone; }

// The frontmost T whose picture is solid at this point: the box of a lamp or a tree has gaps, and what is seen through them was meant.
template<class T> T* SeenAt(Vec2 screenPoint) {
    for (BoxCollider* box : SceneDrawing::BoxesAt(screenPoint))
        if (auto* one = box->object->Get<T>(); one && one->IsSeenAt(screenPoint)) return one;
    return nullptr;
}
}

// Takes the pointer's events and hands them to another one, if there is one; derived classes do more with them.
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
