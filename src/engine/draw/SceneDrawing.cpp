#include "engine/draw/SceneDrawing.h"
#include <SDL.h>
#include <cmath>
#include <ranges>
#include "engine/EngineLog.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Font.h"
#include "engine/draw/Image.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "engine/overlay/GuiPaint.h"
#include "engine/scene/World.h"

// ---- drawables, canvases, cameras and boxes

Rect Drawable::Bounds() const {
    auto* rect = CastTo<RectTransform>(*transform);
    return rect ? rect->LocalRect() : Rect();
}
bool Drawable::Hits(Vec2 worldPoint) const {
    const Matrix& m = transform->ToWorld();
    return m.a * m.d != m.b * m.c && Bounds().Contains(m.Inverse() * worldPoint);
}

void Canvas::SetCamera(Camera* newCamera, float distance) {
    mode = Mode::onCamera;
    camera = newCamera;
    planeDistance = distance;
}
bool Canvas::IsTopmost() const { return !transform->Parent() || !transform->Parent()->object->GetInParents<Canvas>(true); }
void Canvas::FitToScreen() {
    auto* rect = CastTo<RectTransform>(*transform);
    if (!rect || !IsTopmost()) return;
    if (rect->Pivot() != Vec2{0, 0} || rect->AnchorMin() != Vec2{0, 0} || rect->AnchorMax() != Vec2{0, 0}) {
        rect->SetPivot({0, 0});
        rect->SetAnchors({0, 0}, {0, 0});
    }
    if (rect->LocalPosition() != Vec3{}) rect->SetLocalPosition({});
    // Contents that are much higher than the screen shrink to its height, for example if they were laid out for a higher window.
    // Contents that are only a little too high keep their size and may touch the screen's edges. Smaller contents may grow.
    constexpr float tooHigh = 0.9f;
    const Vec2 screen = Screen::Size();
    const float fits = room == Vec2() ? 1 : screen.y / room.y;
    const float zoom = room == Vec2() ? 1 : fits < tooHigh ? fits : Screen::ZoomFor(room);
    if (rect->LocalScale().x != zoom) rect->SetLocalScale(zoom);
    rect->SetSizeDelta(screen / zoom);
}

void Canvas::DrawAsLargeAs(const Transform& other) {
    for (const Transform* t = &other; t; t = t->Parent())
        if (auto* canvas = t->object->Get<Canvas>(); canvas && canvas->IsTopmost()) room = canvas->room;
    FitToScreen();
}

CanvasGroup::Inherited CanvasGroup::At(const Transform* object) {
    Inherited all;
    for (const Transform* t = object; t; t = t->Parent()) {
        auto* group = t->object->Get<CanvasGroup>();
        if (!group || !group->IsEnabled()) continue;
        all.alpha *= group->alpha;
        all.interactable = all.interactable && group->interactable;
        all.blocksRaycasts = all.blocksRaycasts && group->blocksRaycasts;
        if (group->ignoreParentGroups) break;
    }
    return all;
}

Camera* Camera::Main() {
    Camera* first = nullptr;
    for (Camera* camera : World::FindAll<Camera>()) {
        if (camera->object->tag == "MainCamera") return camera;
        if (!first) first = camera;
    }
    return first;
}
Matrix Camera::ToScreen() const {
    Vec2 screen = Screen::Size();
    float k = screen.y / (2 * orthographicSize);
    Matrix view = Matrix::Of(transform->Position(), transform->Angle(), {1, 1}).Inverse();
    return Matrix{k, 0, 0, k, screen.x / 2, screen.y / 2} * view;
}
Vec3 Camera::WorldToScreen(Vec3 world) const { return {ToScreen() * Vec2(world), world.z - transform->WorldZ()}; }
Vec3 Camera::ScreenToWorld(Vec3 screen) const { return {ToScreen().Inverse() * Vec2(screen), screen.z + transform->WorldZ()}; }

bool BoxCollider::Contains(Vec2 worldPoint) const {
    return Rect{offset.x - size.x / 2, offset.y - size.y / 2, size.x, size.y}.Contains(transform->LocalPoint(worldPoint));
}
BoxCollider::Hit BoxCollider::Raycast(const Camera& camera, Vec2 screenPoint, float distance, int layers) {
    Vec2 point = camera.ScreenToWorld(screenPoint);
    Hit nearest;
    float nearestZ = camera.transform->WorldZ() + distance;
    for (BoxCollider* box : World::FindAll<BoxCollider>()) {
        if (!box->IsEnabled() || !(layers >> box->object->layer & 1)) continue;
        float z = box->transform->WorldZ() + box->z;
        if (z > nearestZ || z < camera.transform->WorldZ()) continue;
        if (!box->Contains(point)) continue;
        nearest = {box, {point, z}};
        nearestZ = z;
    }
    return nearest;
}

// ---- the frame

namespace {

// A unit of the drawing order: a drawable in the world, or a whole canvas.
struct Item {
    Canvas* canvas = nullptr;
    Drawable* drawable = nullptr;
    int order = 0, layer = 0;
    float z = 0;
};

struct Gathered {
    std::vector<Camera*> cameras;
    std::vector<Item> world, onTop;
    std::vector<SpriteMask*> masks;
};

// `top` is the outermost canvas around this one, or the canvas itself. Its camera applies to all canvases inside.
void AddCanvas(Canvas& canvas, const Canvas& top, Gathered& all) {
    if (&canvas == &top) canvas.FitToScreen();
    Item item{&canvas, nullptr, canvas.sortingOrder, canvas.object->layer, 0};
    const bool isInWorld = top.mode == Canvas::Mode::onCamera && top.camera;
    if (isInWorld) item.z = top.camera->transform->WorldZ() + top.planeDistance;
    (isInWorld ? all.world : all.onTop).push_back(item);
}

// Objects below a canvas are drawn together with it, except canvases that have an order of their own.
void Gather(SceneObject& object, Canvas* inside, Gathered& all) {
    if (!object.IsActive()) return;
    for (auto& component : object.Components()) {
        if (!component->IsEnabled()) continue;
        if (auto* drawable = CastTo<Drawable>(*component)) {
            if (!inside) all.world.push_back({nullptr, drawable, drawable->sortingOrder, object.layer, object.transform->WorldZ()});
        } else if (auto* canvas = CastTo<Canvas>(*component)) {
            const bool isTop = !inside;
            if (isTop) inside = canvas;
            if (isTop || canvas->overrideSorting) AddCanvas(*canvas, *inside, all);
        } else if (auto* camera = CastTo<Camera>(*component)) {
            all.cameras.push_back(camera);
        } else if (auto* mask = CastTo<SpriteMask>(*component)) {
            all.masks.push_back(mask);
        }
    }
    for (Transform* child : object.transform->Children()) Gather(*child->object, inside, all);
}

Gathered GatherAll() {
    Gathered all;
    for (Transform* root : World::Roots()) Gather(*root->object, nullptr, all);
    auto nearerLast = [](const Item& a, const Item& b) { return a.order != b.order ? a.order < b.order : a.z > b.z; };
    std::stable_sort(all.world.begin(), all.world.end(), nearerLast);
    std::stable_sort(all.onTop.begin(), all.onTop.end(), nearerLast);
    std::ranges::stable_sort(all.cameras, {}, &Camera::depth);
    return all;
}

Camera* CameraOf(const Canvas& canvas) {
    Canvas* top = const_cast<Canvas*>(&canvas);
    for (Transform* t = canvas.transform->Parent(); t; t = t->Parent())
        if (Canvas* above = t->object->Get<Canvas>()) top = above;
    return top->camera.get();
}

class Drawer {
public:
    Drawer(Painter& painter, Matrix screenToDevice) : painter(painter), screenToDevice(screenToDevice) {}

    void DrawOne(Drawable& drawable, const Matrix& worldToDevice) {
        painter.SetSpace(worldToDevice * drawable.transform->ToWorld());
        try {
            drawable.Draw(painter);
        } catch (...) {
            EngineLog::Error(drawable.Describe(), std::current_exception());
        }
    }

    void DrawCanvas(const Canvas& canvas) { DrawTree(*canvas.object, CanvasGroup::At(canvas.transform->Parent()).alpha, &canvas); }

    void DrawCamera(const Camera& camera, const std::vector<Item>& items, const std::vector<SpriteMask*>& masks, int layers) {
        Matrix worldToDevice = screenToDevice * camera.ToScreen();
        if (camera.background) {
            painter.SetSpace(screenToDevice);
            painter.Fill({0, 0, Screen::Size().x, Screen::Size().y}, *camera.background);
        }
        for (auto& item : items) {
            if (!(camera.cullingMask & layers & 1 << item.layer)) continue;
            if (item.canvas) {
                if (CameraOf(*item.canvas) == &camera) DrawCanvas(*item.canvas);
            } else if (item.drawable->maskInteraction == Drawable::Mask::none) {
                DrawOne(*item.drawable, worldToDevice);
            } else {
                DrawMasked(*item.drawable, worldToDevice, masks);
            }
        }
    }

private:
    void DrawMasked(Drawable& drawable, const Matrix& worldToDevice, const std::vector<SpriteMask*>& masks) {
        auto box = [&](SpriteMask* mask, bool outside) {
            return Painter::Clip::Box(worldToDevice * mask->transform->ToWorld(),
                                      {-mask->size.x / 2, -mask->size.y / 2, mask->size.x, mask->size.y}, outside);
        };
        if (drawable.maskInteraction == Drawable::Mask::outside) {
            for (auto* mask : masks) painter.PushClip(box(mask, true));
            DrawOne(drawable, worldToDevice);
            for (size_t i = 0; i < masks.size(); ++i) painter.PopClip();
        } else {
            for (auto* mask : masks) {
                painter.PushClip(box(mask, false));
                DrawOne(drawable, worldToDevice);
                painter.PopClip();
            }
        }
    }

    Painter::Clip ClipOf(const RectMask& mask) const {
        const Rect r = mask.GetRectTransform().LocalRect();
        const auto [top, right, bottom, left] = mask.padding;
        return Painter::Clip::Box(screenToDevice * mask.transform->ToWorld(),
                                  {r.x - left, r.y - bottom, r.width + left + right, r.height + top + bottom});
    }

    void DrawTree(SceneObject& object, float alpha, const Canvas* root) {
        if (!object.IsActive()) return;
        bool isMasked = false;
        for (auto& component : object.Components()) {
            if (!component->IsEnabled()) continue;
            if (auto* canvas = CastTo<Canvas>(*component)) {
                if (canvas != root && canvas->overrideSorting) return; // such a canvas is drawn separately, in its own order
            } else if (auto* group = CastTo<CanvasGroup>(*component)) {
                alpha = group->ignoreParentGroups ? group->alpha : alpha * group->alpha;
            } else if (auto* mask = CastTo<RectMask>(*component)) {
                painter.PushClip(ClipOf(*mask));
                isMasked = true;
            }
        }
        if (alpha > 0.002f) DrawVisible(object, alpha, root);
        if (isMasked) painter.PopClip();
    }

    void DrawVisible(SceneObject& object, float alpha, const Canvas* root) {
        painter.opacity = alpha;
        for (auto& component : object.Components())
            if (auto* drawable = CastTo<Drawable>(*component); drawable && drawable->IsEnabled()) DrawOne(*drawable, screenToDevice);
        for (Transform* child : object.transform->Children()) DrawTree(*child->object, alpha, root);
        painter.opacity = 1;
    }

    Painter& painter;
    Matrix screenToDevice;
};

// The game's pixels count from the lower left, device pixels from the upper left.
Matrix ToDevice(Vec2 deviceSize) {
    Vec2 screen = Screen::Size();
    return {deviceSize.x / screen.x, 0, 0, -deviceSize.y / screen.y, 0, deviceSize.y};
}

SceneDrawing::Counts lastFrame;

void DrawAll(Painter& painter, Vec2 deviceSize) {
    Drawer drawer(painter, ToDevice(deviceSize));
    Gathered all = GatherAll();
    for (Camera* camera : all.cameras) drawer.DrawCamera(*camera, all.world, all.masks, Layers::all);
    for (auto& item : all.onTop) drawer.DrawCanvas(*item.canvas);
    GuiPaint::Paint(painter);
}

template<class Draw> Pixels IntoPicture(int width, int height, Draw&& draw) {
    SDL_Renderer* renderer = Window::Renderer();
    if (!renderer) return {};
    Font::BeginFrame(false);
    Texture target(width, height, true);
    Vec2 before = Screen::DeviceSize();
    Screen::SetDeviceSize({static_cast<float>(width), static_cast<float>(height)});
    SDL_SetRenderTarget(renderer, target.handle);
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 0);
    SDL_RenderClear(renderer);
    draw();
    Pixels pixels(width, height);
    SDL_RenderReadPixels(renderer, nullptr, SDL_PIXELFORMAT_ABGR8888, pixels.bytes.data(), width * 4);
    SDL_SetRenderTarget(renderer, nullptr);
    Screen::SetDeviceSize(before);
    return pixels;
}

}

// While a player thinks about the next move, nothing on the board moves. The GPU, which takes most of a phone's battery, then rests.
bool SceneDrawing::Draw() {
    static Painter shown; // what the window shows
    Painter painter;
    Font::BeginFrame(true);
    DrawAll(painter, Screen::DeviceSize());
    if (!std::exchange(Window::isOutdated, false) && painter.HasSameAs(shown)) return false;
    if (SDL_Renderer* renderer = Window::Renderer()) {
        SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
        SDL_RenderClear(renderer);
    }
    painter.Flush();
    lastFrame = {painter.drawCalls, painter.triangles};
    shown = std::move(painter);
    return true;
}

Pixels SceneDrawing::DrawPicture(int width, int height) {
    return IntoPicture(width, height, [&] {
        Painter painter;
        DrawAll(painter, {static_cast<float>(width), static_cast<float>(height)});
        painter.Flush();
    });
}

Pixels SceneDrawing::DrawCamera(const Camera& camera, int width, int height, int layers) {
    return IntoPicture(width, height, [&] {
        Painter painter;
        Drawer drawer(painter, ToDevice({static_cast<float>(width), static_cast<float>(height)}));
        Gathered all = GatherAll();
        drawer.DrawCamera(camera, all.world, all.masks, layers);
        painter.Flush();
    });
}

SceneDrawing::Counts SceneDrawing::LastFrame() { return lastFrame; }

// ---- what the pointer hits

static void CollectHits(SceneObject& object, Vec2 point, const Canvas* root, bool blocks, std::vector<Drawable*>& found) {
    if (!object.IsActive()) return;
    for (auto& component : object.Components()) {
        if (!component->IsEnabled()) continue;
        if (auto* canvas = CastTo<Canvas>(*component); canvas && canvas != root && canvas->overrideSorting) return;
        if (auto* group = CastTo<CanvasGroup>(*component))
            blocks = group->ignoreParentGroups ? group->blocksRaycasts : blocks && group->blocksRaycasts;
        if (CastTo<RectMask>(*component) && !object.GetRectTransform().ContainsWorldPoint(point)) return;
    }
    if (blocks)
        for (auto& component : object.Components())
            if (auto* drawable = CastTo<Drawable>(*component);
                drawable && drawable->IsEnabled() && drawable->raycastTarget && drawable->Hits(point))
                found.push_back(drawable);
    for (Transform* child : object.transform->Children()) CollectHits(*child->object, point, root, blocks, found);
}

std::vector<Drawable*> SceneDrawing::HitsAt(Vec2 screenPoint) {
    Gathered all = GatherAll();
    std::vector<Drawable*> found;
    auto collect = [&](const Item& item) {
        if (item.canvas)
            CollectHits(*item.canvas->object, screenPoint, item.canvas, CanvasGroup::At(item.canvas->transform->Parent()).blocksRaycasts,
                        found);
    };
    for (Camera* camera : all.cameras)
        for (auto& item : all.world)
            if (item.canvas && CameraOf(*item.canvas) == camera) collect(item);
    for (auto& item : all.onTop) collect(item);
    std::ranges::reverse(found);
    return found;
}

static int DrawnOrder(const BoxCollider& box) {
    if (auto* own = box.object->Get<Drawable>()) return own->sortingOrder;
    const auto below = box.object->GetAllInChildren<Drawable>();
    return below.empty() ? 0 : std::ranges::max(below, {}, &Drawable::sortingOrder)->sortingOrder;
}

Rect SceneDrawing::ScreenRect(const BoxCollider& box) {
    const Vec2 low = Camera::Main()->WorldToScreen(box.transform->WorldPoint(box.offset - box.size / 2));
    const Vec2 high = Camera::Main()->WorldToScreen(box.transform->WorldPoint(box.offset + box.size / 2));
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}
bool SceneDrawing::IsSolidAt(const SpriteRenderer& picture, Vec2 screenPoint) {
    const Rect bounds = picture.Bounds();
    const Vec2 point = picture.transform->LocalPoint(Camera::Main()->ScreenToWorld(screenPoint));
    return picture.sprite->OpacityAt(Vec2{point.x - bounds.x, bounds.Top() - point.y} * picture.sprite->unit) > 0.3f;
}

std::vector<BoxCollider*> SceneDrawing::BoxesAt(Vec2 screenPoint) {
    struct Found {
        BoxCollider* box;
        float depth;
        int order;
        float z;
    };
    std::vector<Found> found;
    const std::vector<BoxCollider*> all = World::FindAll<BoxCollider>();
    if (all.empty()) return {};
    for (Camera* camera : World::FindAll<Camera>()) {
        if (!camera->IsEnabled()) continue;
        const Vec2 point = camera->ScreenToWorld(screenPoint);
        for (BoxCollider* box : all)
            if (box->IsEnabled() && camera->cullingMask >> box->object->layer & 1 && box->Contains(point))
                found.push_back({box, camera->depth, DrawnOrder(*box), box->transform->WorldZ() + box->z});
    }
    std::ranges::stable_sort(
        found, [](const Found& a, const Found& b) { return std::tuple(a.depth, a.order, b.z) < std::tuple(b.depth, b.order, a.z); });
    std::vector<BoxCollider*> boxes;
    for (auto& hit : found | std::views::reverse) boxes.push_back(hit.box);
    return boxes;
}
