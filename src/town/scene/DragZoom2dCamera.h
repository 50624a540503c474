#pragma once
#include "engine/draw/Camera.h"
#include "ui/events/EventSystemListener.h"

// The pointers that are down, in the order in which they went down.
class Fingers {
public:
    bool IsPressed() const { return !all.empty(); }
    int FingerCountPressed() const { return static_cast<int>(all.size()); }
    int GetPointerId(int i) const { return all.at(static_cast<size_t>(i)).pointer; }
    Vec2 Position(int i) const { return all.at(static_cast<size_t>(i)).now; }       // on the screen
    void OnPointerDown(const PointerEvent& event);
    void OnDrag(const PointerEvent& event);
    void OnPointerUp(const PointerEvent& event);
    void Clear() { all.clear(); }

    // Of the first two fingers, since the last frame: how much closer they came, and how far both went together.
    float Closer() const { return (all.at(0).before - all.at(1).before).Length() - (all.at(0).now - all.at(1).now).Length(); }
    float Drift() const { return (all.at(0).now - all.at(0).before + all.at(1).now - all.at(1).before).Length() / 2; }
    bool HaveMoved() const;
    void NextFrame();

private:
    struct Finger {
        int pointer;
        Vec2 before, now;
    };
    std::vector<Finger> all;
};

// Moves a camera over a map that lies under the finger: one drags, two pinch. It stands on the map, whose box collider says how
// far the view may go; whatever else on the map takes the pointer hands its events on to it.
class DragZoom2dCamera : public EventSystemListener {
public:
    int skipLayer = 0;                                  // a drag ends over things of these layers
    float startZoomSize = 0;                            // the camera's resting size; 0: as much as fits
    float zoomOutSpeed = 0.25f;                         // back from a pinch: part of the way in a 60th of a second
    float zoomInSpeed = 0.25f;
    float softBorderWidth = 0.5f;                       // so far a drag may pull the view beyond the map's box
    float fitBoundsSpeed = 5, panToSpeed = 2;
    float panToFinishDistance = 0.3f;                   // near enough to have arrived
    Ref<Camera> camera;
    FIELDS_ON(EventSystemListener, skipLayer, startZoomSize, zoomOutSpeed, zoomInSpeed, softBorderWidth, fitBoundsSpeed, panToSpeed,
              panToFinishDistance, camera)

    void Initialize();
    void PanTo(float x, float y, std::function<void()> onComplete, bool instant);   // whoever waits for an older one is told at once
    // Somebody else moves the camera, or the town waits for a tap: no finger drags the map meanwhile.
    void SetTakesDrags(bool value);
    // The camera's place nearest to this one from which it sees nothing beyond the map, if it had that size.
    Vec2 Restricted(Vec2 place, float border, float size) const;
    float LargestSize() const;                          // that the map fills in this window

    void OnStarted() override { Initialize(); }
    void OnLateUpdate() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

private:
    Rect GetMapBounds() const;
    bool IsCanDragOver(const SceneObject* under) const { return under && !(skipLayer >> under->layer & 1); }
    Vec2 WorldPoint(Vec2 onScreen) const { return camera->ScreenToWorld(onScreen); }
    Vec2 Position() const { return camera->transform->Position(); }
    void SetPosition(Vec2 place) { camera->transform->SetPosition({place, camera->transform->WorldZ()}); }
    void Approach(Vec2 place, float speed);
    void Drag(Vec2 delta);
    void Pinch();
    void Zoom(float delta);
    void FitToBounds();
    void Reset();                                       // all fingers are up
    void FinishPan();

    Rect mapBounds;
    Fingers fingers;
    Vec2 prevPosition;                                  // the place of the map that is held
    float minZoom = 0, maxZoom = 0;
    float wantedSize = 0, shownSize = 0;                // the camera's, before and after the window's shape has cut it
    bool takesDrags = true, isZooming = false;
    bool fitToBounds = false, startZoomOut = false;     // what goes back by itself
    std::optional<Vec2> panToPos;
    std::function<void()> onCompletePanTo;
};
