#pragma once
#include "engine/ui/Selectable.h"

// A window on something larger: drag it or turn the wheel; it glides on and springs back at its ends.
class ScrollView : public Component, public BeginDragHandler, public DragHandler, public EndDragHandler, public ScrollHandler {
public:
    Ref<RectTransform> content;
    Ref<RectTransform> viewport;                // hides what lies outside; give it a RectMask
    bool horizontal = false, vertical = true;
    Listeners<Vec2> onValueChanged;             // Position()

    Vec2 Position() const;                      // 0 to 1 on each axis; 0,1 shows the upper left end
    void SetPosition(Vec2 value);
    void StopMovement() { speed = {}; }
    void ScrollTo(const RectTransform& child);  // so that it can be seen, with as little movement as possible

    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;
    void OnLateUpdate() override;
    FIELDS(content, viewport, horizontal, vertical)

private:
    Vec2 Hidden() const;                        // how much larger the content is
    Vec2 Beyond(Vec2 moved = {}) const;         // how far it is drawn out over its ends
    void MoveBy(Vec2 way);
    Vec2 speed, lastPlace;
    bool isDragged = false;
};
