#include "expeditions/PlayerMovementCtl.h"
#include "engine/Clock.h"
#include "engine/draw/Camera.h"
#include "expeditions/GridCtl.h"

void PlayerMovementCtl::StandAt(Vec2 place) {
    transform->SetPosition(Vec3(place));
    for (auto* picture : object->GetAllInChildren<SpriteRenderer>()) picture->sortingOrder = GridCtl::OrderAt(transform->LocalPosition().y);
}
void PlayerMovementCtl::OnUpdate() {
    if (!moveTo) return;
    const Vec2 here = transform->Position();
    Vec2 way = *moveTo - here;
    if (way.Length() > 1) way = way * (1 / way.Length());
    StandAt(here + way * (movementSpeed * Clock::FrameTime()));
    if (steps) steps->SetBool("walks", way.Length() > 0.1f);
}

void ExpeditionGround::OnPointerClick(PointerEvent& event) {
    const Vec2 place = Camera::Main()->ScreenToWorld(event.position);
    if (grid->player && grid->IsOpenAt(place)) grid->player->SetMoveTo(place);
    EventSystemListener::OnPointerClick(event);
}
