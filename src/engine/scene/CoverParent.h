#pragma once
#include "engine/scene/RectTransform.h"

// Covers all of its parent and keeps its shape; what stands out is cut off by the screen. For backgrounds.
class CoverParent : public Component {
public:
    Vec2 smallest = {2400, 1080};                   // its size, unless the parent is larger

    void OnEnabled() override { Fit(); }
    void OnLateUpdate() override { Fit(); }
    FIELDS(smallest)

private:
    void Fit();
};
