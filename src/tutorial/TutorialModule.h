#pragma once
#include "tutorial/LessonExecutor.h"
#include "ui/adm/AdmServices.h"
#include "ui/services/Lessons.h"

// Runs lessons, one at a time. In a normal game none of these lessons starts, because the campaign's levels contain lessons of
// their own. Developers start them in their console.
class TutorialModuleImp : public TutorialModule, public AdmLessons, public Referable {
public:
    static constexpr const char* autoStartEnabledKey = "tutorialAutoStartEnabled"; // a preference
    explicit TutorialModuleImp(App& app);

    bool AutoStartEnabled() const;
    void SetAutoStartEnabled(bool isEnabled);
    bool IsBusy() const override { return executor.get(); }
    LessonId CurrentLessonId() const { return executor ? executor->Lesson().lessonId : LessonId::none; }
    std::optional<LessonStartTriggerEvent> CurrentLessonStartTrigger() const;

    bool TryStartTutorial(LessonStartTriggerEvent trigger, const LessonStartContext& ctx); // returns true if a lesson has started
    bool IsLessonAvailable(LessonId lessonId, LessonStartTriggerEvent trigger) const;
    void StartLesson(LessonId lessonId, LessonStartContext ctx); // throws if there is no such lesson
    void StartLesson(std::shared_ptr<TutorialLesson> lesson);    // replaces the one that is running
    void StopLesson();
    void OnLessonFinished(); // called by the lesson's executor

    std::vector<std::string> Lessons() const override;
    void AdmStartCustomLevelLesson(const std::string& lessonId) override;

private:
    void OnTutorialStartTriggerEvent(const TutorialStartTriggerEvent& event);
    void OnTutorialTriggerEvent(const TutorialTriggerEvent& event);
    App& app;
    Ref<LessonExecutor> executor;            // empty if no lesson is running
    std::shared_ptr<TutorialLesson> waiting; // a developer's lesson that starts as soon as its level is open
};
