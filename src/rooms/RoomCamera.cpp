#include "rooms/RoomCamera.h"
#include "engine/draw/Screen.h"

void RoomCamera::OnCreated() {
    cam = object->Get<Camera>();
    if (!cam) throw NullReferenceError("camera is null");
    Fit();
}
void RoomCamera::OnUpdate() {
    if (fittedTo != Screen::Size()) Fit();
}
void RoomCamera::Fit() {
    fittedTo = Screen::Size();
    cam->orthographicSize = camOrthoRef * std::min(1.0f, (sceneRect.x / sceneRect.y) / (fittedTo.x / fittedTo.y));
}
