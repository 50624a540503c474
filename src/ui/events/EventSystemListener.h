#pragma once
#include "engine/ui/Pointer.h"

namespace UIEventUtils {
// One finger, which stayed where it was.
inline bool IsSimpleClick(const PointerEvent& event) { return !event.dragging && event.button == 0 && Pointer::TouchCount() == 0; }
}

// Takes the pointer's events and hands them to another one, if there is one; derived classes do more with them.
class EventSystemListener : public Component, public PointerClickHandler, public PointerDownHandler, public PointerUpHandler,
                            public DragHandler, public ScrollHandler {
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
