#pragma once
#include "engine/Listeners.h"
#include "ui/events/ClickPropagator.h"

// A tap here closes a tooltip and still does what it would have done below: one tap, both things.
class TooltipBehaviour : public Component, public PointerClickHandler {
public:
    Listeners<> onClick;
    void OnPointerClick(PointerEvent& event) override;

private:
    EventInHand hand;
};
