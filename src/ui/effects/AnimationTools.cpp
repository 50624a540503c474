#include "ui/effects/AnimationTools.h"

static Vec3 OnArc(Vec3 start, Vec3 end, float curvature, float distance, float progress) {
    Vec3 place = Lerp(start, end, std::clamp(progress, 0.0f, 1.0f));
    place.y += curvature * distance * std::sin(progress * std::numbers::pi_v<float>);
    return place;
}

Tween FlyMoverTweenExtensions::TweenMoveWithCurvatureY(Transform* target, Vec3 endValue, float curvatureY, float duration) {
    if (curvatureY == 0) return Tweens::Move(target, endValue, duration);
    struct Flight {
        Vec3 start;
        float distance = 0;
    };
    auto flight = std::make_shared<Flight>();
    return Tweens::Between(target, 0, 1, duration,
                           [=](float x) { target->SetPosition(OnArc(flight->start, endValue, curvatureY, flight->distance, x)); })
        .OnStart([=] { *flight = {target->Position(), (endValue - target->Position()).Length()}; });
}

void FlyMover::OnUpdate() {
    if (!target || !finishTr) return;
    const Vec3 end = finishTr->Position();
    target->SetPosition(OnArc(startPos, end, curvatureY, (end - startPos).Length(), progress));
    target->SetLocalScale(Lerp(startScale, finishScale, std::clamp(progress, 0.0f, 1.0f)));
}

AnimatorSidecar& AnimatorSidecar::Get(Animator& animator) {
    if (auto* there = animator.object->Get<AnimatorSidecar>()) return *there;
    auto& sidecar = animator.object->Add<AnimatorSidecar>();
    animator.onReport.Add(&sidecar, [&sidecar](const std::string& name) { sidecar.SetTaskTriggerResult(name); });
    return sidecar;
}
TaskTrigger AnimatorSidecar::GetTaskTrigger(const std::string& name) { return taskTriggers.try_emplace(name, *object).first->second; }
void AnimatorSidecar::SetTaskTriggerResult(const std::string& name) {
    if (auto found = taskTriggers.find(name); found != taskTriggers.end()) found->second.SetResult();
}
void AnimatorSidecar::ResetTaskTriggers() {
    for (auto& [name, trigger] : std::exchange(taskTriggers, {})) trigger.SetCancel();
}

void SkeletonGraphicSimpleAnimController::OnLateUpdate() {
    if (std::exchange(curAnimStep, animStep) != animStep) skeletonGraphic->Play(animSequence.at(static_cast<size_t>(animStep)));
}
