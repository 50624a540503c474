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
    const Vec2 left = (*glidesTo - transform->Position()) * std::pow(0.9f, 60 * Clock::FrameTime());
    MoveTo(*glidesTo - left);
    if (LengthAlongAxis(left) < 0.01f) glidesTo.reset();
}
void RoomCamera::Fit() {
    fittedTo = Screen::Size();
    cam->orthographicSize = camOrthoRef * std::min(1.0f, (sceneRect.x / sceneRect.y) / (fittedTo.x / fittedTo.y));
    // From the middle, a screen of the usual width shows all the furniture.
    const bool showsAll = fittedTo.x * Screen::smallest.y >= fittedTo.y * Screen::smallest.x;
    MoveTo(showsAll ? Vec2() : Vec2(transform->Position()));
}

Vec2 RoomCamera::HalfView() const { return Vec2{fittedTo.x / fittedTo.y, 1} * cam->orthographicSize; }
float RoomCamera::LengthAlongAxis(Vec2 by) const { return std::abs(fittedTo.x / fittedTo.y > sceneRect.x / sceneRect.y ? by.y : by.x); }
void RoomCamera::MoveTo(Vec2 place) {
    const Vec2 most = Vec2{sceneRect.x / sceneRect.y, 1} * camOrthoRef - HalfView();
    auto clamp = [](float at, float farthest) { return std::clamp(at, -std::max(0.0f, farthest), std::max(0.0f, farthest)); };
    transform->SetPosition({clamp(place.x, most.x), clamp(place.y, most.y), transform->WorldZ()});
}

static bool IsOnRing(Vec2 finger) {
    const auto hits = Pointer::HitsAt(finger);
    const SceneObject* taker = hits.empty() ? nullptr : Pointer::HandlerFor<PointerClickHandler>(hits[0]->object);
    return taker && taker->Get<ActionPopupIcon>();
}
void RoomCamera::Drag() {
    const Vec2 finger = Pointer::Position();
    if (Pointer::WentDown()) {
        isDragged = false;
        pressed = Pointer::IsOverUi() ? std::nullopt : std::optional(finger);
        // A press on the icon of an available step stops the camera, so that the icon doesn't slide away under the finger. Other
        // taps, such as a second one on OK, don't stop it.
        if (IsOnRing(finger)) glidesTo.reset();
    } else if (!Pointer::IsDown()) {
        pressed.reset();
    }
    if (!pressed) return;
    const float distance = LengthAlongAxis(finger - *pressed), threshold = Pointer::DragThreshold();
    if (!isDragged && distance <= threshold) return;
    // A drag begins only after some distance. The room doesn't make up for it, because it would jump.
    if (!std::exchange(isDragged, true)) heldPlace = cam->ScreenToWorld(*pressed + (finger - *pressed) * (threshold / distance));
    glidesTo.reset();
    MoveTo(transform->Position() + heldPlace - cam->ScreenToWorld(finger));
}

void RoomCamera::ShowOneOf(const std::vector<Vec2>& places) {
    shown = places;
    auto distance = [&](Vec2 place) { return LengthAlongAxis(place - transform->Position()); };
    // A place is well visible up to this distance from the middle; further away, bars and buttons can cover it.
    const float well = LengthAlongAxis(HalfView() * Vec2{0.75f, 0.6f});
    if (places.empty() || std::ranges::any_of(places, [&](Vec2 place) { return distance(place) < well; })) return;
    glidesTo = std::ranges::min(places, {}, distance);
}
