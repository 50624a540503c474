#include "engine/scene/CoverParent.h"

void CoverParent::Fit() {
    auto* above = dynamic_cast<RectTransform*>(transform->Parent());
    if (!above) return;
    Vec2 room = above->Size();
    const float k = std::max({1.0f, room.x / smallest.x, room.y / smallest.y});
    auto& place = GetRectTransform();
    place.SetSize(smallest * (grows ? 1 : k));
    if (!grows) return;
    place.SetLocalScale(k);
    // The object is scaled around its pivot, and placed so that none of its edges ever becomes visible.
    place.SetAnchoredPosition((place.Pivot() - Vec2{0.5f, 0.5f}) * Vec2{std::max(smallest.x, room.x), std::max(smallest.y, room.y)});
}
