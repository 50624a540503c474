#include "ui/tooltips/TooltipBehaviour.h"

void TooltipBehaviour::OnPointerClick(PointerEvent& event) {
    Ref<TooltipBehaviour> self = this;
    reentryGuard.Handle(event, [&] {
        onClick();
        if (self && !event.dragging) // a drag only closes the tooltip, wherever it ends
            Pointer::Send<PointerClickHandler, PointerEvent&>(Pointer::HandlerFor<PointerClickHandler>(HitBelow(*object, event)),
                                                              &PointerClickHandler::OnPointerClick, event);
    });
}
