#pragma once
#include <string>
#include <vector>
#include <fmt/format.h>
#include "engine/draw/Camera.h"
#include "engine/draw/Label.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"

// Small operations on scene objects that many screens need. The functions that search for something never return null: they throw an
// error that names the place in the broken template.

namespace TransformExtensions {

Transform& GetTransform(const Transform* trans, std::string_view relativePath); // "gem/lock"; also finds hidden objects
std::vector<Transform*> GetChildrenFirstLevel(const Transform& transform);
void RemoveChildren(const Transform& holder, const std::vector<const SceneObject*>& excludeList = {});
std::string GetSceneObjectPathNavStyle(const Transform& transform); // "Town > Popups > BankPopup"

template<class T> T& GetComponentInChild(const Transform& trans, std::string_view relativePath) {
    if (T* found = GetTransform(&trans, relativePath).object->Get<T>()) return *found;
    throw Error(fmt::format("Child \"{}\" of transform \"{}\" has no component of {}.", relativePath, trans.object->name, TypeName<T>()));
}
template<class T> T& GetComponentSafe(const SceneObject& go) {
    if (T* found = go.Get<T>()) return *found;
    throw Error(fmt::format(" Can't get component: {} on Transform: {}", TypeName<T>(), go.name));
}

}

// An object that returns to its pool instead of being destroyed.
struct PooledObject {
    virtual ~PooledObject() = default;
    virtual void ReturnToCache() = 0;
    virtual void ReturnToCacheWithDelay(float delay) = 0;
};
struct PlayableFx {
    virtual ~PlayableFx() = default;
    virtual void Play() = 0;
};

namespace SceneObjectExtensions {
void ReturnToCache(const SceneObject& go);
void ReturnToCacheWithDelay(const SceneObject& go, float delay);
void PlayReusableFx(const SceneObject& go);
}

// Sizes in world units.
namespace CameraExtensions {
float CalculateOrtographicSize(float width); // the camera's size at which a landscape screen shows this width of the world
Vec2 GetOrthoSize(const Camera& cam);
Rect OrthographicBounds(const Camera& camera);
}

namespace UIUtils {
// Positions on the UI's plane, in the game's pixels.
Vec3 WorldToUIPosition(Vec3 worldPos);               // where the main camera shows this point of the world
Vec3 GetUIPositionPercent(float xPerc, float yPerc); // 0.5, 0.5: the middle

// Converts 0xRRGGBB to an opaque colour; the highest byte is ignored.
constexpr Color Int2Color(uint32_t color) {
    return {static_cast<float>(color >> 16 & 0xFF) / 255, static_cast<float>(color >> 8 & 0xFF) / 255,
            static_cast<float>(color & 0xFF) / 255, 1};
}
}

namespace LayoutUtils {
// Rebuilds the layouts from a leaf upwards, so that an outer group finds the sizes of the inner ones.
void ForceRebuildLayoutImmediateReverse(Transform& layoutLeaf);
}

namespace ImageUtils {
std::string TakeScreenshot(const Camera& camera, int width, int height, int layerMask); // JPG
std::string SpriteToJpg(const Sprite& inputSprite);
std::string JpgToBase64(std::string_view bytes); // as a data URL
}

// The icon of a goal or an item for places that show it large: "bomb-large" instead of "bomb", if there is one.
const Sprite* FindLargeIcon(const std::string& path);
