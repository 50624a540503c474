#pragma once
#include "engine/draw/Camera.h"

// Fits a room's camera to the screen: a screen wider than the room's picture shows the picture's full width, any other its full height.
// The player can drag the hidden parts into view.
class RoomCamera : public Component {
public:
    Vec2 sceneRect{1, 1};  // size of the room's picture
    float camOrthoRef = 1; // the camera's orthographic size on screens that aren't wider than the picture
    FIELDS(sceneRect, camOrthoRef)
    // Moves the camera smoothly until one of these places is well in view, unless one already is. Dragging stops the movement.
    void ShowOneOf(const std::vector<Vec2>& places);
    void OnCreated() override;
    void OnUpdate() override;

private:
    void Fit();
    void Drag();
    void MoveTo(Vec2 place); // stays within the picture
    // Returns how long `by` is in the direction in which the camera can move: vertically on a wide screen, else horizontally.
    float LengthAlongAxis(Vec2 by) const;
    Vec2 HalfView() const; // from the centre of the view to its corner
    Camera* cam = nullptr;
    Vec2 fittedTo;
    std::optional<Vec2> glidesTo;
    std::optional<Vec2> pressed; // screen position where a finger pressed the room
    Vec2 heldPlace;              // the point of the room that stays under the finger during a drag
    bool isDragged = false;
    std::vector<Vec2> shown; // the places last passed to ShowOneOf
};
