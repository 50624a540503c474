#include "level/view/Match3Utils.h"
#include <cmath>
#include "engine/draw/Image.h"
#include "engine/draw/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Pointer.h"
#include "level/view/BoardPlace.h"
#include "match3/board/GameCore.h"

namespace Match3Utils {

Point WorldToGrid(Vec2 position) { return {static_cast<int>(std::lround(position.x)), -static_cast<int>(std::lround(position.y))}; }

Vec2 GridToScreen(Point pos) {
    const Camera* camera = Camera::Main();
    return camera ? Vec2(camera->WorldToScreen(GridToWorld(pos))) : Vec2{};
}

int Match3LayerMask() {
    static const int mask = Layers::Mask("Match3Raycast");
    return mask;
}
Point GetGridPosByMousePos(Vec2 pointer) {
    const Camera* camera = Camera::Main();
    if (!camera) return Point::NaN();
    const BoxCollider::Hit hit = BoxCollider::Raycast(*camera, pointer, -Depth::camera, Match3LayerMask());
    return hit.collider ? WorldToGrid(hit.point) : Point::NaN();
}
Point GetGridPosByMousePosOutsideGrid() {
    const Camera* camera = Camera::Main();
    return camera ? WorldToGrid(camera->ScreenToWorld(Pointer::Position())) : Point::NaN();
}

float Along(std::initializer_list<Vec2> curve, float t) {
    const Vec2* last = curve.begin();
    for (auto& point : curve) {
        if (point.x > t) return Lerp(last->y, point.y, (t - last->x) / (point.x - last->x));
        last = &point;
    }
    return last->y;
}

}

static float zoomedOut = 0;
void Match3Camera::ZoomOut(float by) { zoomedOut += by; }
void Match3Camera::OnUpdate() {
    if (GameCore::IsMatch3()) zoom = Screen::ZoomFor(BoardPlace::Of(GameCore::Instance().Grid).room);
    object->Need<Camera>().orthographicSize = std::max(Screen::Size().y / 2 / SpriteRenderer::pixelsPerUnit / zoom + zoomedOut, 0.5f);
}
