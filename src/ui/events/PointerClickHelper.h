#pragma once
#include "ui/events/ClickPropagator.h"

// Hands every click on it to another thing, wherever that stands, as long as it is enabled.
class PointerClickHelper : public Component, public PointerClickHandler {
public:
    Ref<SceneObject> button;
    FIELDS(button)
    void OnPointerClick(PointerEvent& event) override {
        hand.Handle(event,
                    [&] { Pointer::Send<PointerClickHandler, PointerEvent&>(button.get(), &PointerClickHandler::OnPointerClick, event); });
    }

private:
    EventInHand hand;
};
