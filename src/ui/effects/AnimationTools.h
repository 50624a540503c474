#pragma once
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "foundation/async/TaskTrigger.h"

// Flights along an arc, and waiting for the end of an animation clip.

namespace FlyMoverTweenExtensions {
// `curvatureY` is the height of the path's middle as a fraction of the path's length; if it is negative, the path curves
// downwards.
Tween TweenMoveWithCurvatureY(Transform* target, Vec3 endValue, float curvatureY, float duration);
}

// Moves `target` along an arc, like TweenMoveWithCurvatureY. An animation clip controls the flight by changing `progress`.
class FlyMover : public Component {
public:
    float progress = 1;
    Ref<RectTransform> target;
    Vec3 startPos, startScale = Vec3::One();
    Ref<Transform> finishTr;
    Vec3 finishScale = Vec3::One();
    float curvatureY = 0;
    FIELDS(progress, target, startPos, startScale, finishTr, finishScale, curvatureY)

    void SetStartPos(const Transform& startTr) { startPos = startTr.Position(); }
    void OnUpdate() override;
};

// Lets code wait for the signals of an animator. A signal has the name that a state gives as its exitTrigger or finishTrigger:
//
//     auto opened = AnimatorSidecar::Get(*chest).GetTaskTrigger("opened");
//     chest->SetTrigger("open");
//     co_await opened.Task();
class AnimatorSidecar : public Component {
public:
    static AnimatorSidecar& Get(Animator& animator);
    TaskTrigger GetTaskTrigger(const std::string& name);
    void SetTaskTriggerResult(const std::string& name);
    void ResetTaskTriggers(); // cancels all tasks that wait for a signal

private:
    std::map<std::string, TaskTrigger> taskTriggers;
};

// Plays the looping state at `animStep` of `animSequence` whenever a clip or a script changes the step.
class SkeletonGraphicSimpleAnimController : public Component {
public:
    Ref<Animator> skeletonGraphic;
    std::vector<std::string> animSequence;
    int animStep = 0;
    FIELDS(skeletonGraphic, animSequence, animStep)
    void OnLateUpdate() override;

private:
    int curAnimStep = -1;
};
