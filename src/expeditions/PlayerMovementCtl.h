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

// The ground of the map: who taps it sends her there, as far as it is open.
class ExpeditionGround : public EventSystemListener {
public:
    Ref<GridCtl> grid;
    FIELDS_ON(EventSystemListener, grid)
    void OnPointerClick(PointerEvent& event) override;
};
