#pragma once
#include <set>
#include "match3/board/GameCore.h"
#include "tutorial/TutorialOverlay.h"

struct App;

// A lesson beside those of the campaign's own levels: steps that wait for something on the board, show something, and act.
struct TutorialLesson {
    using TriggerId = Match3Event::Kind;
    struct StepInfo {
        std::optional<TriggerId> triggerId = {};        // none: as soon as the step before has ended
        std::function<bool(App&)> triggerPredicate = {};
        std::optional<TutorialOverlayOptions> overlayOptions = {};
        std::function<void(App&)> preAction = {}, postAction = {};
        float activationDelaySec = 0;
    };
    std::string lessonId;
    int level = 1;                                      // where it is played
    std::vector<StepInfo> stepInfos;
    std::set<TriggerId> preCompleteTriggers = {}, interruptTriggers = {};      // they end it: what was to be learnt is done; something else matters more
};

// Runs one lesson in its level, and goes with it.
class LessonExecutor : public Component {
public:
    static constexpr UseTemplate useTemplate{"Prefabs/Tutor/TutorialOverlay"};
    Ref<TutorialOverlay> overlay;
    FIELDS(overlay)

    void StartLesson(App& newApp, GameCore& newCore, TutorialLesson newLesson);

private:
    Task<> Run();
    Task<> RunSteps();
    bool IsDue(const TutorialLesson::StepInfo& step) const { return !step.triggerPredicate || step.triggerPredicate(*app); }
    void OnTrigger(TutorialLesson::TriggerId trigger);
    void End(const std::string& how);

    App* app = nullptr;
    GameCore* core = nullptr;
    TutorialLesson lesson;
    size_t nextStepIdx = 0;                             // the one that waits
    bool isWaiting = false;                             // for its trigger; else the step before still runs
    CompletionSource<> activation;
};
