#include "engine/ui/Slider.h"

void Slider::SetValue(float next, bool notifies) {
    next = std::clamp(wholeNumbers ? std::round(next) : next, std::min(minValue, maxValue), std::max(minValue, maxValue));
    if (next == value) return;
    value = next;
    Place();
    if (notifies) onValueChanged(value);
}

void Slider::Place() {
    float part = std::clamp(Part(), 0.0f, 1.0f);
    if (fill) fill->SetAnchors(fill->AnchorMin(), {part, fill->AnchorMax().y});
    if (handle) handle->SetAnchors({part, handle->AnchorMin().y}, {part, handle->AnchorMax().y});
}

void Slider::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    OnDrag(event);
}
void Slider::OnDrag(PointerEvent& event) {
    if (!IsInteractable()) return;
    Rect area = GetRectTransform().LocalRect();
    if (area.width > 0)
        SetValue(Lerp(minValue, maxValue, std::clamp((transform->LocalPoint(event.position).x - area.x) / area.width, 0.0f, 1.0f)));
}
