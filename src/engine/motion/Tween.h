#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>
#include "engine/Math.h"
#include "engine/Task.h"
#include "engine/motion/Ease.h"

class CanvasGroup;
class Drawable;
class RectTransform;
class Transform;
struct TweenState;

// A change over time that belongs to its target and ends with it:
//
//     Tweens::Scale(root, 1, 0.25f).SetEase(Ease::OutBack).OnComplete([this] { SetInteractable(true); });
//     co_await Tweens::Fade(veil, 0, 0.2f).Done();
//
// A tween starts by itself in this frame, from the values that the target has when playing begins. Copies refer to the same
// tween, and don't keep the target alive. An error in a callback ends only that callback, and is logged with the target's path.
class Tween {
public:
    Tween() = default;
    explicit Tween(std::shared_ptr<TweenState> state) : state(std::move(state)) {}

    Tween& SetEase(Ease ease);                          // default: OutQuad
    Tween& SetCurve(std::function<float(float)> curve); // uses your own curve instead of an ease
    Tween& SetDelay(float seconds);
    Tween& SetLoops(int count, bool backAndForth = false); // −1: forever
    Tween& KeepPace();                                     // on a slow device, skips frames instead of playing in slow motion
    Tween& OnStart(std::function<void()> call);
    Tween& OnUpdate(std::function<void()> call);
    Tween& OnComplete(std::function<void()> call); // not called if the tween is killed
    Tween& Pause();
    Tween& Play();

    bool IsActive() const;            // neither complete nor killed, and the target still exists
    bool IsPlaying() const;           // active and not paused
    void Kill(bool complete = false); // complete: jumps to its end first, and calls the callbacks
    void Complete() { Kill(true); }
    Pending<> Done() const; // cancelled when the tween is killed
    float Duration() const; // delay and all loops together; an endless tween counts one loop

    std::shared_ptr<TweenState> state;
};

// Tweens and callbacks on one time line. Items can be added until the sequence is killed, even if it has already ended: it then
// plays the new items. An item whose time has already passed plays immediately.
class Sequence : public Tween {
public:
    using Tween::Tween;
    Sequence& Append(Tween tween); // starts when everything added so far has ended
    Sequence& Join(Tween tween);   // starts at the same time as what was added last
    Sequence& Insert(float at, Tween tween);
    Sequence& AppendInterval(float seconds);
    Sequence& AppendCallback(std::function<void()> call);
    Sequence& InsertCallback(float at, std::function<void()> call);
    Sequence& SetLoops(int count); // −1: forever; each round starts from the same values
};

namespace Tweens {

// Positions, in the world unless the name says otherwise.
Tween Move(Transform* target, Vec3 to, float seconds);
Tween MoveX(Transform* target, float to, float seconds);
Tween MoveY(Transform* target, float to, float seconds);
Tween LocalMove(Transform* target, Vec3 to, float seconds);
Tween LocalMoveX(Transform* target, float to, float seconds);
Tween LocalMoveY(Transform* target, float to, float seconds);
Tween AnchorMove(RectTransform* target, Vec2 to, float seconds);
Tween AnchorMoveX(RectTransform* target, float to, float seconds);
Tween AnchorMoveY(RectTransform* target, float to, float seconds);
Tween Path(Transform* target, std::vector<Vec3> through, float seconds); // a smooth curve through all points
Tween Scale(Transform* target, Vec3 to, float seconds);
Tween Scale(Transform* target, float to, float seconds);
Tween Rotate(Transform* target, float toDegrees, float seconds); // changes the local angle
Tween Pivot(RectTransform* target, Vec2 to, float seconds);
Tween Size(RectTransform* target, Vec2 to, float seconds);
// Colours and opacity.
Tween Tint(Drawable* target, const Color& to, float seconds);
Tween Fade(Drawable* target, float to, float seconds);
Tween Fade(CanvasGroup* target, float to, float seconds);
// Values of any other kind, which `set` applies.
Tween Float(const Referable* target, std::function<float()> get, std::function<void(float)> set, float to, float seconds);
Tween Int(const Referable* target, int from, int to, float seconds, std::function<void(int)> set);
Tween Between(const Referable* target, float from, float to, float seconds, std::function<void(float)> set);

Sequence NewSequence(const Referable* target);

void Kill(const Referable* target, bool complete = false); // ends all tweens of a target, except those in another target's sequence
int ActiveCount();
void Update(float seconds); // called once a frame

}
