#include "town/scene/DragZoom2dCamera.h"
#include "engine/Clock.h"
#include "engine/draw/Screen.h"
#include "engine/scene/RectTransform.h"
#include "foundation/CollectionUtils.h"
#include "ui/helpers/SceneHelpers.h"

void Fingers::OnPointerDown(const PointerEvent& event) {
    if (!Contains(all, event.pointer, &Finger::pointer)) all.push_back({event.pointer, event.position, event.position});
}
void Fingers::OnDrag(const PointerEvent& event) {
    auto finger = std::ranges::find(all, event.pointer, &Finger::pointer);
    if (finger != all.end()) finger->now = event.position;
}
void Fingers::OnPointerUp(const PointerEvent& event) {
    std::erase_if(all, [&](auto& finger) { return finger.pointer == event.pointer; });
}
bool Fingers::HaveMoved() const {
    return std::ranges::any_of(all, [](auto& finger) { return finger.before != finger.now; });
}
void Fingers::NextFrame() {
    for (auto& finger : all) finger.before = finger.now;
}

// ---- the map's limits

Rect DragZoom2dCamera::GetMapBounds() const {
    if (auto* box = object->Get<BoxCollider>()) {
        const Vec2 middle = transform->WorldPoint(box->offset), size = box->size * Vec2(transform->LocalScale());
        return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
    }
    Vec2 middle, size{25, 25};
    if (auto* rect = CastTo<RectTransform>(*transform)) {
        middle = {0.5f, 0.5f};
        size = rect->LocalRect().Size();
    }
    return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
}

static float Aspect() { return Screen::Size().x / Screen::Size().y; }

// Along an axis where the view is larger than the map, the view is centred.
Vec2 DragZoom2dCamera::Restricted(Vec2 place, float border, float size) const {
    auto within = [&](float at, float from, float length, float half) {
        const float low = from + half - border, high = from + length - half + border;
        return low > high ? (low + high) / 2 : std::clamp(at, low, high);
    };
    return {within(place.x, mapBounds.x, mapBounds.width, size * Aspect()), within(place.y, mapBounds.y, mapBounds.height, size)};
}
float DragZoom2dCamera::RestSize() const {
    constexpr float leastWidth = 12; // two houses
    return std::max(startZoomSize, leastWidth / 2 / Aspect());
}
float DragZoom2dCamera::LargestSize() const {
    return std::min(mapBounds.height / 2 + softBorderWidth, (mapBounds.width / 2 + softBorderWidth) / Aspect());
}

void DragZoom2dCamera::Initialize() {
    mapBounds = GetMapBounds();
    if (startZoomSize <= 0) {
        const Vec2 farthest = mapBounds.Center() + (mapBounds.Size() - CameraExtensions::OrthographicBounds(*camera).Size()) / 2;
        startZoomSize = CameraExtensions::CalculateOrtographicSize(std::max(farthest.x, farthest.y));
    }
    camera->orthographicSize = restSize = RestSize();
    Reset();
}

// ---- moving

void DragZoom2dCamera::Approach(Vec2 place, float speed) {
    SetPosition(Position() + (place - Position()) * std::clamp(Clock::FrameTime() * speed, 0.0f, 1.0f));
}

void DragZoom2dCamera::PanTo(float x, float y, std::function<void()> onComplete, bool instant) {
    const auto waiting = std::exchange(onCompletePanTo, nullptr);
    panToPos = Vec2{x, y};
    if (instant) {
        FollowWindow();
        SetPosition(Restricted(*panToPos, 0, camera->orthographicSize));
        panToPos.reset();
    } else {
        onCompletePanTo = std::move(onComplete);
    }
    if (waiting) waiting();
    if (instant && onComplete) onComplete();
}
void DragZoom2dCamera::FinishPan() {
    panToPos.reset();
    if (const auto waiting = std::exchange(onCompletePanTo, nullptr)) waiting();
}

void DragZoom2dCamera::SetTakesDrags(bool value) {
    takesDrags = value;
    if (value) { // returns to rest if the window was turned in the meantime
        startZoomOut = startZoomOut || std::abs(camera->orthographicSize - std::min(RestSize(), LargestSize())) > 0.01f;
        return;
    }
    fingers.Clear();
    fitToBounds = startZoomOut = isZooming = false;
}

// After the window was turned, shows as much of the map as such a window shows at rest. The camera keeps its place between the map's middle
// and edge, so that houses at the lower edge stay visible in a lower view.
void DragZoom2dCamera::FollowWindow() {
    const float before = std::exchange(restSize, RestSize());
    if (before == restSize || wantedSize != before) return;
    // How far a view of this size can move from the middle.
    auto farthest = [&](float size) { return std::max(mapBounds.height / 2 - size, softBorderWidth); };
    const float middle = mapBounds.Center().y;
    SetPosition({Position().x, middle + (Position().y - middle) * farthest(restSize) / farthest(before)});
    camera->orthographicSize = wantedSize = restSize;
}

void DragZoom2dCamera::OnLateUpdate() {
    FollowWindow();
    if (panToPos) {
        // The place is limited again in each frame, because the window's shape may have changed.
        const Vec2 place = Restricted(*panToPos, 0, std::min(camera->orthographicSize, LargestSize()));
        Approach(place, panToSpeed);
        if ((Position() - place).Length() <= panToFinishDistance) FinishPan();
    } else if (fingers.IsPressed()) {
        if (fingers.FingerCountPressed() == 2 && fingers.HaveMoved()) Pinch();
    } else {
        if (startZoomOut) {
            const float left = (restSize - camera->orthographicSize) * std::pow(1 - zoomOutSpeed, Clock::FrameTime() * 60);
            startZoomOut = std::abs(left) > 0.001f;
            camera->orthographicSize = startZoomOut ? restSize - left : restSize;
            fitToBounds = true;
        }
        if (fitToBounds) FitToBounds();
    }
    fingers.NextFrame();
    // Nothing beyond the map's picture is ever visible, whatever moves the camera and whatever shape the window has. If a wide window
    // has reduced the camera's size, the wanted size returns as soon as it fits again.
    if (camera->orthographicSize != shownSize) wantedSize = camera->orthographicSize;
    camera->orthographicSize = shownSize = std::min(wantedSize, LargestSize());
    SetPosition(Restricted(Position(), softBorderWidth, camera->orthographicSize));
}

void DragZoom2dCamera::FitToBounds() {
    const Vec2 inside = Restricted(Position(), 0, camera->orthographicSize);
    if ((inside - Position()).Length() < 1e-5f) fitToBounds = false;
    else Approach(inside, fitBoundsSpeed);
}

// ---- fingers

void DragZoom2dCamera::OnPointerDown(PointerEvent& event) {
    if (panToPos || !takesDrags) return;
    const Vec2 place = WorldPoint(event.position);
    fingers.OnPointerDown(event);
    if (fingers.FingerCountPressed() == 1) prevPosition = place;
    else if (fingers.FingerCountPressed() == 2) prevPosition = (prevPosition + place) / 2;
}

void DragZoom2dCamera::OnDrag(PointerEvent& event) {
    if (panToPos || !takesDrags || !fingers.IsPressed()) return;
    if (!IsCanDragOver(event.hit ? event.hit->object : object)) return OnPointerUp(event);
    if (fingers.FingerCountPressed() > 1) return fingers.OnDrag(event); // Pinch() handles two fingers
    // A drag begins only after some distance. The map doesn't make up for it, because it would jump.
    if (fingers.Position(0) == event.pressPosition) prevPosition = WorldPoint(event.position - event.delta);
    fingers.OnDrag(event);
    Drag(prevPosition - WorldPoint(event.position));
}

// Moves the camera so that the map follows the finger. prevPosition is the point of the map that stays under the finger. When the
// camera has reached a limit, the finger slips over the map: prevPosition moves a tenth of the way to the finger with each call.
void DragZoom2dCamera::Drag(Vec2 delta) {
    const Vec2 wanted = Position() + delta, allowed = Restricted(wanted, softBorderWidth, camera->orthographicSize);
    if (allowed.x != wanted.x) prevPosition.x -= delta.x * 0.1f;
    if (allowed.y != wanted.y) prevPosition.y -= delta.y * 0.1f;
    SetPosition(allowed);
}

// Handles the movements of both fingers in a frame together. Handled one after the other, they would look like a drag.
void DragZoom2dCamera::Pinch() {
    Drag(prevPosition - WorldPoint((fingers.Position(0) + fingers.Position(1)) / 2));
    const float closer = fingers.Closer();
    if (std::abs(closer) < 0.01f || fingers.Drift() > std::abs(closer)) return;
    isZooming = true;
    Zoom(closer / 60 * zoomInSpeed);
}
void DragZoom2dCamera::Zoom(float delta) {
    camera->orthographicSize = std::clamp(camera->orthographicSize + delta, 0.5f * restSize, 1.2f * restSize);
}

void DragZoom2dCamera::OnPointerUp(PointerEvent& event) {
    fingers.OnPointerUp(event);
    if (!fingers.IsPressed()) Reset();
    else if (fingers.FingerCountPressed() == 1) prevPosition = WorldPoint(fingers.Position(0));
}
void DragZoom2dCamera::Reset() {
    fitToBounds = true;
    startZoomOut = startZoomOut || isZooming;
    isZooming = false;
}
