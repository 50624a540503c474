#pragma once
#include <memory>
#include <set>
#include "tutorial/TutorialEvents.h"
#include "tutorial/TutorialOverlay.h"

enum class LessonId { none, tutorialLesson_01_FirstLevel };
ENUM_NAMES(LessonId, none, tutorialLesson_01_FirstLevel)

// A lesson that is written in code; those of the campaign's levels are in the level files. Each step waits for something on the
// board, shows something, and runs actions.
//
//     struct TutorialLesson_02_Hammer : TutorialLesson {
//         explicit TutorialLesson_02_Hammer(LessonStartContext ctx) : TutorialLesson(LessonId::tutorialLesson_02_Hammer, std::move(ctx)) {
//             Step({.triggerId = TutorialTriggerId::trickClicked, .overlayOptions = Options{.message = LocalizedTextData("tutor.hammer"),
//             .place = …}});
//         }
//         void AdmSetup(App& app) override { LoadMatch3Level(app, 18); }
//     };
class TutorialLesson {
public:
    struct StepInfo {
        std::optional<TutorialTriggerId> triggerId = {}; // if empty, the step starts when the previous one has ended
        std::function<bool(App&)> triggerPredicate = {};
        std::optional<TutorialOverlayOptions> overlayOptions = {};
        std::function<void(App&, const std::any& capturedData)> preAction = {};
        std::function<void(App&)> postAction = {};
        float activationDelaySec = 0; // seconds from the step's start until it is shown
    };
    using Triggers = std::set<TutorialTriggerId>;

    explicit TutorialLesson(LessonId lessonId, LessonStartContext lessonContext = {}, Triggers preCompleteTriggers = {},
                            Triggers interruptTriggers = {})
        : lessonId(lessonId),
          lessonContext(std::move(lessonContext)),
          preCompleteTriggers(std::move(preCompleteTriggers)),
          interruptTriggers(std::move(interruptTriggers)) {}
    virtual ~TutorialLesson() = default;
    void Step(StepInfo step);
    virtual void OnPostAction(App&) {} // called when the lesson has finished
    virtual void AdmSetup(App&) {}     // opens the level of this lesson for a developer

    const LessonId lessonId;
    const LessonStartContext lessonContext;
    const Triggers preCompleteTriggers, interruptTriggers; // events that end the lesson, as completed or as interrupted
    std::vector<StepInfo> stepInfos;

protected:
    static void LoadMatch3Level(App& app, int levelNum);
};

// When a lesson may start. Conditions that aren't set don't matter.
struct LessonCondition {
    std::optional<LessonStartTriggerEvent> lessonStartEvent = {};
    std::optional<int> level = {}; // the level that must be running
    std::function<bool(App&)> customCondition = {};

    bool IsLevelMatch() const;
    bool IsAvailable(App& app, LessonStartTriggerEvent startTriggerEvent) const;
};

// An entry in the list of all lessons. To add a lesson, add it to LessonsMeta::All; the developer console then has its button.
struct LessonMeta {
    LessonId lessonId;
    std::shared_ptr<TutorialLesson> (*create)(LessonStartContext ctx);
    LessonCondition condition;
};
namespace LessonsMeta {
const std::vector<LessonMeta>& All();
const LessonMeta* Find(LessonId lessonId); // null if there is none
std::shared_ptr<TutorialLesson> CreateTutorialLessonById(LessonId lessonId, LessonStartContext ctx);
}
