#pragma once
#include "engine/ui/Pointer.h"

// Remembers the event that an object is passing on. If the event returns to the same object, the object ignores it.
class EventReentryGuard {
public:
    // Runs `call`, but does nothing if it is already running for the same event.
    template<class Call> void Handle(PointerEvent& event, Call&& call) {
        if (handling == &event) return;
        struct Release {
            PointerEvent*& handling;
            PointerEvent* before;
            ~Release() { handling = before; }
        } release{handling, handling};
        handling = &event;
        call();
    }

private:
    PointerEvent* handling = nullptr;
};

// Returns the object that the pointer would hit if `own` weren't there, or null.
SceneObject* HitBelow(const SceneObject& own, const PointerEvent& event);

// For an object that covers others: it handles the pointer's events itself, and then passes each event to the first object below.
class ClickPropagator : public Component,
                        public PointerClickHandler,
                        public PointerDownHandler,
                        public PointerUpHandler,
                        public DragHandler,
                        public ScrollHandler {
public:
    void OnPointerClick(PointerEvent& event) override {
        Pass(event, &ClickPropagator::OnSelfPointerClick, &PointerClickHandler::OnPointerClick);
    }
    void OnPointerDown(PointerEvent& event) override {
        Pass(event, &ClickPropagator::OnSelfPointerDown, &PointerDownHandler::OnPointerDown);
    }
    void OnPointerUp(PointerEvent& event) override { Pass(event, &ClickPropagator::OnSelfPointerUp, &PointerUpHandler::OnPointerUp); }
    void OnDrag(PointerEvent& event) override { Pass(event, &ClickPropagator::OnSelfDrag, &DragHandler::OnDrag); }
    void OnScroll(PointerEvent& event) override { Pass(event, &ClickPropagator::OnSelfScroll, &ScrollHandler::OnScroll); }

protected:
    virtual void OnSelfPointerClick(PointerEvent&) {}
    virtual void OnSelfPointerDown(PointerEvent&) {}
    virtual void OnSelfPointerUp(PointerEvent&) {}
    virtual void OnSelfDrag(PointerEvent&) {}
    virtual void OnSelfScroll(PointerEvent&) {}

private:
    template<class Handler>
    void Pass(PointerEvent& event, void (ClickPropagator::*own)(PointerEvent&), void (Handler::*call)(PointerEvent&)) {
        reentryGuard.Handle(event, [&] {
            (this->*own)(event);
            Pointer::Send<Handler, PointerEvent&>(HitBelow(*object, event), call, event);
        });
    }
    EventReentryGuard reentryGuard;
};
