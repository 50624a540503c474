#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"

static Vec2 Part(const Rect& rect, Vec2 fraction) { return {rect.x + rect.width * fraction.x, rect.y + rect.height * fraction.y}; }

Rect RectTransform::ParentRect() const {
    auto* above = Parent() ? CastTo<RectTransform>(*Parent()) : nullptr;
    return above ? above->LocalRect() : Rect();
}
Vec2 RectTransform::AnchorPoint() const {
    Rect above = ParentRect();
    return Part(above, {Lerp(anchorMin.x, anchorMax.x, pivot.x), Lerp(anchorMin.y, anchorMax.y, pivot.y)});
}
Vec2 RectTransform::LocalOffset() const { return AnchorPoint() + anchored; }
void RectTransform::SetLocalOffset(Vec2 value) { anchored = value - AnchorPoint(); }

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
    anchorMin = min;
    anchorMax = max;
    PlaceChanged();
}
void RectTransform::SetPivot(Vec2 value) {
    pivot = value;
    PlaceChanged();
}
void RectTransform::SetAnchoredPosition(Vec2 value) {
    anchored = value;
    PlaceChanged();
}
void RectTransform::SetSizeDelta(Vec2 value) {
    if (sizeDelta == value) return;
    sizeDelta = value;
    PlaceChanged();
}
void RectTransform::SetSize(Vec2 value) { SetSizeDelta(value - ParentRect().Size() * (anchorMax - anchorMin)); }
void RectTransform::SetSizeAlong(int axis, float size) {
    Vec2 value = Size();
    (axis == 0 ? value.x : value.y) = size;
    SetSize(value);
}
void RectTransform::SetInset(int axis, float fromStart, float size) {
    // Anchored to the upper left corner, like everything that a layout places.
    if (axis == 0) {
        anchorMin.x = anchorMax.x = 0;
        sizeDelta.x = size;
        anchored.x = fromStart + size * pivot.x;
    } else {
        anchorMin.y = anchorMax.y = 1;
        sizeDelta.y = size;
        anchored.y = -fromStart - size * (1 - pivot.y);
    }
    PlaceChanged();
}

Vec2 RectTransform::Size() const {
    if (anchorMin == anchorMax) return sizeDelta;
    return ParentRect().Size() * (anchorMax - anchorMin) + sizeDelta;
}
Rect RectTransform::LocalRect() const {
    Vec2 size = Size();
    return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}
std::array<Vec2, 4> RectTransform::WorldCorners() const {
    Rect r = LocalRect();
    const Matrix& m = ToWorld();
    return {m * Vec2{r.x, r.y}, m * Vec2{r.x, r.Top()}, m * Vec2{r.Right(), r.Top()}, m * Vec2{r.Right(), r.y}};
}
Rect RectTransform::WorldRect() const {
    auto corners = WorldCorners();
    Vec2 low = corners[0], high = corners[0];
    for (Vec2 c : corners) {
        low = {std::min(low.x, c.x), std::min(low.y, c.y)};
        high = {std::max(high.x, c.x), std::max(high.y, c.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}
bool RectTransform::ContainsWorldPoint(Vec2 point) const {
    const Matrix& m = ToWorld();
    if (m.a * m.d == m.b * m.c) return false; // a scale of 0 has flattened the rectangle
    return LocalRect().Contains(m.Inverse() * point);
}
