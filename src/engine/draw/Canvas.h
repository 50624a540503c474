#pragma once
#include "engine/draw/Camera.h"

// Everything below a canvas is drawn in tree order. A canvas that isn't inside another one fills the screen.
class Canvas : public Component {
public:
    enum class Mode { onTop, onCamera } mode = Mode::onTop; // onCamera: sorted among the objects that `camera` sees
    int sortingOrder = 0;
    bool overrideSorting = false; // for a canvas inside another one: sorts it by its own sortingOrder
    Ref<Camera> camera;
    float planeDistance = 1; // distance from its camera
    Vec2 room;               // size that the contents need; 0: they are never scaled

    void SetCamera(Camera* newCamera, float distance);
    bool IsTopmost() const; // true if this canvas isn't inside another one
    void OnEnabled() override { FitToScreen(); }
    void FitToScreen();
    void DrawAsLargeAs(const Transform& other); // uses the scale of the canvas that contains `other`, such as a tooltip's target
    FIELDS(mode, ("order", sortingOrder), overrideSorting, planeDistance, room)
};
ENUM_NAMES(Canvas::Mode, onTop, onCamera)

// Sets the opacity of its object and everything below it, and whether they react to the pointer.
class CanvasGroup : public Component {
public:
    float alpha = 1;
    bool interactable = true;   // false: buttons below are disabled, but don't turn grey
    bool blocksRaycasts = true; // false: the pointer reaches objects behind this group
    bool ignoreParentGroups = false;
    FIELDS(alpha, interactable, blocksRaycasts, ignoreParentGroups)

    // The combined settings of all groups on this object and its parents.
    struct Inherited {
        float alpha = 1;
        bool interactable = true, blocksRaycasts = true;
    };
    static Inherited At(const Transform* object);
};

// Clips its object and everything below it to its rectangle.
class RectMask : public Component {
public:
    std::array<float, 4> padding{}; // top, right, bottom, left: how far the visible part extends beyond the rectangle
    FIELDS(padding)
};

// Masks sprites in the world: those with a maskInteraction are visible only inside these boxes, or only outside all of them.
class SpriteMask : public Component {
public:
    Vec2 size = {1, 1};
    FIELDS(size)
};
