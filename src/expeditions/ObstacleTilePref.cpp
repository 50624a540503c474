#include "expeditions/ObstacleTilePref.h"
#include "engine/draw/SceneDrawing.h"
#include "expeditions/GridCtl.h"
#include "ui/helpers/SceneHelpers.h"

bool ObstacleTilePref::IsSeenAt(Vec2 screenPoint) const { return SceneDrawing::IsSolidAt(object->Need<SpriteRenderer>(), screenPoint); }

void ObstacleTilePref::OnPointerClick(PointerEvent& event) {
    auto* seen = UIEventUtils::SeenAt<ObstacleTilePref>(event.position);
    if (seen && seen->interactable && UIEventUtils::IsSimpleClick(event)) grid->OnObstacleClick(*seen);
    else EventSystemListener::OnPointerClick(event);
}
Vec2 ObstacleTilePref::Top() const {
    const Rect picture = object->Need<SpriteRenderer>().Bounds();
    return transform->WorldPoint({0, picture.Top()}) + Vec2{0, (tile->popupPivotY - 1) * 0.5f};
}

ObstaclePopup& ObstaclePopup::InitAndShow(ObstacleTilePref& obstacle) {
    tilePref = &obstacle;
    text->SetText(std::to_string(obstacle.tile->health));
    OnUpdate();
    Initialized();
    Show();
    return *this;
}
void ObstaclePopup::OnUpdate() {
    if (tilePref) popup->SetPosition(UIUtils::WorldToUIPosition(Vec3(tilePref->Top())));
}
