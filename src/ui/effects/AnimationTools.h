#pragma once
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "foundation/TaskTrigger.h"

// Flights on an arc, and waiting for the end of a clip.

namespace FlyMoverTweenExtensions {
// Rises (or dips, below 0) by this part of the way at its middle.
Tween TweenMoveWithCurvatureY(Transform* target, Vec3 endValue, float curvatureY, float duration);
}

// The same flight, moved by a clip through `progress`.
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

// Signals of an animator, by the name that a state's exitTrigger or finishTrigger tells:
//
//     auto opened = AnimatorSidecar::Get(*chest).GetTaskTrigger("opened");
//     chest->SetTrigger("open");
//     co_await opened.Task();
class AnimatorSidecar : public Component {
public:
    static AnimatorSidecar& Get(Animator& animator);
    TaskTrigger GetTaskTrigger(const std::string& name);
    void SetTaskTriggerResult(const std::string& name);
    void ResetTaskTriggers();                           // whoever waits is cancelled

private:
    std::map<std::string, TaskTrigger> taskTriggers;
};

// Plays another looping state whenever a clip or a script moves the step on.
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
