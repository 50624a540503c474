#include "rooms/RoomCamera.h"
#include "engine/Clock.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Pointer.h"
#include "rooms/ActionPopup.h"

void RoomCamera::OnCreated() {
    cam = object->Get<Camera>();
    if (!cam) throw NullReferenceError("camera is null");
    Fit();
}
void RoomCamera::OnUpdate() {
    if (fittedTo != Screen::Size()) {
        Fit();
        ShowOneOf(shown);
        if (glidesTo) MoveTo(*std::exchange(glidesTo, std::nullopt));
    }
    Drag();
    if (!glidesTo || pressed) return;
    const float left = (*glidesTo - transform->Position().x) * std::pow(0.9f, 60 * Clock::FrameTime());
    MoveTo(*glidesTo - left);
    if (std::abs(left) < 0.01f) glidesTo.reset();
}
void RoomCamera::Fit() {
    fittedTo = Screen::Size();
    cam->orthographicSize = camOrthoRef * std::min(1.0f, (sceneRect.x / sceneRect.y) / (fittedTo.x / fittedTo.y));
    MoveTo(transform->Position().x);
}

float RoomCamera::HalfView() const { return cam->orthographicSize * fittedTo.x / fittedTo.y; }
void RoomCamera::MoveTo(float x) {
    const float most = std::max(0.0f, camOrthoRef * sceneRect.x / sceneRect.y - HalfView());
    transform->SetPosition({std::clamp(x, -most, most), transform->Position().y, transform->WorldZ()});
}

static bool IsOnRing(Vec2 finger) {
    const auto hits = Pointer::HitsAt(finger);
    const SceneObject* taker = hits.empty() ? nullptr : Pointer::HandlerFor<PointerClickHandler>(hits[0]->object);
    return taker && taker->Get<ActionPopupIcon>();
}
void RoomCamera::Drag() {
    constexpr float threshold = 16;                     // pixels, as everywhere
    const Vec2 finger = Pointer::Position();
    if (Pointer::WentDown()) {
        isDragged = false;
        pressed = Pointer::IsOverUi() ? std::nullopt : std::optional(finger);
        if (IsOnRing(finger)) glidesTo.reset();         // it mustn't slip away; a second tap on OK or a bubble stops nothing
        heldPlace = cam->ScreenToWorld(finger).x;
    } else if (!Pointer::IsDown()) {
        pressed.reset();
    }
    isDragged = isDragged || (pressed && std::abs(finger.x - pressed->x) > threshold);
    if (!pressed || !isDragged) return;
    glidesTo.reset();
    MoveTo(transform->Position().x + heldPlace - cam->ScreenToWorld(finger).x);
}

void RoomCamera::ShowOneOf(const std::vector<Vec2>& places) {
    shown = places;
    const float at = transform->Position().x, well = 0.75f * HalfView();
    if (places.empty() || std::ranges::any_of(places, [&](Vec2 place) { return std::abs(place.x - at) < well; })) return;
    glidesTo = std::ranges::min(places, {}, [&](Vec2 place) { return std::abs(place.x - at); }).x;
}
