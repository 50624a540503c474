#pragma once
#include "engine/motion/Animator.h"
#include "ui/events/EventSystemListener.h"

class Camera;
class GridCtl;

// Moves the explorer across the map. She slows down as she arrives.
class PlayerMovementCtl : public Component {
public:
    float movementSpeed = 1;  // units per second
    Optional<Animator> steps; // its flag "walks" is true while the explorer is walking
    FIELDS(movementSpeed, steps)
    void StandAt(Vec2 place);
    void SetMoveTo(Vec2 point) { moveTo = point; }
    void OnUpdate() override;

private:
    std::optional<Vec2> moveTo;
};

// The ground of the map. A tap on it sends the explorer there, as far as the way is open. If the window is too small to show the whole box
// collider, the view can be dragged.
class ExpeditionGround : public EventSystemListener {
public:
    Ref<GridCtl> grid;
    FIELDS_ON(EventSystemListener, grid)
    void OnStarted() override;
    void OnUpdate() override {
        if (camera) MoveView({}); // the window's size may have changed
    }
    void OnPointerClick(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

private:
    void MoveView(Vec2 offset); // keeps the view within the box collider
    Ref<Camera> camera;
};
