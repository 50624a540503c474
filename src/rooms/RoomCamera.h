#pragma once
#include "engine/draw/Camera.h"

// Fits the camera of a room to the screen: a wide one shows the whole picture, all others its middle in full height.
class RoomCamera : public Component {
public:
    Vec2 sceneRect{1, 1};                               // how large the room's picture is
    float camOrthoRef = 1;                              // the camera's size for all screens that are no wider than that
    FIELDS(sceneRect, camOrthoRef)
    void OnCreated() override;
    void OnUpdate() override;

private:
    void Fit();
    Camera* cam = nullptr;
    Vec2 fittedTo;
};
