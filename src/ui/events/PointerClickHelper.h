#pragma once
#include "ui/events/ClickPropagator.h"

// While this component is enabled, it passes every click on its object to another object, anywhere in the scene.
class PointerClickHelper : public Component, public PointerClickHandler {
public:
    Ref<SceneObject> button;
    FIELDS(button)
    void OnPointerClick(PointerEvent& event) override {
        reentryGuard.Handle(
            event, [&] { Pointer::Send<PointerClickHandler, PointerEvent&>(button.get(), &PointerClickHandler::OnPointerClick, event); });
    }

private:
    EventReentryGuard reentryGuard;
};
