#pragma once
#include "engine/ui/Selectable.h"

// A value between two ends: a handle to drag, or only a progress bar.
class Slider : public Selectable, public DragHandler {
public:
    float minValue = 0, maxValue = 1, value = 0;
    bool wholeNumbers = false;
    Optional<RectTransform> fill; // stretches from the left to the value
    Optional<RectTransform> handle;
    Listeners<float> onValueChanged;

    void SetValue(float next, bool notifies = true);
    float Part() const { return maxValue == minValue ? 1 : (value - minValue) / (maxValue - minValue); }

    void OnCreated() override { Place(); }
    void OnFieldsChanged() override { Place(); }
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    FIELDS_ON(Selectable, minValue, maxValue, value, wholeNumbers, fill, handle)

private:
    void Place();
};
