#pragma once
#include "engine/draw/Camera.h"

// Fits the camera of a room to the screen: a wide one shows the picture in full width, all others in full height. What that leaves
// outside a finger drags in.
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
    void MoveTo(Vec2 place);                            // never beyond the picture
    float Way(Vec2 by) const;                           // how far that is to the sides, or in a flat window up or down
    Vec2 HalfView() const;                              // from the middle of what it sees to the corner
    Camera* cam = nullptr;
    Vec2 fittedTo;
    std::optional<Vec2> glidesTo;
    std::optional<Vec2> pressed;                        // where a finger came down on the room, on the screen
    Vec2 heldPlace;                                     // of the room, under that finger
    bool isDragged = false;
    std::vector<Vec2> shown;                            // what it was asked for
};
