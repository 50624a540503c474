#pragma once
#include <array>
#include "engine/scene/Transform.h"

// The position and size of an object on a canvas: a rectangle that is anchored to its parent's rectangle.
//
// Anchors are fractions of the parent's rectangle (0,0 lower left, 1,1 upper right). If both anchors are the same point, SizeDelta is the
// size; if they differ, the rectangle stretches with its parent and SizeDelta is added to the distance between them. AnchoredPosition is
// the vector from the anchors to the pivot.
class RectTransform : public Transform {
public:
    Vec2 AnchorMin() const { return anchorMin; }
    Vec2 AnchorMax() const { return anchorMax; }
    Vec2 Pivot() const { return pivot; }
    Vec2 AnchoredPosition() const { return anchored; }
    Vec2 SizeDelta() const { return sizeDelta; }
    void SetAnchors(Vec2 min, Vec2 max);
    void SetPivot(Vec2 value); // the anchored position stays, so the rectangle moves
    void SetAnchoredPosition(Vec2 value);
    void SetSizeDelta(Vec2 value);
    void SetSize(Vec2 value);                             // sets the real size, whatever the anchors are
    void SetSizeAlong(int axis, float size);              // 0 width, 1 height
    void SetInset(int axis, float fromStart, float size); // sets size and distance from the parent's left or top edge, for layouts

    Vec2 Size() const;
    Rect LocalRect() const;                   // relative to the pivot
    Rect WorldRect() const;                   // bounds of the four corners
    std::array<Vec2, 4> WorldCorners() const; // lower left, upper left, upper right, lower right
    bool ContainsWorldPoint(Vec2 point) const;

    FIELDS_ON(Transform, anchorMin, anchorMax, pivot, anchored, sizeDelta)

protected:
    Vec2 LocalOffset() const override;
    void SetLocalOffset(Vec2 value) override;

private:
    Vec2 AnchorPoint() const; // the origin of AnchoredPosition, in the parent's space
    Rect ParentRect() const;
    Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f}, anchored, sizeDelta{100, 100};
};
