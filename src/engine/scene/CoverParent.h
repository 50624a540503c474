#pragma once
#include "engine/scene/RectTransform.h"

// Covers all of its parent and keeps its shape; what stands out is cut off by the screen. For backgrounds: with `grows`, what stands on
// one is part of the picture, and moves and grows with it, round its pivot.
class CoverParent : public Component {
public:
    Vec2 smallest = {2400, 1080};                   // its size, unless the parent is larger
    bool grows = false;

    void OnEnabled() override { Fit(); }
    void OnLateUpdate() override { Fit(); }
    FIELDS(smallest, grows)

private:
    void Fit();
};
