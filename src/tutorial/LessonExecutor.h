#pragma once
#include "match3/board/GameCore.h"
#include "tutorial/TutorialLesson.h"

class TutorialModuleImp;

// Runs the steps of one lesson in its level. Destroyed when the lesson ends, at the latest with the level's scene.
class LessonExecutor : public Component {
public:
    static constexpr UseTemplate useTemplate{"Prefabs/Tutor/TutorialOverlay"};
    Ref<TutorialOverlay> overlay;
    FIELDS(overlay)

    void Initialize(App& newApp, TutorialModuleImp& newModule, std::shared_ptr<TutorialLesson> newLesson);
    void StartLesson();
    void Stop(); // skips the remaining steps
    void OnTrigger(const TutorialTriggerEvent& event);
    void OnUpdate() override;
    TutorialLesson& Lesson() const { return *lesson; }

private:
    using StepInfo = TutorialLesson::StepInfo;
    const StepInfo* NextStep() const { return nextStepIdx < lesson->stepInfos.size() ? &lesson->stepInfos[nextStepIdx] : nullptr; }
    bool CanSwitchToNextStep(std::optional<TutorialTriggerId> trigger = {}) const;
    void SwitchToNextStep(std::string_view from, std::any capturedData = {});
    Task<> RunStep(const StepInfo& step, size_t stepIdx, std::any capturedData);
    void OnStepFinished();
    void DrawAbovePopups();
    void Finish();
    void Leave();
    void LogWaiting() const;
    void Info(const std::string& what) const;

    App* app = nullptr;
    TutorialModuleImp* module = nullptr;
    std::shared_ptr<TutorialLesson> lesson;
    const StepInfo* currStepInfo = nullptr; // the current step, until its overlay is closed
    size_t nextStepIdx = 0;
    bool isOver = false;
};
