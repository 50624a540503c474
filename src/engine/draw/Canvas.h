#pragma once
#include "engine/draw/Camera.h"

// Everything below it is drawn in the order of the tree. A topmost canvas fills the screen.
class Canvas : public Component {
public:
    enum class Mode { onTop, onCamera } mode = Mode::onTop;     // on a camera it is sorted among what that camera sees
    int sortingOrder = 0;
    bool overrideSorting = false;               // a canvas inside another one with an order of its own
    Ref<Camera> camera;
    float planeDistance = 1;                    // from its camera
    Vec2 room;                                  // the size that its contents need; drawn larger on a larger screen. 0: never

    void SetCamera(Camera* newCamera, float distance);
    bool IsTopmost() const;                     // stands in no other canvas
    void OnEnabled() override { FitToScreen(); }
    void FitToScreen();
    void DrawAsLargeAs(const Transform& other); // on another canvas, that this one says something about
    FIELDS(mode, ("order", sortingOrder), overrideSorting, planeDistance, room)
};
ENUM_NAMES(Canvas::Mode, onTop, onCamera)

// One opacity and one switch for everything below.
class CanvasGroup : public Component {
public:
    float alpha = 1;
    bool interactable = true;                   // off: buttons below look and act disabled
    bool blocksRaycasts = true;                 // off: the pointer goes through
    bool ignoreParentGroups = false;
    FIELDS(alpha, interactable, blocksRaycasts, ignoreParentGroups)

    // What all groups say together, from this object upwards.
    struct Inherited {
        float alpha = 1;
        bool interactable = true, blocksRaycasts = true;
    };
    static Inherited At(const Transform* object);
};

// Hides what stands out of its rectangle.
class RectMask : public Component {
public:
    std::array<float, 4> padding{};             // top, right, bottom, left: shown beyond it
    FIELDS(padding)
};

// In the world: sprites with a mask interaction are seen only inside, or only outside, of all these boxes.
class SpriteMask : public Component {
public:
    Vec2 size = {1, 1};
    FIELDS(size)
};
