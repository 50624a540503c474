#pragma once
#include "engine/scene/RectTransform.h"

// Makes an object cover its whole parent without distortion; the screen cuts off what is outside. For backgrounds. With `grows`, the
// object is scaled instead of resized, so that its children move and grow with it, around its pivot.
class CoverParent : public Component {
public:
    Vec2 smallest = {2400, 1080}; // the object's size, unless the parent is larger
    bool grows = false;

    void OnEnabled() override { Fit(); }
    void OnLateUpdate() override { Fit(); }
    FIELDS(smallest, grows)

private:
    void Fit();
};
