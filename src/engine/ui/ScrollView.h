#pragma once
#include "engine/ui/Selectable.h"

// Shows a part of larger content. Dragging or the wheel scrolls the content. After a drag it slows down gradually, and it springs
// back at its ends.
class ScrollView : public Component, public BeginDragHandler, public DragHandler, public EndDragHandler, public ScrollHandler {
public:
    Ref<RectTransform> content;
    Ref<RectTransform> viewport; // the visible part; give it a RectMask, which hides the rest
    bool horizontal = false, vertical = true;
    Listeners<Vec2> onValueChanged; // receives the new Position()

    Vec2 Position() const; // 0 to 1 on each axis; 0,1 shows the upper left end
    void SetPosition(Vec2 value);
    void ScrollTo(const RectTransform& item); // scrolls only as far as needed to show this part of the content
    void StopMovement() {
        speed = {};
        pace = 0;
    }
    bool IsGliding() const { return pace > 300; } // whether it moves too fast for a tap on something in it
    bool CanScroll() const;                       // false: all of the content fits

    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;
    void OnLateUpdate() override;
    FIELDS(content, viewport, horizontal, vertical)

private:
    Vec2 Hidden() const;                    // how much larger the content is than the viewport
    Vec2 Overscroll(Vec2 moved = {}) const; // how far the content is pulled beyond its ends
    void MoveBy(Vec2 offset);
    Vec2 speed, lastPlace;
    float pace = 0; // pixels per second that the content has just moved, also while it springs back
    bool isDragged = false;
};
