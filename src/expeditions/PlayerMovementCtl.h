#pragma once
#include "engine/motion/Animator.h"
#include "ui/events/EventSystemListener.h"

class GridCtl;

// Walks the explorer over the map. She slows down as she arrives.
class PlayerMovementCtl : public Component {
public:
    float movementSpeed = 1;                            // units in a second
    Optional<Animator> steps;                           // knows "walks"
    FIELDS(movementSpeed, steps)
    void StandAt(Vec2 place);
    void SetMoveTo(Vec2 point) { moveTo = point; }
    void OnUpdate() override;

private:
    std::optional<Vec2> moveTo;
};

// The ground of the map: who taps it sends her there, as far as it is open. Where the window is too narrow for all of its box, a
// finger drags the view.
class ExpeditionGround : public EventSystemListener {
public:
    Ref<GridCtl> grid;
    FIELDS_ON(EventSystemListener, grid)
    void OnStarted() override;
    void OnUpdate() override { MoveView({}); }          // the window may have changed
    void OnPointerClick(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

private:
    void MoveView(Vec2 way);                            // never beyond the box
};
