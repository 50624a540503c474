#include "engine/scene/CoverParent.h"

void CoverParent::Fit() {
    auto* above = dynamic_cast<RectTransform*>(transform->Parent());
    if (!above) return;
    Vec2 room = above->Size();
    const float k = std::max({1.0f, room.x / smallest.x, room.y / smallest.y});
    if (grows) transform->SetLocalScale(k);
    static_cast<RectTransform*>(transform)->SetSize(smallest * (grows ? 1 : k));
}
