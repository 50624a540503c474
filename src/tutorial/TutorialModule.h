#pragma once
#include "tutorial/LessonExecutor.h"
#include "ui/adm/AdmServices.h"
#include "ui/services/Lessons.h"

// Starts lessons for the developers' console. In ordinary play none of them comes: the campaign's levels have their own.
class TutorialModuleImp : public TutorialModule, public AdmLessons {
public:
    bool IsThere() const override { return true; }
    void AdmStartCustomLevelLesson(App& app, int lessonId) override;
    bool StartLesson(App& app, GameCore& core) override;

private:
    std::optional<TutorialLesson> waiting;              // for its level
};
