#pragma once
#include "engine/draw/Camera.h"
#include "ui/events/EventSystemListener.h"

// The pointers that are down, in the order in which they went down.
class Fingers {
public:
    bool IsPressed() const { return !all.empty(); }
    int FingerCountPressed() const { return static_cast<int>(all.size()); }
    int GetPointerId(int i) const { return all.at(static_cast<size_t>(i)).pointer; }
    Vec2 Position(int i) const { return all.at(static_cast<size_t>(i)).now; } // position of a finger on the screen
    void OnPointerDown(const PointerEvent& event);
    void OnDrag(const PointerEvent& event);
    void OnPointerUp(const PointerEvent& event);
    void Clear() { all.clear(); }

    // Movement of the first two fingers since the last frame: by how much they came closer, and how far they moved together.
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

// Lets the player move a camera over a map: one finger drags, two fingers zoom. This component belongs to the map's object, whose
// box collider limits the view. Other objects on the map that receive pointer events pass these on to this component.
class DragZoom2dCamera : public EventSystemListener {
public:
    int skipLayer = 0;       // bit mask; a drag ends over objects in these layers
    float startZoomSize = 0; // the camera's size at rest, except in an upright window; 0: calculated from the map's size
    // After a pinch, the camera returns to its size at rest. In 1/60 s it covers this fraction of the remaining difference.
    float zoomOutSpeed = 0.25f;
    float zoomInSpeed = 0.25f;    // how fast the camera zooms during a pinch
    float softBorderWidth = 0.5f; // how far a drag may move the view beyond the map's box
    float fitBoundsSpeed = 5, panToSpeed = 2;
    float panToFinishDistance = 0.3f; // distance at which the target counts as reached
    Ref<Camera> camera;
    FIELDS_ON(EventSystemListener, skipLayer, startZoomSize, zoomOutSpeed, zoomInSpeed, softBorderWidth, fitBoundsSpeed, panToSpeed,
              panToFinishDistance, camera)

    void Initialize();
    // Replaces a pan that is still running, and calls that pan's onComplete immediately.
    void PanTo(float x, float y, std::function<void()> onComplete, bool instant);
    // Pass false while other code moves the camera, or while the town waits for a tap: then the player can't drag the map.
    void SetTakesDrags(bool value);
    // Returns the camera position nearest to `place` from which a camera of this size shows nothing beyond the map and its border.
    Vec2 Restricted(Vec2 place, float border, float size) const;
    // Returns startZoomSize, or more in an upright window: there it would show only one house, enlarged until it is blurred.
    float RestSize() const;
    float LargestSize() const; // the largest size at which the view fits into the map and its border

    void OnStarted() override { Initialize(); }
    void OnLateUpdate() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

private:
    void FollowWindow();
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
    void Reset(); // called when all fingers are up
    void FinishPan();

    Rect mapBounds;
    Fingers fingers;
    Vec2 prevPosition;                   // the point of the map that the finger holds
    float wantedSize = 0, shownSize = 0; // the camera's size before and after it is limited by the window's shape
    float restSize = 0;                  // RestSize() in the last frame
    bool takesDrags = true, isZooming = false;
    // fitToBounds: the camera is returning to the map's limits. startZoomOut: it is returning to its normal size.
    bool fitToBounds = false, startZoomOut = false;
    std::optional<Vec2> panToPos;
    std::function<void()> onCompletePanTo;
};
