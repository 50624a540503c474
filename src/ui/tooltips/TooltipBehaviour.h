#pragma once
#include "engine/Listeners.h"
#include "ui/events/ClickPropagator.h"

// A tap on this object closes a tooltip, and is then passed on to the object below.
class TooltipBehaviour : public Component, public PointerClickHandler {
public:
    Listeners<> onClick;
    void OnPointerClick(PointerEvent& event) override;

private:
    EventReentryGuard reentryGuard;
};
