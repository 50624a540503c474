#pragma once
#include "engine/draw/Drawable.h"
#include "engine/scene/SceneLayers.h"

// Shows a part of the world on the whole screen. This part is twice orthographicSize high.
class Camera : public Component {
public:
    float orthographicSize = 5;      // world units from the middle to the upper edge
    float depth = 0;                 // cameras with a lower depth draw first
    int cullingMask = Layers::all;   // bit mask of the layers that the camera shows
    std::optional<Color> background; // if set, fills the screen before this camera draws

    static Camera* Main();                // the active camera with the tag "MainCamera", or the first one
    Vec3 WorldToScreen(Vec3 world) const; // returns the game's pixels; z is the distance from the camera
    Vec3 ScreenToWorld(Vec3 screen) const;
    Matrix ToScreen() const;
    FIELDS(orthographicSize, depth, ("mask", cullingMask), background)
};

// A box around its object that can be hit in the world: by Raycast, and by the pointer if another component of the
// object handles pointer events (engine/ui/Pointer.h).
class BoxCollider : public Component {
public:
    Vec2 size = {1, 1}, offset;
    float z = 0; // added to the object's own z
    bool Contains(Vec2 worldPoint) const;
    FIELDS(size, offset, z)

    struct Hit {
        BoxCollider* collider = nullptr;
        Vec3 point;
    };
    // Returns the nearest box under a point of the screen that is in one of the layers and not farther away than `distance`.
    static Hit Raycast(const Camera& camera, Vec2 screenPoint, float distance, int layers = Layers::all);
};
