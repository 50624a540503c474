#include "ui/helpers/SceneHelpers.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Layout.h"
#include "foundation/CollectionUtils.h"
#include "foundation/encoding/Base64.h"
#include "player/state/Constants.h"
#include "ui/helpers/ResourcesHelper.h"

namespace TransformExtensions {

Transform& GetTransform(const Transform* trans, std::string_view relativePath) {
    if (!trans) throw ArgumentError("Value cannot be null: trans");
    if (relativePath.empty()) throw ArgumentError("GetTransform has empty path.");
    if (SceneObject* found = trans->object->Find(relativePath)) return *found->transform;
    throw Error(fmt::format("Wrong hierarchy of Transform \"{}\". Can't get child: \"{}\"", trans->object->name, relativePath));
}
std::vector<Transform*> GetChildrenFirstLevel(const Transform& transform) { return transform.Children(); }
void RemoveChildren(const Transform& holder, const std::vector<const SceneObject*>& excludeList) {
    for (Transform* child : GetChildrenFirstLevel(holder)) {
        if (Contains(excludeList, child->object)) continue;
        child->object->SetActive(false); // destroyed only at the end of the frame; until then, it would still take space
        child->object->Destroy();
    }
}
std::string GetSceneObjectPathNavStyle(const Transform& transform) {
    const std::string& own = transform.object->name;
    return transform.Parent() ? GetSceneObjectPathNavStyle(*transform.Parent()) + " > " + own : own;
}

}

template<class T> static T& Able(const SceneObject& go, const char* failMessage) {
    if (T* found = go.Get<T>()) return *found;
    throw Error(failMessage + go.name);
}
static PooledObject& Pooled(const SceneObject& go) { return Able<PooledObject>(go, "Trying to return to cache NOT reusable object: "); }
void SceneObjectExtensions::ReturnToCache(const SceneObject& go) { Pooled(go).ReturnToCache(); }
void SceneObjectExtensions::ReturnToCacheWithDelay(const SceneObject& go, float delay) { Pooled(go).ReturnToCacheWithDelay(delay); }
void SceneObjectExtensions::PlayReusableFx(const SceneObject& go) {
    Able<PlayableFx>(go, "Trying to Play Reusable FX but it is NOT reusable FX: ").Play();
}

namespace CameraExtensions {

static float Narrowness() {
    const Vec2 screen = Screen::Size();
    return std::min(screen.x, screen.y) / std::max(screen.x, screen.y);
}
float CalculateOrtographicSize(float width) { return Narrowness() * width * 0.5f; }
Vec2 GetOrthoSize(const Camera& cam) {
    const float height = 2 * cam.orthographicSize;
    return {Narrowness() * height, height};
}
Rect OrthographicBounds(const Camera& camera) {
    const Vec2 screen = Screen::Size();
    const Vec2 size{screen.x / screen.y * 2 * camera.orthographicSize, 2 * camera.orthographicSize};
    const Vec2 corner = Vec2(camera.transform->Position()) - size / 2;
    return {corner.x, corner.y, size.x, size.y};
}

}

static Vec3 OnUiPlane(Vec2 screenPoint) { return {screenPoint.x, screenPoint.y, Constants::UiCameraDistance}; }
Vec3 UIUtils::WorldToUIPosition(Vec3 worldPos) {
    const Camera* camera = Camera::Main();
    if (!camera) throw InvalidOperationError("The scene has no main camera");
    return OnUiPlane(camera->WorldToScreen(worldPos));
}
Vec3 UIUtils::GetUIPositionPercent(float xPerc, float yPerc) { return OnUiPlane(Screen::Size() * Vec2{xPerc, yPerc}); }

void LayoutUtils::ForceRebuildLayoutImmediateReverse(Transform& layoutLeaf) {
    for (Transform* t = &layoutLeaf; t; t = t->Parent())
        if (auto* rect = dynamic_cast<RectTransform*>(t); rect && t->object->Get<LayoutGroup>()) Layout::RebuildNow(*rect);
}

namespace ImageUtils {

std::string TakeScreenshot(const Camera& camera, int width, int height, int layerMask) {
    return EncodeJpg(SceneDrawing::DrawCamera(camera, width, height, layerMask));
}
std::string SpriteToJpg(const Sprite& inputSprite) { return EncodeJpg(inputSprite.Read()); }

std::string JpgToBase64(std::string_view bytes) { return "data:image/jpeg;base64," + ToBase64(bytes); }

}

const Sprite* FindLargeIcon(const std::string& path) {
    const Sprite* usual = ResourcesHelper::LoadSprite(path).sprite;
    const Sprite* large = usual ? Sprite::Find(usual->name + "-large") : nullptr;
    return large ? large : usual;
}
