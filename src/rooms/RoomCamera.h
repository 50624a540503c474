#pragma once
#include "engine/draw/Camera.h"

// Fits the camera of a room to the screen: a wide one shows the whole picture, all others a part of it in full height, which a
// finger drags.
class RoomCamera : public Component {
public:
    Vec2 sceneRect{1, 1};                               // how large the room's picture is
    float camOrthoRef = 1;                              // the camera's size for all screens that are no wider than that
    FIELDS(sceneRect, camOrthoRef)
    // Glides to where one of these places is well in view, if none is; a finger that drags stops it.
    void ShowOneOf(const std::vector<Vec2>& places);
    void OnCreated() override;
    void OnUpdate() override;

private:
    void Fit();
    void Drag();
    void MoveTo(float x);                               // never beyond the picture
    float HalfView() const;                             // half the width that the camera sees
    Camera* cam = nullptr;
    Vec2 fittedTo;
    std::optional<float> glidesTo;
    std::optional<Vec2> pressed;                        // where a finger came down on the room, on the screen
    float heldPlace = 0;                                // of the room, under that finger
    bool isDragged = false;
    std::vector<Vec2> shown;                            // what it was asked for
};
