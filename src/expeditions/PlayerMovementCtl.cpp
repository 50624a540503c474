#include "expeditions/PlayerMovementCtl.h"
#include "engine/Clock.h"
#include "engine/draw/Camera.h"
#include "expeditions/GridCtl.h"
#include "foundation/Requirements.h"
#include "ui/helpers/SceneHelpers.h"

void PlayerMovementCtl::StandAt(Vec2 place) {
    transform->SetPosition(Vec3(place));
    for (auto* picture : object->GetAllInChildren<SpriteRenderer>()) picture->sortingOrder = GridCtl::OrderAt(transform->LocalPosition().y);
}
void PlayerMovementCtl::OnUpdate() {
    if (!moveTo) return;
    const Vec2 here = transform->Position();
    Vec2 direction = *moveTo - here;
    if (direction.Length() > 1) direction = direction * (1 / direction.Length());
    StandAt(here + direction * (movementSpeed * Clock::FrameTime()));
    if (steps) steps->SetBool("walks", direction.Length() > 0.1f);
}

void ExpeditionGround::OnStarted() {
    camera = Requirements::RequireNotNull(Camera::Main(), "Camera not found");
    if (grid->player) MoveView(grid->player->transform->Position() - camera->transform->Position());
}
void ExpeditionGround::OnPointerClick(PointerEvent& event) {
    if (UIEventUtils::IsSimpleClick(event)) grid->Walk(camera->ScreenToWorld(event.position));
    EventSystemListener::OnPointerClick(event);
}
void ExpeditionGround::OnDrag(PointerEvent& event) {
    MoveView(camera->ScreenToWorld(event.position - event.delta) - camera->ScreenToWorld(event.position));
    EventSystemListener::OnDrag(event);
}
void ExpeditionGround::MoveView(Vec2 offset) {
    Transform& view = *camera->transform;
    const auto& box = object->Need<BoxCollider>();
    const Rect seen = CameraExtensions::OrthographicBounds(*camera);
    const Vec2 middle = transform->Position() + box.offset, place = view.Position() + offset;
    const Vec2 most{std::max(0.0f, (box.size.x - seen.width) / 2), std::max(0.0f, (box.size.y - seen.height) / 2)};
    view.SetPosition({std::clamp(place.x, middle.x - most.x, middle.x + most.x), std::clamp(place.y, middle.y - most.y, middle.y + most.y),
                      view.WorldZ()});
}
